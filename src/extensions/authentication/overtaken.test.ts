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
