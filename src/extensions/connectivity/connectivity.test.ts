/*
 * Drives the whole app on a simulated phone, router and cloud, and checks how it keeps the
 * sign-in, leaves and restarts, rejoins the Wi-Fi and reports the state of the connection. `start`
 * fills the shared `app` and `vrex`, which the other helpers read, so it has to run first.
 * Requests are mostly started, then given simulated time with `app.wait` or `app.finish`, and
 * awaited last. Several tests look into local storage, session storage, the key store and the log
 * for secrets that should not be there.
 */
import { expect, test, vi } from "vitest";
import { orders } from "../../../simulator/orders";
import { admin, owner } from "../../../testing/account";
import type { StartOptions } from "../../../testing/arrange";
import { type App, startApp } from "../../../testing/startApp";
import type { RadioInfo } from "../../corvex-lib/corvex-vrex/actions/wirelessap";
import type { VrexClient } from "../../corvex-lib/corvex-vrex/client";

let app: App;
let vrex: VrexClient;

/**
 * The wait comes before the sandbox is spread, so a test gets the services as they are after the
 * start. The client is imported here, after the app has started; the top of the file imports just
 * its type.
 */
async function start(options?: StartOptions) {
  app = await startApp(options);
  ({ vrex } = await import("../../corvex-lib/corvex-vrex"));
  await app.wait(5);
  return { ...app.sandbox, world: app.world };
}

/** Keeps the page from loading again, so that a test sees what is left for the next start. */
async function holdReload() {
  // Call this before the event that leads to the reload. The spy replaces `reload` on the exported
  // `page` object, and its calls then show whether and when the page would have loaded again.
  const { page } = await import("./leaving");
  return vi.spyOn(page, "reload").mockReturnValue();
}

/**
 * A missing record is parsed from the text "null" and gives null, so a test can tell a deleted
 * sign-in from an empty one.
 */
const stored = () => JSON.parse(app.world.phone.secrets.get("usercredentials") ?? "null");
/**
 * One text of both web storages, the key store and the log, so that a single search shows whether
 * a secret is anywhere.
 */
const everywhere = () =>
  JSON.stringify([{ ...localStorage }, { ...sessionStorage }, ...app.world.phone.secrets, ...app.log]);

test("the sign-in is one record, which everybody sees at once and the key store keeps", async () => {
  const { connectivity } = await start();
  await connectivity.setCredentials(owner);
  const record = connectivity.getCredentials();
  expect(record).toMatchObject(owner);
  // Neither write is awaited yet: the record in memory must show both changes at once, and the
  // second write must not lose the first one's token in the key store.
  const first = connectivity.setCredentials({ token: "T-secret", clientId: "id" });
  // An undefined field takes the old value out, so `networkId` is missing from the stored record
  // below.
  const second = connectivity.setCredentials({ refresh_token: "R-secret", networkId: undefined });
  expect(record).toMatchObject({ token: "T-secret", refresh_token: "R-secret", clientId: "id" });
  await Promise.all([first, second]);
  const { networkId: _removed, ...kept } = owner;
  // The time stamp has to match to the millisecond, so no simulated time may pass between the
  // writes and this check.
  expect(stored()).toEqual({
    ...{ ...kept, token: "T-secret", refresh_token: "R-secret", clientId: "id" },
    timestamp: Date.now(),
  });
  // This returns nothing to await; the short wait lets the write to the key store finish.
  connectivity.deleteCredential("clientId");
  await app.wait(0.01);
  expect(stored().clientId).toBeUndefined();

  expect(JSON.stringify([{ ...localStorage }, app.log])).not.toMatch(/T-secret|R-secret|Harbour-2026/);
  connectivity.clearCredentials();
  await app.wait(0.01);
  expect(stored()).toBeNull();
  // The record is emptied, not exchanged, so whoever holds a reference to it sees the sign-in end.
  expect(connectivity.getCredentials()).toBe(record);
  expect(record).toEqual({});
});

