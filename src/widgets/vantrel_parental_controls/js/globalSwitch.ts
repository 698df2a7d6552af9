import { html } from "lit-html";
import { live } from "lit-html/directives/live.js";
import { parentalControlSettings } from "../../../extensions/models/parentalControls/settings";
import { saveSwitches } from "../../../shared/parentalControls/save";
import { featureName } from "./product";

/** The switch for parental controls as a whole. It shows the user's choice while that is being saved. */
export class GlobalSwitch {
  readonly #view: { update(): void };
  #choice: boolean | undefined;

  constructor(view: { update(): void }) {
    this.#view = view;
  }

  get isOn(): boolean {
    return this.#choice ?? parentalControlSettings.get("isParentalControlEnabled");
  }

  get isSaving(): boolean {
    return this.#choice !== undefined;
  }

  template(): unknown {
    return html`<input class="switch changeParentalControl" type="checkbox" role="switch" aria-label=${featureName()} .checked=${live(this.isOn)} />`;
  }

  /** Gives the message of a failure; empty after a success, and for a tap during a save. */
  async toggle(): Promise<string> {
    this.#view.update();
    if (this.isSaving) return "";
    this.#choice = !this.isOn;
    const { message } = await saveSwitches({ isParentalControlEnabled: this.#choice });
    this.#choice = undefined;
    this.#view.update();
    return message;
  }
}
