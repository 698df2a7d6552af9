import { afterEach, expect, test, vi } from "vitest";
import { type ConnectedHome, pass, startConnectivity } from "../../../simulator/connected";
import { orders } from "../../../simulator/orders";
import { iPhone } from "../../../simulator/phone/phone";
import { admin, owner } from "../../../testing/account";
import type { RadioInfo } from "../../corvex-lib/corvex-vrex/actions/wirelessap";

let app: ConnectedHome;
afterEach(() => app.end());

const start = async (options?: Parameters<typeof startConnectivity>[0]) => {
  app = await startConnectivity(options);
  return app;
};
const stored = () => JSON.parse(app.world.phone.secrets.get("usercredentials") ?? "null");
const everywhere = () =>
  JSON.stringify([{ ...localStorage }, { ...sessionStorage }, ...app.world.phone.secrets, ...app.log]);

test("the sign-in is one record, which everybody sees at once and the key store keeps", async () => {
  const { connectivity } = await start({ credentials: owner });
  const record = connectivity.getCredentials();
  expect(record).toMatchObject(owner);
  const first = connectivity.setCredentials({ token: "T-secret", clientId: "id" });
  const second = connectivity.setCredentials({ refresh_token: "R-secret", networkId: undefined });
  expect(record).toMatchObject({ token: "T-secret", refresh_token: "R-secret", clientId: "id" });
  await Promise.all([first, second]);
  const { networkId: _removed, ...kept } = owner;
  expect(stored()).toEqual({
    ...{ ...kept, token: "T-secret", refresh_token: "R-secret", clientId: "id" },
    timestamp: Date.now(),
  });
  connectivity.deleteCredential("clientId");
  await pass(10);
  expect(stored().clientId).toBeUndefined();

  expect(JSON.stringify([{ ...localStorage }, app.log])).not.toMatch(/T-secret|R-secret|Harbour-2026/);
  connectivity.clearCredentials();
  await pass(10);
  expect(stored()).toBeNull();
  expect(connectivity.getCredentials()).toBe(record);
  expect(record).toEqual({});
});

test("what an older version kept in the clear moves to the key store", async () => {
  const { connectivity } = await start();
  localStorage.setItem("usercredentials", JSON.stringify(admin));
  await connectivity.getExistingCredentials();
  await pass(10);
  expect(connectivity.getCredentials()).toMatchObject(admin);
  expect(stored()).toMatchObject(admin);
  expect(localStorage.getItem("usercredentials")).toBeNull();
});

test("the iPhone's host hands over a new token, which requests use from then on", async () => {
  const { connectivity, world } = await start({ phone: iPhone, credentials: owner });
  world.phone.leave();
  await connectivity.setNavigatorConnectionType();
  const [account] = world.cloud.accounts.values();
  const token = world.cloud.sessions.open(account!).access_token;
  world.phone.host.send("updateCredentials", { token, refresh_token: "R-secret", username: "owner" });
  const answer = app.vrex.send("/router/GetWANStatus");
  await pass(1000);
  expect((await answer).result).toBe("OK");
  expect(stored()).toMatchObject({ token, username: "owner" });
  expect(stored().password).toBeUndefined();
  expect(app.log.join()).not.toContain(token);
});

test("a log-out leaves nothing but the tab of the sign-in, and asks the cloud to take the tokens back", async () => {
  const { connectivity, vrex, globalEvent, authentication, reload } = await start({ credentials: owner });
  const [account] = app.world.cloud.accounts.values();
  await connectivity.setCredentials({ token: app.world.cloud.sessions.open(account!).access_token });
  await app.begin();
  const reads = Promise.all([vrex.send("/core/GetDeviceInfo"), vrex.send("/wirelessap/GetRadioInfo")]);
  await pass(2000);
  await reads;
  localStorage.setItem("iceMachineConnectivity", "{}");
  sessionStorage.setItem("shouldSkipAssociate", "true");
  app.sandbox.storage.set("originalCredentials", admin);
  expect(everywhere()).toContain("sail-away-2026");

  // A cloud that never answers does not keep the user in.
  authentication.revokeTokens.mockReturnValue(new Promise(() => {}));
  globalEvent.emit("logout");
  await pass(10);
  // Whatever is still under way brings nothing back.
  void connectivity.setCredentials({ routerFriendlyName: "Living room" });
  void vrex.send("/core/GetDeviceInfo", {}, { disablePause: true });
  void vrex.send("/wirelessap/GetRadioInfo", {}, { disablePause: true });
  await pass(4000);
  expect(reload).not.toHaveBeenCalled();
  expect(stored()).toBeNull();
  await pass(1500);
  expect(reload).toHaveBeenCalledTimes(1);
  expect(authentication.revokeTokens).toHaveBeenCalledTimes(1);

  expect(app.world.phone.secrets.size).toBe(0);
  expect({ ...localStorage, rootSpinnerText: "" }).toEqual({
    lastLoginType: "cloud",
    rootSpinnerText: "",
    routersOnHttps: '["47A1C0003001"]',
  });
  expect(Object.keys(sessionStorage).sort()).toEqual(["beforeRestartLog", "restart", "ssid"]);
});

