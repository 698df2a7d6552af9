import type { DeviceEntry } from "../../../corvex-lib/corvex-vrex/actions/devicelist";
import { mintReport } from "../../../extensions/reports/mintReport";
import { messageOf } from "../../../runtime/failures";
import type { Sandbox } from "../../../runtime/sandbox";
import {
  getHomekitSettings,
  getListOfIncompatibleNodes,
  getRadioList,
  getSetupPayload,
  hasSplitRadios,
} from "../../../shared/homekit";
import { type Message, messages } from "./messages";

/** How a check, a link or an unlink has ended */
export interface Outcome {
  isLinked?: boolean;
  message?: Message | undefined;
  /** The failure behind the message, for its report */
  error?: string;
  /** The first radio whose security Apple Home does not accept */
  weakRadioID?: string;
  /** Names of the nodes without HomeKit support */
  incompatibleNodes?: readonly string[];
}

const weakSecurity: readonly string[] = ["None", "WPA-Mixed-Personal"];

const nameOf = ({ properties, friendlyName = "" }: DeviceEntry): string =>
  properties.find(({ name }) => name === "userDeviceName")?.value ?? friendlyName;

/** Finds the first thing that stands in the way of a link. Never rejects. */
export async function checkReadiness({ connectivity }: Sandbox): Promise<Outcome> {
  try {
    const { isPaired, isEnabled } = (await getHomekitSettings()).output;
    if (isPaired) return alreadyPaired(isEnabled);
    if (!(await getSetupPayload())) return { message: messages.restart };
    const radios = await getRadioList();
    const weak = radios.find(({ settings }) => weakSecurity.includes(settings.security));
    if (weak) return { message: messages.security, weakRadioID: weak.radioID };
    const incompatibleNodes = (await getListOfIncompatibleNodes()).map(nameOf);
    if (hasSplitRadios(radios)) return { incompatibleNodes, message: messages.splitRadios };
    if (connectivity.isLocal === false) return { incompatibleNodes, message: messages.notLocal };
    return { incompatibleNodes, message: connectivity.isInBridgeMode() ? messages.bridgeMode : undefined };
  } catch (error) {
    console.error("Homekit: Error checking compatibility.", messageOf(error));
    return { message: messages.unexpected };
  }
}

function alreadyPaired(isEnabled: boolean): Outcome {
  if (isEnabled) mintReport.logEvent("HomeKit - Info", { message: "Already Paired" });
  else mintReport.logEvent("HomeKit - Error", { message: "Already Paired, but service is disabled." });
  return { isLinked: true, message: isEnabled ? undefined : messages.service };
}
