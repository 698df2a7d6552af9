/*
 * Holds one name and password for a whole mesh and turns them into settings for each band of a new
 * node. Outside a setup they follow the first radio of `radioCollection`, at each
 * `collectionSync`. `setupStarted` cuts that link, so that a fetch cannot overwrite what is being
 * typed, and `setupFinished` restores it. For the setup itself, `makeSetupVREXCalls` builds the
 * settings from the current values and leaves the sending and the retries to `applyWifiSettings`.
 */
import { getNodesPreferredSecurityType } from "../../../corvex-lib/corvex-util/wifiSecurity";
import { has6GHzRadio } from "../../../corvex-lib/corvex-util/wireless";
import { vrex } from "../../../corvex-lib/corvex-vrex";
import type { SimpleWiFiSettings } from "../../../corvex-lib/corvex-vrex/actions/nodes/setup";
import type { Band, RadioInfo } from "../../../corvex-lib/corvex-vrex/actions/wirelessap";
import { ruleSet, ruleSetInterop } from "../../../corvex-lib/validation";
import type { FieldConfig } from "../../../corvex-lib/vrex-field-config/field";
import { create } from "../../../runtime/create";
import { globalEvent } from "../../../runtime/globalEvent";
import { session } from "../../../runtime/store";
import { text } from "../../../runtime/text/translate";
import { VantrelModel } from "../vantrelModel";
import { radioCollection } from "./radioCollection";

interface Network {
  ssid: string;
  passphrase: string;
  security: string;
}

const security = "WPA2-Personal";

/** The name and password of a mesh's Wi-Fi: the router's own, and during setup the ones that the new parent gets. */
class NodeSettings extends VantrelModel<Network> {
  override defaults = (): Network => ({ ssid: "", passphrase: "", security });
  override validation = { ssid: ruleSetInterop.ssid("computeValue"), passphrase: ruleSet.wpaPassphrase };
  override formBuilder: FieldConfig = {
    ssid: { label: text("Wi-Fi Name") },
    passphrase: { label: text("Wi-Fi Password"), kind: "password", isGuarded: true },
  };
  readonly bands: readonly Band[] = ["2.4GHz", "5GHz"];

  override initialize(): void {
    super.initialize();
    this.populateNetworkInfo();
    this.startListening();
    globalEvent.on("setupStarted", this.stopListening);
    globalEvent.on("setupFinished", this.startListening);
  }

  /**
   * As an arrow function in a field this is one bound function, so `off` can remove the very
   * listener that `on` was given.
   */
  readonly populateNetworkInfo = (): void => {
    const settings = radioCollection.at(0)?.get("settings");
    // An empty collection leaves the values as they are. A radio without a personal password
    // empties the password, so that an old one does not stay beside a new name.
    if (settings)
      this.set({ ssid: settings.ssid, passphrase: settings.wpaPersonalSettings?.passphrase ?? "" });
  };

  /**
   * Nothing is copied here: after a setup the typed values stay until the next `collectionSync`.
   */
  readonly startListening = (): void => void radioCollection.on("collectionSync", this.populateNetworkInfo);

  readonly stopListening = (): void => {
    // With `addNimbraFromMenu` in the session, the name and password copied last are kept for the
    // new node.
    if (session.get("addNimbraFromMenu") === null) this.set({ ssid: "", passphrase: "" });
    radioCollection.off("collectionSync", this.populateNetworkInfo);
  };

  /** For the event `radioInfo`, whose listeners read only the name, the security and the password. */
  getRadios(): RadioInfo {
    const { ssid, security, passphrase } = this.attributes;
    const radios = this.bands.map((band) => ({
      settings: { ssid, security, band, wpaPersonalSettings: { passphrase } },
    }));
    // The cast hides that the entries hold nothing but `settings`; a listener that reads a radio's
    // id would get undefined.
    return { radios } as unknown as RadioInfo;
  }

  /** Never fails: a node that does not list its radios is taken to have the usual two bands. */
  async createSimpleWifiSettings(): Promise<SimpleWiFiSettings> {
    const answer = await vrex.send("/wirelessap/GetRadioInfo").catch(() => undefined);
    const radios = answer?.output.radios ?? [];
    const bands: readonly Band[] = has6GHzRadio(radios) ? [...this.bands, "6GHz"] : this.bands;
    this.set("security", security);
    const { ssid, passphrase } = this.attributes;
    return {
      simpleWiFiSettings: bands.map((band) => {
        // Undefined for a band that the node did not list, as for both bands when the request
        // failed. The security is then chosen without knowing what the radio supports.
        const radio = radios.find((one) => one.band === band);
        return { ssid, passphrase, band, security: getNodesPreferredSecurityType(security, radio) };
      }),
    };
  }

  /** Makes the node the parent and gives it this Wi-Fi. Rejects with a `NodeSetupFailure`. */
  async makeSetupVREXCalls(): Promise<void> {
    const { applyWifiSettings } = await import("./applyWifiSettings");
    await applyWifiSettings(await this.createSimpleWifiSettings(), this.get("ssid"));
  }
}

export const nodeSettings = create(NodeSettings);
