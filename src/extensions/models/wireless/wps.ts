import { getWPSUnavailableReasons, isWPSAvailable } from "../../../corvex-lib/corvex-util/wps";
import type { WpsSessionStatus } from "../../../corvex-lib/corvex-vrex/actions/wirelessap";
import type { Answer } from "../../../corvex-lib/corvex-vrex/contract";
import { create } from "../../../runtime/create";
import type { FetchOptions } from "../remoteModel";
import { VantrelModel } from "../vantrelModel";
import { macFilterModel } from "./macFilter";
import { radioCollection } from "./radioCollection";

interface WpsSettings {
  enabled: boolean;
}

/** Lets devices join the Wi-Fi by the press of a button. */
class Wps extends VantrelModel<WpsSettings> {
  override readonly getCommand = "/wirelessap/GetWPSServerSettings";
  override readonly setCommand = "/wirelessap/SetWPSServerSettings";
  override defaults = (): WpsSettings => ({ enabled: true });
  /** Codes of what stands in the way, after a read; empty where WPS can be used */
  unavailableReasons: readonly string[] = [];

  /** The router tells more than it takes. */
  override toJSON(): WpsSettings {
    return { enabled: this.attributes.enabled };
  }

  /** Asks the router only where other settings allow WPS at all. */
  override fetch(options: FetchOptions = {}): Promise<Answer<WpsSettings>> {
    const mode = macFilterModel.get("macFilterMode");
    const wireless = radioCollection.toJSON();
    const isAvailable = isWPSAvailable(mode, wireless);
    this.unavailableReasons = isAvailable ? [] : getWPSUnavailableReasons(mode, wireless);
    if (isAvailable) return super.fetch(options);
    this.set("enabled", false);
    return Promise.resolve({ result: "OK", output: { enabled: false } });
  }
}

class WpsServerStatus extends VantrelModel<WpsSessionStatus> {
  override readonly getCommand = "/wirelessap/GetWPSServerSessionStatus";
  override defaults = (): WpsSessionStatus => ({
    isWPSSessionInProgress: false,
    serverPIN: "",
    lastResult: "",
  });
}

export const wps = create(Wps);
export const wpsServerStatus = create(WpsServerStatus);