test("what an older version kept in the clear moves to the key store", async () => {
  const { connectivity } = await start();
  // The old entry is put there after the start, so the test has to ask for the stored sign-in
  // itself.
  localStorage.setItem("usercredentials", JSON.stringify(admin));
  await connectivity.getExistingCredentials();
  await app.wait(0.01);
  expect(connectivity.getCredentials()).toMatchObject(admin);
  expect(stored()).toMatchObject(admin);
  expect(localStorage.getItem("usercredentials")).toBeNull();
});

test("the iPhone's host hands over a new token, which requests use from then on", async () => {
  const { connectivity, world } = await start({ platform: "iPhone", signedIn: "cloud" });
  // Away from the Wi-Fi the request has to go through the cloud, where the token counts. The
  // connection type is read again so that the app knows of the change.
  world.phone.leave();
  await connectivity.setNavigatorConnectionType();
  const [account] = world.cloud.accounts.values();
  // The simulated cloud opened this session itself and so accepts its token; a made-up one would
  // not prove that requests use it.
  const token = world.cloud.sessions.open(account!).access_token;
  world.phone.host.send("updateCredentials", { token, refresh_token: "R-secret", username: "owner" });
  expect((await app.finish(vrex.send("/router/GetWANStatus"))).result).toBe("OK");
  expect(stored()).toMatchObject({ token, username: "owner" });
  // The host sent no password, and none may be left in the record from before.
  expect(stored().password).toBeUndefined();
  expect(app.log.join()).not.toContain(token);
});

test("a log-out leaves nothing of the sign-in but its tab, and asks the cloud to take the tokens back", async () => {
  const { connectivity, globalEvent, authentication } = await start({ signedIn: "cloud" });
  const reads = Promise.all([vrex.send("/core/GetDeviceInfo"), vrex.send("/wirelessap/GetRadioInfo")]);
  await app.wait(2);
  await reads;
  // Leftovers are put into several stores first, so that the log-out has something to remove.
  localStorage.setItem("iceMachineConnectivity", "{}");
  sessionStorage.setItem("shouldSkipAssociate", "true");
  app.sandbox.storage.set("originalCredentials", admin);
  // The secret is there before the log-out. Otherwise the searches at the end would pass without
  // proving anything.
  expect(everywhere()).toContain("sail-away-2026");

  const reload = await holdReload();
  // A cloud that never answers does not keep the user in.
  const revokeTokens = vi.spyOn(authentication, "revokeTokens").mockReturnValue(new Promise(() => {}));
  globalEvent.emit("logout");
  await app.wait(0.01);
  // Whatever is still under way brings nothing back.
  void connectivity.setCredentials({ routerFriendlyName: "Living room" });
  void vrex.send("/core/GetDeviceInfo", {}, { disablePause: true });
  void vrex.send("/wirelessap/GetRadioInfo", {}, { disablePause: true });
  // The log-out gives the cloud some time to answer, but not without end: at about 4 the page has
  // not loaded again, and by about 5.5 it must have.
  await app.wait(4);
  expect(reload).not.toHaveBeenCalled();
  // The sign-in is gone before the page loads again, and the `setCredentials` call made after the
  // log-out has not written it back.
  expect(stored()).toBeNull();
  await app.until(() => reload.mock.calls.length > 0, 1.5);
  expect(revokeTokens).toHaveBeenCalledTimes(1);

  // The Wi-Fi settings that wait for a replacement router go only with the account screen's log-out.
  expect([...app.world.phone.secrets.keys()].sort()).toEqual(["eula", "gn", "wifi"]);
  // These two entries outlive the log-out: the tab for the next sign-in and the routers known to
  // use HTTPS. Neither holds anything of the account.
  expect({ ...localStorage }).toMatchObject({ lastLoginType: "cloud", routersOnHttps: '["47A1C0003001"]' });
  expect(Object.keys(localStorage)).not.toContain("iceMachineConnectivity");
  expect(JSON.stringify([{ ...localStorage }])).not.toMatch(/Harbour|Living room|owner@|sail-away|192\.168/);
  expect(sessionStorage.getItem("shouldSkipAssociate")).toBeNull();
  expect(JSON.stringify({ ...sessionStorage })).not.toMatch(/Harbour-2026|sail-away|(access|refresh)-\d/);
});

