/*
 * Lets something overtake a sign-in that is still under way: a setup that the user begins, or a
 * second submit while the dashboard loads. Each test starts the whole app in a simulated world,
 * silences or slows one part of it to hold the sign-in open, and then acts in that gap. The path,
 * the dialogs and the number of requests tell whether the older sign-in still interferes.
 */
import { expect, test, vi } from "vitest";
import { orders } from "../../../simulator/orders";
import { startApp } from "../../../testing/startApp";

test.each(["Android", "iPhone"] as const)(
  "%s: a setup begun on the offline screen outlasts the stored sign-in, and leads back to a screen that works",
  async (platform) => {
    const arrange = orders.routerFallsSilent;
    const app = await startApp({ signedIn: "cloud", away: true, platform, arrange, atOnce: true });
    await app.until("Replace Vantrel router/nodes");
    await app.tap("Replace Vantrel router/nodes");
    // Time for a late result of the stored sign-in to arrive: it would change the path or open a
    // dialog over the setup.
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
    // The token request takes 10 seconds, so after 3 the cloud sign-in is still waiting; the local
    // one waits for a silent router.
    await app.wait(3);
    const { setupMachine } = await import("../../shared/machines/setupMachine");
    setupMachine.begin("START");
    await app.wait(120);
    expect(app.path).toBe("vantrel_nodes_setup/startSetup");
    expect(app.all("dialog, [aria-busy=true]")).toEqual([]);
  },
);

test("while the dashboard loads, the sign-in waits on and does not begin again", async () => {
  const app = await startApp({ screen: ["vantrel_login/login2", { loginType: "local" }] });
  const { WidgetLoader } = await import("../../runtime/widgets");
  const { sleep } = await import("../../runtime/sleep");
  // Taken before the spy replaces it, or the slow version below would call itself.
  const { loadScreen } = WidgetLoader.prototype;
  const loads = vi.spyOn(WidgetLoader.prototype, "loadScreen").mockImplementation(async function (
    this: InstanceType<typeof WidgetLoader>,
    ...screen
  ) {
    await sleep(2000);
    return loadScreen.apply(this, screen);
  });
  await app.type("Router password", "Harbour-2026!");
  app.world.staging.add("/core/CheckAdminPassword", { delay: 1000 });
  await app.tap("Log in");
  // From here on the password has been accepted and the dashboard is loading, held up for 2
  // seconds by the spy.
  await app.until(() => loads.mock.calls.length > 0);
  expect(app.texts(".waitDialog")).toEqual(["Getting router settings..."]);
  // Both ways to submit the form are tried during that gap; a second sign-in would show as a
  // second password check.
  const [button, field] = [".btnSubmit", "input"].map((selector) => app.all(selector)[0]);
  button?.click();
  field?.dispatchEvent(new KeyboardEvent("keydown", { key: "Enter", bubbles: true }));
  await app.until("Harbour Home is Online");
  expect(app.world.log.count("/core/CheckAdminPassword")).toBe(1);
  expect(app.all(".waitDialog")).toEqual([]);
});
