/*
 * Follows the router's administration pages: password, problem reports, scheduled restart, country
 * and time zone. Each journey ends by reading the simulated router or the cloud's received
 * reports, because the message on the screen does not show what was stored or sent. The two report
 * tests also search the upload for passwords, which therefore must be known to the test in plain
 * text.
 */
import { expect, test } from "vitest";
import { reportsOf } from "../simulator/cloud/reports";
import { sysinfoOf } from "../simulator/router/actions/diagnostics";
import { person } from "./person";

test("Maya changes the router's password, and then reports a problem without giving it away", async () => {
  const maya = await person({ signedIn: "local" });
  // Journeys keep the browser's console. This one needs the app's own log.
  await maya.page.addInitScript(() => Object.assign(window, { keepLogAsObject: false }));
  // An init script takes effect only when a page loads, so the setting needs this restart. The
  // restart also comes before the password is changed, so that change falls into the log that is
  // sent later.
  await maya.restart();
  await maya.until("Harbour Home is Online");
  await maya.open("vantrel_router_admin/routerPassword");
  await maya.type("Router Password", "Lantern-4471!");
  await maya.tap("Save");
  await maya.until("Change was saved.");
  await maya.checkAccess();
  expect(maya.world.router.account.password).toBe("Lantern-4471!");

  await maya.open("vantrel_router_admin/diagnostics");
  await maya.tap(/^Send network logs$/);
  await maya.type("Include a message", "The office is slow");
  await maya.checkAccess();
  await maya.tap("Send");
  await maya.until("Thanks for your feedback!");

  const [upload] = reportsOf(maya.world.cloud).uploads;
  expect(upload?.meta["userInput"]).toBe("The office is slow");
  // A known line must be in the log. Without this check, an empty log would pass the search for
  // passwords below.
  expect(upload?.log).toContain("DeviceInfo already called");
  // The whole upload is searched, its fields as well as its log, and for the new password as well
  // as the old one.
  expect(JSON.stringify(upload)).not.toMatch(/Lantern-4471|Harbour-2026|sail-away-2026|welcome-aboard/);
});

test.each(["Diagnostics5", "Diagnostics4"])(
  "a single router with %s adds its own upload to a report",
  async (service) => {
    const maya = await person({
      signedIn: "local",
      scene: "plainRouter",
      // The service is switched on while the home is being arranged, because it decides how the
      // router takes part in the report.
      arrange: ({ router }) => router.services.switch(`/diagnostics/${service}`, true),
      screen: "vantrel_router_admin/report",
    });
    await maya.type("Include a message", "The office is slow");
    await maya.tap("Send");
    await maya.until("Thanks for your feedback!");

    const [upload] = reportsOf(maya.world.cloud).uploads;
    // The report's id is wrapped in a list and compared with all of the router's uploads, so there
    // must be exactly one. If both were missing the test would still fail, since [undefined] does
    // not equal an empty list.
    expect([upload?.meta["uploadId"]]).toEqual(sysinfoOf(maya.world.router).uploads);
    expect(JSON.stringify(upload)).not.toMatch(/Harbour-2026|sail-away-2026|welcome-aboard/);
  },
);

test("Maya lets the router restart once a month", async () => {
  const maya = await person({ signedIn: "local", screen: "vantrel_router_admin" });
  await maya.tap("Scheduled Restart");
  await maya.toggle("Scheduled Restart");
  await maya.tap("Monthly");
  await maya.checkAccess();
  await maya.tap("Save");
  await maya.until("Saved.");
  // The whole object is compared, so the interval and the switch have to be saved together.
  expect(maya.world.router.settings.scheduledReboot).toEqual({
    isScheduledRebootEnabled: true,
    rebootInterval: "Monthly",
  });
});

test("the family moves to Canada, and the router with them", async () => {
  const maya = await person({ signedIn: "local", screen: "vantrel_router_admin/powerTableSettings" });
  const { settings } = maya.world.router;
  await maya.tap("Canada");
  await maya.tap("Save");
  await maya.tap("Continue");
  // The change of country takes a much longer wait than other settings.
  await maya.until("Saved", 300);
  expect(settings.powerTable.country).toBe("CAN");

  // The back path is given because this page is opened directly. After Save the journey expects
  // the home screen and not the menu of the administration pages.
  await maya.open("vantrel_router_admin/timeZoneSettings", { backButtonPath: "vantrel_homescreen" });
  await maya.tap("Newfoundland");
  await maya.checkAccess();
  await maya.tap("Save");
  await maya.until("Harbour Home is Online");
  expect(settings.clock).toEqual({ timeZoneID: "NST03:30", autoAdjustForDST: true });
});
