import { vrex } from "../corvex-lib/corvex-vrex";
import type { DeviceEntry } from "../corvex-lib/corvex-vrex/actions/devicelist";
import type { Radio } from "../corvex-lib/corvex-vrex/actions/wirelessap";
import { mintReport } from "../extensions/reports/mintReport";
import { appleHome } from "../plugins/apple-home";
import { messageOf } from "../runtime/failures";
import { sleep } from "../runtime/sleep";

/** Milliseconds that the router's HomeKit service needs to settle */
const settling = { afterWrite: 3000, afterPairing: 10_000, beforeUnpairing: 15_000 };

/** Past the cache: the Home app can unpair the router too. */
export const getHomekitSettings = () => vrex.send("/homekit/GetHomeKitSettings", {}, { noCaching: true });

/** A secret: it goes to the plugin and nowhere else. */
export async function getSetupPayload(): Promise<string | null> {
  const { output } = await vrex.send("/homekit/GetSetupPayload");
  return output.setupPayload || null;
}

/** The online child nodes that cannot firewall HomeKit accessories */
export async function getListOfIncompatibleNodes(): Promise<DeviceEntry[]> {
  const { output } = await vrex.send("/devicelist/GetDevices", {}, { noCaching: true });
  return output.devices.filter(
    ({ nodeType, isHomeKitSupported, connections }) =>
      nodeType === "Slave" && !isHomeKitSupported && connections.length > 0,
  );
}

/** Past the cache: the user is sent to the web portal to give the bands one name. */
export async function getRadioList(): Promise<Radio[]> {
  const { output } = await vrex.send("/wirelessap/GetRadioInfo", {}, { noCaching: true });
  return output.radios;
}

export const hasSplitRadios = (radios: readonly Radio[]): boolean =>
  new Set(radios.map(({ settings }) => settings.ssid)).size > 1;

async function setHomekitSettings(isEnabled: boolean): Promise<void> {
  await vrex.send("/homekit/SetHomeKitSettings", { isEnabled });
  await sleep(settling.afterWrite);
}

/** The time limit ends the asking, not the wait for a slow router's answer. */
async function getProofOfOwnershipToken(): Promise<string> {
  await vrex.send("/homekit/GenerateProofOfOwnershipToken");
  const end = Date.now() + 5000;
  for (;;) {
    const ask = vrex.send("/homekit/GetProofOfOwnershipToken", {}, { noRetries: true });
    const token = (await ask.catch(() => undefined))?.output.proofOfOwnershipToken;
    if (token) return token;
    if (Date.now() >= end) throw new Error("Failed to configure Router");
    await sleep(1000);
  }
}

const reportStep = (message: string) => mintReport.logEvent("HomeKit - Setup", { message });

/** In-field provisioning: adds the router to one of the user's Homes. */
export async function startIfp(home?: string): Promise<void> {
  try {
    const payload = await getSetupPayload();
    if (!payload) throw new Error("Missing Payload");
    await setHomekitSettings(true);
    reportStep("Generating Proof of Ownership");
    const token = await getProofOfOwnershipToken();
    reportStep("Start Native IFP Process");
    console.log("Starting in-field provisioning for the Home", home);
    await appleHome.configureRouter(payload, token, home);
    await sleep(settling.afterPairing);
    reportStep("Success");
  } catch (failure) {
    const error = messageOf(failure);
    if (error.includes("restartError")) {
      console.log(`Restarting HomeKit service because of error: ${error}`);
      await setHomekitSettings(false);
      await setHomekitSettings(true);
    }
    mintReport.logEvent("HomeKit - Error", { message: "In field provisioning failure", error });
    throw failure;
  }
}

export async function removePairing(): Promise<void> {
  const router = vrex.cache.deviceInfo?.serialNumber;
  await sleep(settling.beforeUnpairing);
  if (router !== vrex.cache.deviceInfo?.serialNumber) throw new Error("the user has gone to another router");
  await vrex.send("/homekit/UnpairHomeKitRouter").catch(async (failure: unknown) => {
    // A request whose answer was lost may have taken effect.
    if ((await getHomekitSettings()).output.isPaired) throw failure;
  });
}