// An admin password counts as a local sign-in and a user name as a cloud one; without either, no
// tab is chosen.
test.each([
  [{ adminPassword: "A" }, "local"],
  [{ username: "owner@example.com" }, "cloud"],
  [{}, ""],
])("after %o the next sign-in begins on the tab %o", async (credentials, tab) => {
  const { connectivity } = await start({ credentials });
  void connectivity.logout();
  await app.wait(1);
  // Without credentials the entry is an empty text, not null, so it is written in that case too.
  expect(localStorage.getItem("lastLoginType")).toBe(tab);
});

test("a restart keeps the log, the notch and its own mark, and loads the page once", async () => {
  const { globalEvent, database } = await start({ signedIn: "cloud" });
  const reload = await holdReload();
  localStorage.setItem("cutout_top", "44");
  await database.cache.put("associatedNetworks", {});
  globalEvent.emit("restartApp");
  // A second request while the first is under way must add neither a dialog nor another page load.
  globalEvent.emit("restartApp");
  // The screen takes no more taps.
  expect(app.all("dialog")).toHaveLength(1);
  await app.wait(0.01);
  expect(document.getElementById("rootSpinner")).not.toBeNull();
  expect(document.getElementById("startWidget")?.className).toBe("out");
  await app.wait(1);
  expect(reload).toHaveBeenCalledTimes(1);
  // The notch moves from local to session storage under another name, where the next start can
  // find its 44.
  expect({ ...sessionStorage }).toMatchObject({ restart: "true", beforeRestartCutoutInfo: "44" });
  expect(sessionStorage.getItem("beforeRestartLog")).not.toBeNull();
  expect(localStorage.getItem("db.cache")).toBeNull();
  // Unlike a log-out, a restart leaves the sign-in in the key store.
  expect(stored()).toMatchObject(owner);
});

test("a failed automatic sign-in opens the sign-in screen, which says why", async () => {
  const { connectivity } = await start({ signedIn: "cloud" });
  const reload = await holdReload();
  connectivity.failAuthentication("timeout");
  await app.wait(1);
  expect(reload).toHaveBeenCalled();
  // The error still names the cloud sign-in, although the stored record below has lost its
  // `loginType`. A missing entry would make the parsing throw and so fail the test.
  expect(JSON.parse(sessionStorage.getItem("errorResponse") ?? "")).toEqual({
    error: "timeout",
    loginType: "cloud",
    stack: expect.any(String),
  });
  expect(sessionStorage.getItem("restartPath")).toBe("vantrel_login/login2");
  // Everything else of the sign-in is kept; just the login type and the serial number are blanked.
  expect(stored()).toMatchObject({ ...owner, loginType: "", serialNumber: "" });
  expect(app.log.join()).not.toContain("Harbour-2026");
});

test("a refused password is not sent again after the restart, however slow the key store is", async () => {
  const { world } = await start({ signedIn: "local" });
  // The original is bound before the spy takes its place. Calling `world.phone.exec` inside the
  // mock would call the mock again.
  const exec = world.phone.exec.bind(world.phone);
  vi.spyOn(world.phone, "exec").mockImplementation(async (service, action, args) => {
    // Writing alone is slow, by 700 ms of simulated time. If the app loaded its page again before
    // the write was done, it would find the refused password still stored.
    if (action === "setObject") await new Promise<void>((resolve) => world.clock.after(700, resolve));
    return exec(service, action, args);
  });
  world.router.account.change("Changed-2026!", undefined);
  // The count starts anew here, so the one check expected below belongs to the restart.
  world.log.clear();
  await app.restart();
  await app.until("You previously entered an incorrect password.");
  await app.wait(10);
  expect(world.log.count("/core/CheckAdminPassword")).toBe(1);
});