test.each([
  [{ adminPassword: "A" }, "local"],
  [{ username: "owner@example.com" }, "cloud"],
  [{}, ""],
])("after %o the next sign-in begins on the tab %o", async (credentials, tab) => {
  const { connectivity } = await start({ credentials });
  void connectivity.logout();
  await pass(1000);
  expect(localStorage.getItem("lastLoginType")).toBe(tab);
});

test("a restart keeps the log, the notch and its own mark, and loads the page once", async () => {
  const { globalEvent, reload, sandbox } = await start({ credentials: owner });
  await app.begin();
  localStorage.setItem("cutout_top", "44");
  await sandbox.database.cache.put("associatedNetworks", {});
  globalEvent.emit("restartApp");
  globalEvent.emit("restartApp");
  await pass(10);
  expect(document.getElementById("rootSpinner")).not.toBeNull();
  expect(document.getElementById("startWidget")?.className).toBe("out");
  await pass(1000);
  expect(reload).toHaveBeenCalledTimes(1);
  expect({ ...sessionStorage }).toMatchObject({ restart: "true", beforeRestartCutoutInfo: "44" });
  expect(sessionStorage.getItem("beforeRestartLog")).not.toBeNull();
  expect(localStorage.getItem("db.cache")).toBeNull();
  expect(stored()).toMatchObject(owner);
});

test("a failed automatic sign-in opens the sign-in screen, which says why", async () => {
  const { connectivity, reload } = await start({ credentials: owner });
  await app.begin();
  connectivity.failAuthentication("timeout");
  await pass(1000);
  expect(reload).toHaveBeenCalled();
  expect(JSON.parse(sessionStorage.getItem("errorResponse") ?? "")).toEqual({
    error: "timeout",
    stack: expect.any(String),
  });
  expect(sessionStorage.getItem("restartPath")).toBe("vantrel_login/login2");
  expect(stored()).toMatchObject({ ...owner, loginType: "", serialNumber: "" });
  expect(app.log.join()).not.toContain("Harbour-2026");
});

test("an expired session signs in again after the restart", async () => {
  const { connectivity, reload } = await start({ credentials: owner });
  await app.begin();
  connectivity.failUnknownSession();
  await pass(1000);
  expect(reload).toHaveBeenCalled();
  expect(localStorage.getItem("rootSpinnerText")).toBe("Your cloud session has expired. Please wait...");
  expect(stored()).toMatchObject(owner);
});

/** Reads the radios as the Wi-Fi screen does, and writes them with another password. */
async function changeWifi(change: (info: RadioInfo) => void) {
  const read = app.vrex.send("/wirelessap/GetRadioInfo");
  await pass(1000);
  const info = structuredClone((await read).output);
  change(info);
  app.globalEvent.emit("radioInfo", info);
  const radios = info.radios.map(({ radioID, settings }) => ({ radioID, settings }));
  return app.vrex.send("/wirelessap/SetRadioSettings", { radios });
}

test.each(["a new password", "a new name"])(
  "after %s the phone gets back to the Wi-Fi by itself",
  async (what) => {
    const { world, vrex, globalEvent, connectivity } = await start({ credentials: admin });
    await app.begin();
    vrex.setOptions({
      uiInterruptionStarted: (sideEffects) => {
        globalEvent.emit("uiInterruptionStarted");
        vrex.getOptions().connectToWiFiNetwork?.(sideEffects);
      },
      uiInterruptionFinished: () => globalEvent.emit("uiInterruptionFinished"),
    });
    let isSaved = false;
    const save = changeWifi(({ radios }) => {
      for (const { settings } of radios) {
        if (what === "a new name") settings.ssid = "Boat House";
        else settings.wpaPersonalSettings = { passphrase: "fair-winds-2027" };
      }
    }).then(() => {
      isSaved = true;
    });
    await pass(15_000);
    expect(world.phone.wifi).toBeUndefined();
    await pass(15_000);
    expect(world.phone.wifi).toBe(what === "a new name" ? "Boat House" : "Harbour Home");
    await pass(10_000);
    await save;
    expect(isSaved).toBe(true);
    expect(connectivity.isBehindRouter).toBe(true);
    expect(JSON.stringify([{ ...localStorage }, app.log])).not.toContain("fair-winds-2027");
    // Once: a phone that is back is left alone.
    await pass(120_000);
    expect(world.log.count("NetworkManagerPlugin.connectToWiFi")).toBe(1);
  },
);

