import { expect, test } from "vitest";
import { orders } from "../../../simulator/orders";
import { startApp } from "../../../testing/startApp";

test.each(["Android", "iPhone"] as const)(
  "%s: a setup begun on the offline screen outlasts the stored sign-in, and leads back to a screen that works",
  async (platform) => {
    const arrange = orders.routerFallsSilent;
    const app = await startApp({ signedIn: "cloud", away: true, platform, arrange, atOnce: true });
    await app.until("Replace Vantrel router/nodes");
    await app.tap("Replace Vantrel router/nodes");
    await app.wait(180);
    expect(app.path).toBe("vantrel_nodes_setup/termsAndConditions");
    expect(app.all("dialog")).toEqual([]);

    await app.back();
    await app.until("Replace Vantrel router/nodes");
    orders.routerComesBack(app.world);
    await app.until("Harbour Home is Online");
  },
);

test.each(["local", "cloud"] as const)(
  "a setup that begins during a slow first sign-in (%s) is covered by nothing of that sign-in",
  async (signedIn) => {
    const app = await startApp({
      signedIn,
      atOnce: true,
      arrange: (world) => {
        if (signedIn === "local") orders.routerFallsSilent(world);
        world.staging.add("POST /authorization-service/oauth/v2/token", { delay: 10_000 });
      },
    });
    await app.wait(3);
    const { setupMachine } = await import("../../shared/machines/setupMachine");
    setupMachine.begin("START");
    await app.wait(120);
    expect(app.path).toBe("vantrel_nodes_setup/startSetup");
    expect(app.all("dialog, [aria-busy=true]")).toEqual([]);
  },
);