/** Reads the radios as the Wi-Fi screen does, and writes them with another password. */
async function changeWifi(change: (info: RadioInfo) => void) {
  // The change is made to a copy, so the answer object that the client returned keeps the old
  // settings.
  const info = structuredClone((await app.finish(vrex.send("/wirelessap/GetRadioInfo"))).output);
  change(info);
  // This has to come before the write: once the Wi-Fi has changed, the phone is cut off and needs
  // the new password to return.
  app.sandbox.globalEvent.emit("radioInfo", info);
  const radios = info.radios.map(({ radioID, settings }) => ({ radioID, settings }));
  // The promise is wrapped in an object because an async function that returned it bare would wait
  // for the save, which ends only after the phone is back.
  return { save: vrex.send("/wirelessap/SetRadioSettings", { radios }) };
}

test.each(["a new password", "a new name"])(
  "after %s the phone gets back to the Wi-Fi by itself",
  async (what) => {
    const { world, connectivity } = await start({ signedIn: "local" });
    const { save } = await changeWifi(({ radios }) => {
      for (const { settings } of radios) {
        if (what === "a new name") settings.ssid = "Boat House";
        else settings.wpaPersonalSettings = { passphrase: "fair-winds-2027" };
      }
    });
    // At 15 the phone has lost the Wi-Fi and at 30 it is back, under the new name if the name was
    // changed.
    await app.wait(15);
    expect(world.phone.wifi).toBeUndefined();
    await app.wait(15);
    expect(world.phone.wifi).toBe(what === "a new name" ? "Boat House" : "Harbour Home");
    await app.finish(save, 10);
    await app.wait(5);
    expect(connectivity.isBehindRouter).toBe(true);
    expect(JSON.stringify([{ ...localStorage }, app.log])).not.toContain("fair-winds-2027");
    // Once: a phone that is back is left alone.
    await app.wait(120);
    expect(world.log.count("NetworkManagerPlugin.connectToWiFi")).toBe(1);
  },
);

test("a Wi-Fi that does not take the phone is tried four times", async () => {
  const { connectivity, world } = await start({ signedIn: "local" });
  // The wrong password goes into a copy, so the simulated router keeps the right one and refuses
  // the phone.
  const [radio] = structuredClone(world.router.settings.radios.radios);
  radio!.settings.wpaPersonalSettings = { passphrase: "wrong-password" };
  world.phone.leave();
  const tries = () => world.log.count("NetworkManagerPlugin.connectToWiFi");
  // The expectation is attached before time moves on. A rejection during the long wait would
  // otherwise have no handler.
  const rejoin = expect(connectivity.reconnectToWiFi({ radio: radio! })).rejects.toMatchObject({
    kind: "lost",
  });
  await app.wait(2.5);
  expect(tries()).toBe(1);
  // One try was made by 2.5; the other three and the final rejection fall within the next 100.
  await app.wait(100);
  await rejoin;
  expect(tries()).toBe(4);

  // The delay of 60,000 keeps this attempt waiting, so `endReconnect` has to end it without any
  // time passing. The catch turns the rejection into its text.
  const ended = connectivity
    .reconnectToWiFi({ radio: radio!, delay: 60_000 })
    .catch((reason) => reason.error);
  connectivity.endReconnect();
  expect(await ended).toBe("Skipping reconnectToWiFi isBehindRouter:false");
});

test("only an Android phone needs to be taken back, and only to its own router", async () => {
  const { connectivity } = await start({ platform: "iPhone" });
  // Nothing to do is not a failure: the promise resolves with the reason instead of rejecting.
  expect(await connectivity.reconnectToWiFi()).toBe("Skipping reconnectToWiFi (not an Android device)");
});

test.each([
  ["the app's own cloud", { match: true, appEnv: "cloud", gatewayEnvironment: "cloud" }, []],
  ["another one", { match: false, appEnv: "cloud", gatewayEnvironment: "qa" }, ["cloud"]],
  [
    "none",
    { match: false, appEnv: "cloud", gatewayEnvironment: "other" },
    ["cloud", "qa", "stg", "int", "dev"],
  ],
])("a router's network may lead to %s", async (_, expected, blocked) => {
  const { connectivity, world } = await start({ signedIn: "cloud" });
  const exec = world.phone.exec.bind(world.phone);
  vi.spyOn(world.phone, "exec").mockImplementation(async (service, action, args) => {
    // The looked-up hosts begin with the name of their environment and a dot. A blocked one gets a
    // private address, as if the router's network did not lead there.
    const isBlocked = blocked.some((name) => String(args[0]).startsWith(`${name}.`));
    return action === "getServerIPAddress" && isBlocked ? "192.168.1.1" : exec(service, action, args);
  });
  expect(await connectivity.checkEnvMismatch()).toEqual(expected);
  // With a local sign-in the environments do not matter: the answer is a plain match, even while
  // names are still blocked.
  await connectivity.setCredentials({ loginType: "local" });
  expect(await connectivity.checkEnvMismatch()).toEqual({ match: true });
});