test("a Wi-Fi that does not take the phone is tried four times", async () => {
  const { connectivity, world } = await start({ credentials: admin });
  await app.begin();
  const [radio] = structuredClone(world.router.settings.radios.radios);
  radio!.settings.wpaPersonalSettings = { passphrase: "wrong-password" };
  world.phone.leave();
  const tries = () => world.log.count("NetworkManagerPlugin.connectToWiFi");
  const rejoin = expect(connectivity.reconnectToWiFi({ radio: radio! })).rejects.toMatchObject({
    kind: "lost",
  });
  await pass(2500);
  expect(tries()).toBe(1);
  await pass(100_000);
  await rejoin;
  expect(tries()).toBe(4);

  const ended = connectivity
    .reconnectToWiFi({ radio: radio!, delay: 60_000 })
    .catch((reason) => reason.error);
  connectivity.endReconnect();
  expect(await ended).toBe("Skipping reconnectToWiFi isBehindRouter:false");
});

test("only an Android phone needs to be taken back, and only to its own router", async () => {
  const { connectivity } = await start({ phone: iPhone });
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
  const { connectivity, world } = await start({ credentials: owner });
  const exec = world.phone.exec.bind(world.phone);
  vi.spyOn(world.phone, "exec").mockImplementation(async (service, action, args) => {
    const isBlocked = blocked.some((name) => String(args[0]).startsWith(`${name}.`));
    return action === "getServerIPAddress" && isBlocked ? "192.168.1.1" : exec(service, action, args);
  });
  expect(await connectivity.checkEnvMismatch()).toEqual(expected);
  await connectivity.setCredentials({ loginType: "local" });
  expect(await connectivity.checkEnvMismatch()).toEqual({ match: true });
});

test("the phone may only tell the Wi-Fi's name to an app that may know where it is", async () => {
  const { connectivity, world, globalEvent } = await start();
  const asks: boolean[] = [];
  globalEvent.on("stopOnResumeEvent", (isAsking) => asks.push(isAsking));
  expect([connectivity.needsLocationPermission(), connectivity.needsLocationServiceOn()]).toEqual([
    true,
    true,
  ]);
  world.phone.location.status = "denied_once";
  expect(await connectivity.getAppLocationAuthorizationStatus()).toBe(2);
  expect(await connectivity.requestAppLocationAuthorization()).toBe(1);
  expect(asks).toEqual([true]);
  await pass(3000);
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
  connectivity.inErrorState = true;
  expect(clear).not.toHaveBeenCalled();
  connectivity.clearAlerts();
  connectivity.inErrorState = false;
  expect(clear).toHaveBeenCalledTimes(1);
});

test("a device list names the router for the time when it cannot be reached", async () => {
  const { connectivity, globalEvent, vrex } = await start({ credentials: admin });
  await app.begin();
  globalEvent.emit("login");
  await pass(10);
  expect(connectivity.lastGood.authorityName).toBe("Your Router");
  const reads = Promise.all([vrex.send("/core/GetDeviceInfo"), vrex.send("/devicelist/GetDevices")]);
  await pass(1000);
  await reads;
  globalEvent.emit("login");
  await pass(10);
  const { authorityDevice, ...lastGood } = connectivity.lastGood;
  expect(authorityDevice?.isAuthority).toBe(true);
  expect(lastGood).toEqual({
    authorityName: authorityDevice?.friendlyName,
    routerName: "QX300",
    serialNumber: "47A1C0003001",
    ssid: "Harbour Home",
  });
  expect(stored().routerFriendlyName).toBe(authorityDevice?.friendlyName);
});

test("a router without a line is told from one with", async () => {
  const { connectivity, world } = await start({ credentials: admin });
  await app.begin();
  let status = connectivity.getWanStatus().then(({ result }) => result);
  await pass(1000);
  expect(await status).toBe("OK");
  orders.internetDown(world);
  app.vrex.cache.clear();
  status = connectivity.getWanStatus().then(
    () => "online",
    ({ output }) => output.wanStatus,
  );
  await pass(1000);
  expect(await status).toBe("Disconnected");
});
