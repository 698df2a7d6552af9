/*
 * Plays the WPS screens against a simulated router, phone and device. Each test starts its own
 * app, taps and types as a user would, and steers the other side through `app.world`: `orders`
 * make the device or phone act, and `staging` decides how a request is answered. The waits are
 * tied to the session's poll every 5 seconds, so a change of that interval upsets them.
 */
import { expect, test } from "vitest";
import { orders } from "../../../../simulator/orders";
import { requestsOf } from "../../../../testing/runMachine";
import { startApp } from "../../../../testing/startApp";

/**
 * `more` is spread last, so a test can replace the sign-in or the screen, as the PIN test does.
 */
const start = (more: Parameters<typeof startApp>[0] = {}) =>
  startApp({ signedIn: "local", screen: "vantrel_wireless/wps", ...more });
const countdown = "You now have 2 minutes";
const tooLong = "The network is taking longer than expected.";

test.each(["Android", "iPhone"] as const)("a device joins by its button (%s)", async (platform) => {
  const app = await start({ platform });
  await app.tap("Connect");
  await app.until(countdown);
  // Polls after about 5 and 10 seconds find the session still running. The device joins at 12, so
  // the next poll, near 15, falls within the 6 seconds allowed below.
  await app.wait(12);
  orders.deviceTriesWps(app.world, {});
  await app.until("Connected!", 6);
  await app.until("Device Connected", 3);
  expect(app.all(".divider.success")).toHaveLength(1);
  // The router is told to stop even after a success.
  expect(app.asked()).toContain("/wirelessap/StopWPSServerSession");
});

test("a wrong PIN is refused; the right one outlives a lost Wi-Fi, and ends on the WPS page", async () => {
  const app = await start();
  await app.tap("Use a PIN");
  await app.sees("31415926");
  await app.type("PIN", "123");
  await app.tap("Connect");
  await app.until("The device PIN you entered is invalid.");
  await app.type("PIN", "1234-5670");
  // The phone drops off with the PIN typed but not sent. Connect is later tapped without typing
  // again, so the field's value has to survive the detour.
  app.world.phone.leave();
  await app.until(() => app.path.startsWith("vantrel_connectivity"));
  orders.phoneJoinsWifi(app.world);
  await app.until(() => app.path === "vantrel_wireless/wpsPin");
  await app.tap("Connect");
  await app.until("Trying to connect to your device.");
  // The device offers the digits without the dash that was typed.
  orders.deviceTriesWps(app.world, { pin: "12345670" });
  await app.until("Device Connected");
  expect(app.path).toBe("vantrel_wireless/wps");
});

test("a PIN session that the router ends says so", async () => {
  const app = await start({ screen: "vantrel_wireless/wpsPin" });
  await app.type("PIN", "1234");
  await app.wait(1);
  app.all("input")[0]?.dispatchEvent(new KeyboardEvent("keydown", { key: "Enter", bubbles: true }));
  // The PIN dialog has no countdown, so this text appears only once a poll finds that the router
  // has ended the session.
  await app.until(tooLong, 130);
});

test("the back key stops a session, whose late status does not end the next", async () => {
  const app = await start();
  await app.tap("Connect");
  await app.until(countdown);
  const output = { isWPSSessionInProgress: false, serverPIN: "31415926", lastResult: "TimedOut" };
  // The first poll goes out at 5 seconds and its answer takes 4 more. Going back at 5.5 therefore
  // leaves that answer under way while the second session starts.
  app.world.staging.add("/wirelessap/GetWPSServerSessionStatus", { delay: 4000, result: "OK", output });
  await app.wait(5.5);
  await app.back();
  await app.until(() => !app.world.router.settings.wpsSession.isWPSSessionInProgress, 1);
  await app.tap("Connect");
  // Long enough for the late answer to arrive and for the new session to poll for itself.
  await app.wait(15);
  await app.sees(countdown);
  await app.seesNo(tooLong);
});

test("a refused start is told, and the switch turns WPS off on the router", async () => {
  // Only the switch may be written of what a router tells.
  const app = await start({
    arrange: ({ router }) => Object.assign(router.settings.wps, { isSupported: true }),
  });
  // This code is not the one for an invalid PIN, so the general message is expected.
  app.world.staging.add("/wirelessap/StartWPSServerSession", { result: "ErrorWPSServerNotEnabled" });
  await app.tap("Connect");
  await app.until("WPS cannot find your device.");
  await app.toggle("WPS");
  await app.until(() => !app.world.router.settings.wps.enabled);
  expect(requestsOf(app, "/wirelessap/SetWPSServerSettings")).toEqual([{ enabled: false }]);
  expect(app.all("fieldset[disabled] .connect")).toHaveLength(1);
});

test("a session whose start was answered too late is followed all the same", async () => {
  const app = await start();
  // The router starts the session but its answers are lost, repeats included, so only the session
  // status can show that it runs.
  app.world.staging.add("/wirelessap/StartWPSServerSession", { cut: "answer", times: "always" });
  await app.tap("Connect");
  await app.until(countdown, 60);
  orders.deviceTriesWps(app.world, {});
  await app.until("Device Connected", 10);
});

test("the reasons stand in place of the switch while WPS is not available", async () => {
  const app = await start({
    arrange: ({ router }) => {
      router.settings.macFilter.macFilterMode = "Deny";
      // Set on all radios, while the MAC filter adds a second reason to the same list.
      for (const { settings } of router.settings.radios.radios) settings.security = "WPA2-Enterprise";
    },
  });
  await app.until("MAC filter enabled");
  await app.sees("5 GHz Wi-Fi invalid security WPA Enterprise");
  await app.seesNo("Use a PIN");
});
