/*
 * Checks that support can be reached from many places and left again. The table gives each
 * starting point its own walk to the contact page, and one shared body waits for the phone's
 * browser, closes it and expects the earlier screen. The tests after it cover the other ends: a
 * report that is sent, an e-mail that is composed, and a machine or a setup that has to go on once
 * the browser closes.
 */
import { html } from "lit-html";
import { expect, test, vi } from "vitest";
import { orders } from "../../../../../simulator/orders";
import { sharingOf } from "../../../../../simulator/phone/plugins/sharing";
import { startSetup } from "../../../../../testing/setupUser";
import { startApp } from "../../../../../testing/startApp";

type App = Awaited<ReturnType<typeof startApp>>;

// A row without signedIn runs signed out, as the sign-in tips do. Each walk has to end with the
// tap that opens the contact page, since the shared body only waits for the browser.
test.each<{ from: string; signedIn?: "local"; go(app: App): Promise<void> }>([
  {
    from: "the sign-in tips",
    async go(app) {
      await app.open("vantrel_login/routerTips");
      await app.tap("Vantrel support");
    },
  },
  {
    from: "the help popup",
    signedIn: "local",
    async go(app) {
      // The router is silent before the screen opens, so the way to support has to work without
      // it.
      orders.routerFallsSilent(app.world);
      const additionalData = { networkDevice: { friendlyName: "Living room" } };
      await app.open("vantrel_nodes_parent_troubleshooting/contactISP", { additionalData });
      await app.tap("Help");
      await app.tap("Call Vantrel Support");
    },
  },
  {
    from: "the connection tips",
    signedIn: "local",
    async go(app) {
      // Opened through the connectivity service, since this screen is not reached by a tap here.
      app.sandbox.connectivity.openTroubleshooting();
      await app.tap("Contact Us.");
    },
  },
  {
    from: "the help screen",
    signedIn: "local",
    async go(app) {
      await app.open("vantrel_help");
      await app.tap("Contact Us");
    },
  },
  {
    from: "a failed report",
    signedIn: "local",
    async go(app) {
      await app.open("vantrel_router_admin/cloudError");
      await app.tap("Call us");
    },
  },
])("$from: the contact page opens, and closing it leads back", async ({ signedIn, go }) => {
  const app = await startApp(signedIn ? { signedIn } : {});
  await go(app);
  await app.until(() => app.world.phone.browser.endsWith("/support/contactus"));
  // Read while the browser is open, because each walk ends on a different screen. Whatever is on
  // top of the history at this moment must be showing once the browser has closed.
  const cameFrom = app.sandbox.history.getStack().at(-1);
  orders.phoneClosesBrowser(app.world);
  await app.until(() => app.path === cameFrom);
  expect(app.errors).toEqual([]);
});

test("the popup about an unexpected error leads to the report", async () => {
  const app = await startApp({ signedIn: "local" });
  app.sandbox.connectivity.openConnectivityPopup("unexpectedErrorPopup");
  await app.tap("Send feedback");
  await app.tap("Send");
  await app.until("Thanks for your feedback!");
  // After the thanks the app has to find its way home by itself; nothing is tapped in between.
  await app.until("Harbour Home is Online");
});

test("the alert about a failed request composes an e-mail", async () => {
  const app = await startApp({ signedIn: "local" });
  const { ErrorHandler } = await import("../../../../extensions/errorHandler/errorHandler");
  // Raises the alert directly, so no request has to fail for it.
  new ErrorHandler().openError("Something went wrong", html`Please try again.`);
  await app.tap("Send Feedback");
  const { emails } = sharingOf(app.world.phone);
  // The e-mail is composed some time after the tap, so its subject can be read only once it is
  // there.
  await app.until(() => emails.length > 0);
  expect(emails[0]?.subject).toBe("Tell us what you think");
});

test("the list of networks composes an e-mail", async () => {
  const app = await startApp({ signedIn: "cloud", scene: "twoHomes", screen: "vantrel_login/networkSelect" });
  await app.tap("Send report");
  await app.until(() => sharingOf(app.world.phone).emails.length > 0);
});

test("an overlay composes its report while the router is silent", async () => {
  const app = await startApp({
    signedIn: "local",
    scene: "plainRouter",
    // The service is switched on while the world is arranged, since the router can no longer be
    // asked once it is silent.
    arrange: ({ router }) => router.services.switch("/diagnostics/Diagnostics5", true),
  });
  orders.routerFallsSilent(app.world);
  app.sandbox.connectivity.failOffline();
  await app.tap("Send Report");
  const { emails } = sharingOf(app.world.phone);
  await app.until(() => emails.length > 0, 30);
  expect(emails[0]?.subject).toBe("Trouble with the app");
  // No upload can be requested from a silent router. The log then carries "Error" in place of the
  // identifier, and the e-mail is composed all the same.
  expect(emails[0]?.attachments["log.txt"]).toContain('"uploadRequestUUID": "Error"');
});

test("under its machine the contact page ends the machine when it is closed", async () => {
  const app = await startApp({ signedIn: "local" });
  const { contactSupportMachine } = await import("../../../../shared/machines/contactSupportMachine");
  const finished = vi.fn();
  // Listens before START, so that an early end would not be missed.
  contactSupportMachine.event.on("finished", finished);
  contactSupportMachine.send("START");
  await app.until(() => app.world.phone.browser.endsWith("/support/contactus"));
  orders.phoneClosesBrowser(app.world);
  // Closing the browser has to end the machine by itself, without a tap in the app.
  await app.until(() => finished.mock.calls.length === 1);
});

test("a setup whose child has failed leads to the contact page, and goes on where it was", async () => {
  const user = await startSetup({
    // The second node fails during onboarding, which brings up the offer of help on the success
    // screen.
    arrange: (world) => orders.joinGoes(world, { node: 2, failsIn: "Onboarding" }),
  });
  const { app } = user;
  await user.goTo("successSetup");
  await app.tap("Trouble adding nodes?");
  // Taken on the help screen within the setup: closing the browser must return there, not to the
  // start of the setup.
  const cameFrom = app.path;
  await app.tap("Contact Vantrel Support");
  await app.until(() => app.world.phone.browser.endsWith("/support/contactus"));
  orders.phoneClosesBrowser(app.world);
  await app.until(() => app.path === cameFrom);
});
