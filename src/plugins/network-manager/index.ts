import { device } from "../../runtime/device";
import { messageOf } from "../../runtime/failures";
import { inTime } from "../../runtime/inTime";
import { callPlugin, followPlugin, hasPlugin, PluginError } from "../shell";
import type { DnsSettings, NetworkManagerPlugin, NetworkRecord } from "./definitions";

export type * from "./definitions";

const service = "NetworkManagerPlugin";

/** Only Android lends its Wi-Fi control; an iPhone's native host reports changes instead. */
export const hasNetworkManager = (): boolean => device.os === "android" && hasPlugin(service);

/** Android gives names in double quotes. */
const cleaned = (ssid: string | null | undefined): string => {
  const name = ssid ?? "";
  return name.length > 1 && name.startsWith('"') && name.endsWith('"') ? name.slice(1, -1) : name;
};

const ask = <Answer>(action: string, ...args: unknown[]) =>
  inTime(callPlugin<Answer>(service, action, ...args));

/** The answer, or in its place the error. */
const answerOrError = <Answer>(action: string): Promise<Answer | PluginError> =>
  ask<Answer>(action).catch((error: unknown) =>
    error instanceof PluginError ? error : new PluginError(messageOf(error)),
  );

/** A phone that does not say counts as connected: the request that follows finds out. */
async function test(action: string): Promise<boolean> {
  try {
    return await ask<boolean>(action);
  } catch (error) {
    console.warn(`${action} failed`, messageOf(error));
    return true;
  }
}

async function address(action: string): Promise<string | PluginError> {
  const answer = await answerOrError<string>(action);
  if (!(answer instanceof PluginError)) console.log(action, answer);
  return answer;
}

/** Android may ask the user first. */
const joinTime = 60_000;

const join = (...args: unknown[]): Promise<boolean> =>
  inTime(callPlugin<string>(service, "connectToWiFi", ...args), joinTime).then(
    (answer) => answer === "OK",
    () => false,
  );

/** Told without waiting for an answer. */
const tell = (action: string, ...args: unknown[]) => void ask(action, ...args).catch(() => {});

export const networkManager: NetworkManagerPlugin = {
  listenToWiFiChanges: (onChange) =>
    followPlugin<NetworkRecord>(service, "listenToWiFiChanges", (record) =>
      onChange({ ...record, ssid: cleaned(record.ssid) }),
    ),
  stopListenToWiFiChanges: () => answerOrError("stopListeningToWiFiChanges"),
  isWiFiRadioOn: () => test("isWiFiRadioOn"),
  isWiFiOnAndConnected: () => test("isWiFiOnAndConnected"),
  connectToWiFi(ssid, password, security) {
    console.log("connectToWiFi", ssid, security);
    return join(ssid, password, security);
  },
  connectToSVAP: (ssid, password) => join(ssid, password, "WPA", true),
  forgetNetwork: (ssid) =>
    ask("forgetNetwork", ssid).then(
      () => console.log("Network removed", ssid),
      () => console.log("Network not removed", ssid),
    ),
  getSSID: () => ask<string>("getSSID").then(cleaned, () => null),
  refreshGatewayIPAddress: () => address("getGatewayIPAddress"),
  getDeviceIPAddress: () => address("getDeviceIPAddress"),
  getDNSSettings: () => answerOrError<DnsSettings>("getDNSSettings"),
  getNetworkSettings: () => answerOrError("getNetworkSettings"),
  registerNetworkCallback: () => tell("registerNetworkCallback"),
  unregisterNetworkCallback: () => tell("unregisterNetworkCallback"),
  toggleSetup: (inSetup) => tell("toggleSetup", inSetup),
};
