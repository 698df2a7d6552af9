import { html, nothing } from "lit-html";
import { live } from "lit-html/directives/live.js";
import type { RadioInfo } from "../../../corvex-lib/corvex-vrex/actions/wirelessap";
import type { BandSteeringSettings } from "../../../extensions/models/wireless/bandSteering";
import type { RadioCollection } from "../../../extensions/models/wireless/radioCollection";
import { radios } from "../../../extensions/stringsMap/wireless";
import { row } from "../../../partials/row";
import { t } from "../../../runtime/text/translate";

type Choice = Required<Pick<RadioInfo, "isBandSteeringEnabled" | "bandSteeringMode">>;

/** Whether several radios share one network, as the page has it. The choice is saved with the radios. */
export class BandSteering {
  readonly #settings: BandSteeringSettings;
  readonly #radios: RadioCollection;

  /** Both are the page's drafts. */
  constructor(settings: BandSteeringSettings, radios: RadioCollection) {
    this.#settings = settings;
    this.#radios = radios;
  }

  get choice(): Choice {
    const { isBandSteeringEnabled = false, bandSteeringMode = "Off" } = this.#settings.attributes;
    return { isBandSteeringEnabled, bandSteeringMode };
  }

  toggle(): void {
    const isOn = !this.choice.isBandSteeringEnabled;
    this.#choose({ isBandSteeringEnabled: isOn, bandSteeringMode: isOn ? "Basic" : "Off" });
  }

  /** The list of modes leaves its choice in the draft. */
  takePicked(): void {
    if (!this.#settings.changeAttr) return;
    this.#settings.changeAttr = false;
    const { bandSteeringMode } = this.choice;
    this.#choose({ isBandSteeringEnabled: bandSteeringMode !== "Off", bandSteeringMode });
  }

  #choose(choice: Choice): void {
    this.#settings.set(choice);
    const known = this.#radios.source?.defaults ?? {};
    // Some routers name no mode while nothing is steered.
    const isTakenBack = !choice.isBandSteeringEnabled && !known.isBandSteeringEnabled;
    this.#radios.defaults = isTakenBack ? known : { ...this.#radios.defaults, ...choice };
  }

  template(): unknown {
    const modes: readonly string[] = this.#settings.get("supportedBandSteeringModes") ?? [];
    if (modes.includes("TriBand")) return this.#modeRow();
    return modes.includes("Advanced") ? this.#switchRow() : nothing;
  }

  /** A router with three radios can steer two of them or all. Where a 5 GHz radio is off there is nothing to steer. */
  #modeRow(): unknown {
    const off = this.#radios.filter((radio) => !radio.get("settings.isEnabled"));
    const [radio] = off;
    const notice =
      off.length > 1
        ? t("Wi-Fi radios are turned off")
        : radio && t("Wi-Fi on {radio} is turned off", { radio: t(radios[radio.id as keyof typeof radios]) });
    const { bandSteeringMode } = this.choice;
    const value = { Basic: "5GHz", TriBand: "All bands", Off: "Off" }[bandSteeringMode];
    const isAvailable = !off.some((each) => each.get("band") === "5GHz");
    const way = isAvailable ? { class: "bandSteeringMode", arrow: true } : {};
    return html`<div class="card">${row({ title: t("Band steering"), subtitle: notice, value, ...way })}</div>`;
  }

  #switchRow(): unknown {
    const isOn = this.choice.isBandSteeringEnabled;
    return html`
      <div class="card">
        ${row({
          title: t("Band Steering"),
          subtitle: t(
            "Turn on Band Steering to ensure better performance when you are video streaming, online gaming, etc.",
          ),
          class: "bandSteering",
          control: html`<input class="switch" type="checkbox" role="switch" .checked=${live(isOn)} />`,
        })}
      </div>
    `;
  }
}
