/*
 * Runs the network manager against a fake Android shell, which notes each request in `calls` and
 * answers at once with what `reply` holds. A table takes the operations through one success and
 * one failure; the other tests look at change events, the log and the platform check. `reply` has
 * to be set before a call, because the fake reads it at the moment of the request.
 */
import { afterEach, beforeEach, expect, test, vi } from "vitest";
import { refreshDevice } from "../../runtime/device";
import { PluginError } from "../shell";
import { hasNetworkManager, networkManager } from ".";

type Reply = { answer: unknown } | { error: unknown };

const calls: unknown[] = [];
let reply: Reply;

beforeEach(() => {
  calls.length = 0;
  for (const level of ["log", "warn"] as const) vi.spyOn(console, level).mockReturnValue();
  window.device = { platform: "Android", version: "14" };
  window.nativeShell = {
    services: ["NetworkManagerPlugin"],
    exec(onSuccess, onFailure, service, action, args) {
      calls.push([service, action, args]);
      // Looks for the key and not the value, so an answer of false or null still counts as a
      // success.
      if ("answer" in reply) onSuccess(reply.answer);
      else onFailure(reply.error);
    },
  };
  // Has to follow the change to `window.device`: `hasNetworkManager` goes by the refreshed
  // `device`, not by the window.
  refreshDevice();
});
afterEach(() => {
  delete window.nativeShell;
  delete window.device;
  refreshDevice();
});

const error = new PluginError("refused");
const { connectToWiFi, connectToSVAP, forgetNetwork, getSSID, stopListenToWiFiChanges } = networkManager;
const { getDNSSettings, getDeviceIPAddress, getNetworkSettings, refreshGatewayIPAddress } = networkManager;
const { isWiFiOnAndConnected, isWiFiRadioOn } = networkManager;

// A lone quote stays, because a name must be longer than one character before its quotes are cut.
// Of the quotes in `"The "Den""` only the outer pair goes. `connectToSVAP` shares its action with
// `connectToWiFi` and differs by the fixed "WPA" and a last `true`.
test.each<[string, () => Promise<unknown>, string, unknown[], unknown, unknown, unknown]>([
  // operation, call, action, arguments, the plugin's answer, what the app gets, what it gets on failure
  ["isWiFiRadioOn", isWiFiRadioOn, "isWiFiRadioOn", [], false, false, true],
  ["isWiFiOnAndConnected", isWiFiOnAndConnected, "isWiFiOnAndConnected", [], false, false, true],
  [
    "connectToWiFi",
    () => connectToWiFi("Home", "pass", "WEP"),
    "connectToWiFi",
    ["Home", "pass", "WEP"],
    "OK",
    true,
    false,
  ],
  [
    "connectToWiFi, another answer",
    () => connectToWiFi("Home", "", "OPEN"),
    "connectToWiFi",
    ["Home", "", "OPEN"],
    "ok",
    false,
    false,
  ],
  [
    "connectToSVAP",
    () => connectToSVAP("Home", "pass"),
    "connectToWiFi",
    ["Home", "pass", "WPA", true],
    "OK",
    true,
    false,
  ],
  ["forgetNetwork", () => forgetNetwork("Home"), "forgetNetwork", ["Home"], "OK", undefined, undefined],
  ["getSSID", getSSID, "getSSID", [], '"Home"', "Home", null],
  ["getSSID, a lone quote", getSSID, "getSSID", [], '"', '"', null],
  ["getSSID, no name", getSSID, "getSSID", [], null, "", null],
  ["getSSID, quotes inside", getSSID, "getSSID", [], '"The "Den""', 'The "Den"', null],
  [
    "refreshGatewayIPAddress",
    refreshGatewayIPAddress,
    "getGatewayIPAddress",
    [],
    "10.0.0.1",
    "10.0.0.1",
    error,
  ],
  ["getDeviceIPAddress", getDeviceIPAddress, "getDeviceIPAddress", [], "10.0.0.7", "10.0.0.7", error],
  ["getDNSSettings", getDNSSettings, "getDNSSettings", [], { dns: [] }, { dns: [] }, error],
  ["getNetworkSettings", getNetworkSettings, "getNetworkSettings", [], { a: 1 }, { a: 1 }, error],
  ["stopListenToWiFiChanges", stopListenToWiFiChanges, "stopListeningToWiFiChanges", [], "OK", "OK", error],
])("%s", async (_, call, action, args, answer, onSuccess, onFailure) => {
  reply = { answer };
  expect(await call()).toEqual(onSuccess);
  reply = { error: "refused" };
  expect(await call()).toEqual(onFailure);
  // One entry for the success and one for the failure: both send the same arguments, and a failed
  // request is not repeated.
  expect(calls).toEqual([
    ["NetworkManagerPlugin", action, args],
    ["NetworkManagerPlugin", action, args],
  ]);
});

test("a change of the network comes with its name cleaned", () => {
  const onChange = vi.fn();
  reply = { answer: { ssid: '"Home"', connected: true } };
  networkManager.listenToWiFiChanges(onChange);
  // Nothing to wait for: the fake shell calls back before `listenToWiFiChanges` returns.
  expect(onChange).toHaveBeenCalledWith({ ssid: "Home", connected: true });
});

test("a passphrase never reaches the log", async () => {
  reply = { answer: "OK" };
  // Joining this way logs the network's name and security, so the log is not empty when it is
  // searched.
  await connectToWiFi("Home", "sail-away", "WPA");
  await connectToSVAP("Home", "sail-away");
  expect(JSON.stringify(vi.mocked(console.log).mock.calls)).not.toContain("sail-away");
});

test("only Android lends its Wi-Fi control", () => {
  expect(hasNetworkManager()).toBe(true);
  // The shell still lists the plugin, so the platform alone turns the result.
  window.device = { platform: "iOS", version: "17" };
  refreshDevice();
  expect(hasNetworkManager()).toBe(false);
});