test("the phone may only tell the Wi-Fi's name to an app that may know where it is", async () => {
  const { connectivity, world, globalEvent } = await start();
  // Collects the announcements in order: true comes with the question to the user, false only some
  // time after the answer.
  const asks: boolean[] = [];
  globalEvent.on("stopOnResumeEvent", (isAsking) => asks.push(isAsking));
  expect([connectivity.needsLocationPermission(), connectivity.needsLocationServiceOn()]).toEqual([
    true,
    true,
  ]);
  world.phone.location.status = "denied_once";
  // The status is a number: 2 after a first refusal, 1 once allowed, 0 when refused for good.
  expect(await connectivity.getAppLocationAuthorizationStatus()).toBe(2);
  expect(await connectivity.requestAppLocationAuthorization()).toBe(1);
  expect(asks).toEqual([true]);
  await app.wait(3);
  expect(asks).toEqual([true, false]);
  world.phone.location.status = "denied_always";
  expect(await connectivity.getAppLocationAuthorizationStatus()).toBe(0);
  world.phone.location.isOn = false;
  expect(await connectivity.isLocationEnabled()).toBe(false);
});

test("the end of an error state is told, once", async () => {
  const { connectivity, globalEvent } = await start();
  const clear = vi.fn();
  globalEvent.on("connectivity:clear", clear);
  connectivity.inErrorState = true;
  // Setting the same state twice must not count as an end. Below, `clearAlerts` and the assignment
  // of false may together tell of just one.
  connectivity.inErrorState = true;
  expect(clear).not.toHaveBeenCalled();
  connectivity.clearAlerts();
  connectivity.inErrorState = false;
  expect(clear).toHaveBeenCalledTimes(1);
});

test("a device list names the router for the time when it cannot be reached", async () => {
  const { connectivity, globalEvent } = await start({ signedIn: "local" });
  // With an empty cache the sign-in finds no device list, so the router gets the stand-by name
  // "Your Router".
  vrex.cache.clear();
  globalEvent.emit("login");
  await app.wait(0.01);
  expect(connectivity.lastGood.authorityName).toBe("Your Router");
  const reads = Promise.all([vrex.send("/core/GetDeviceInfo"), vrex.send("/devicelist/GetDevices")]);
  await app.wait(1);
  await reads;
  // The reads have filled the cache by now, and this second `login` makes the app take the names
  // from it.
  globalEvent.emit("login");
  await app.wait(0.01);
  const { authorityDevice, ...lastGood } = connectivity.lastGood;
  expect(authorityDevice?.isAuthority).toBe(true);
  expect(lastGood).toEqual({
    authorityName: authorityDevice?.friendlyName,
    routerName: "QX300",
    serialNumber: "47A1C0003001",
    ssid: "Harbour Home",
  });
  // The name is also kept with the sign-in, so it is known before any device list has been read.
  expect(stored().routerFriendlyName).toBe(authorityDevice?.friendlyName);
});

test("a router without a line is told from one with", async () => {
  const { connectivity, world } = await start({ signedIn: "local" });
  let status = connectivity.getWanStatus().then(({ result }) => result);
  await app.wait(1);
  expect(await status).toBe("OK");
  orders.internetDown(world);
  // The earlier answer said that the line was up; without clearing it, the cache could give that
  // again.
  vrex.cache.clear();
  // A router without a line makes the promise reject, with the status in `output`. Should it
  // resolve, "online" fails the check below.
  status = connectivity.getWanStatus().then(
    () => "online",
    ({ output }) => output.wanStatus,
  );
  await app.wait(1);
  expect(await status).toBe("Disconnected");
});
