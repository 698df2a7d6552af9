/*
 * Renders and saves a mobile number for whichever page hosts the form. The number lives in a
 * module-wide model, not in the form, so what is typed, the region's calling code and the saved
 * value all come from the same place. Typing updates the model and re-renders the page; saving
 * optionally checks the number first, then writes it and compares the stored preference with the
 * model. A rejected number marks the field, while other failures go to the page as a message.
 */
import { html } from "lit-html";
import { live } from "lit-html/directives/live.js";
import {
  phoneNumberModel as model,
  phoneNumberCheckModel,
  phoneNumberErrors,
} from "../extensions/models/account/phoneNumber";
import type { Mobile } from "../extensions/models/account/preferences";
import { preferencesModel } from "../extensions/models/account/preferences";
import { refuseSave } from "../extensions/models/requests";
import { checkedWrite, failedWriteMessage } from "../extensions/saving/checkedWrite";
import { navigate } from "../runtime/navigate";
import { isEqual } from "../runtime/paths";
import { shown } from "../runtime/screens";
import { t } from "../runtime/text/translate";
import { failureOf } from "../vrex-js/failure";
import "./phoneNumberForm.css";

interface FormPage {
  readonly cid: string;
  update(): void;
  updateNow(): void;
  showFailMsg(message: string): void;
  hideFailMsg(): void;
}

/**
 * Rereads the preferences before comparing, so the answer rests on what is stored now and not on a
 * value held from before the write.
 */
async function readBack(): Promise<boolean> {
  await preferencesModel.reread();
  return isEqual(preferencesModel.get("preferences.mobile"), model.getMobile());
}

/** The field for a mobile number, with its calling code, its error line and the link to the regions. */
export class PhoneNumberForm {
  readonly #page: FormPage;
  #isRefused = false;
  isSaving = false;

  constructor(page: FormPage) {
    this.#page = page;
    // A refusal applied to the number under the old region, so choosing another one clears the
    // mark.
    model.on("change:regionId", () => this.#refuse(false));
  }

  get isEmpty(): boolean {
    return model.getPhoneNumber().trim() === "";
  }

  /** Starts empty, or from a stored number. */
  reset(stored?: Mobile): void {
    this.#isRefused = false;
    // Defaults go in first, so nothing typed earlier is left over when there is no stored number.
    model.set(model.defaults());
    if (stored) model.initializeFromPhoneNumberData(stored);
  }

  /**
   * True once the cloud has stored the number; otherwise the user has been told why not. With `isChecked` the cloud
   * is first asked whether the number can get text messages.
   */
  async save({ isChecked = false } = {}): Promise<boolean> {
    // A second call during a running save returns false at once, without a message and without
    // touching the first.
    if (this.isSaving) return false;
    this.isSaving = true;
    this.#page.hideFailMsg();
    this.#refuse(false);
    try {
      // Without isChecked the left side is already true, so no check request is sent.
      const isAccepted =
        !isChecked || (await phoneNumberCheckModel.check(model.getMobile()).catch(refuseSave));
      if (isAccepted) await checkedWrite({ save: () => model.save(null, { isQuiet: true }), readBack });
      else this.#refuse(true);
      return isAccepted;
    } catch (error) {
      const { kind, status } = failureOf(error);
      // Only an invalid number or a refusal with status 400 is blamed on the input; a refusal with
      // any other status becomes a page message.
      if (kind === "invalid" || (kind === "refused" && status === 400)) this.#refuse(true);
      else this.#page.showFailMsg(failedWriteMessage(error));
      return false;
    } finally {
      // Runs after every outcome, and the update is needed to lift the readonly state from the
      // input.
      this.isSaving = false;
      this.#page.update();
    }
  }

  template() {
    const id = `${this.#page.cid}-phone`;
    const changeRegion = () => navigate("vantrel_account/selectCountryCode", { backButtonPath: shown.path });
    // The live directive compares with the text actually in the input. If formatting drops a typed
    // character, the model value equals the last rendered one, and a plain binding would leave the
    // character standing.
    return html`
      <div class="card phoneNumberForm">
        <div class="field edit ${this.#isRefused ? "invalid" : ""}">
          <label class="label" for=${id}>${t("Mobile Phone Number")}</label>
          <div class="line" dir="ltr">
            <span class="callingCode" id="${id}-code">${model.get("callingCode")}</span>
            <input
              id=${id}
              type="tel"
              autocomplete="tel-national"
              maxlength="32"
              placeholder=${model.getExample()}
              aria-invalid=${this.#isRefused}
              aria-describedby="${id}-code ${id}-error"
              ?readonly=${this.isSaving}
              .value=${live(model.get("phoneNumber"))}
              @input=${this.#type}
            />
          </div>
          <div class="error" id="${id}-error" aria-live="polite">${this.#isRefused ? phoneNumberErrors().invalidPhoneNumber : ""}</div>
          <button type="button" class="optional-link below" @click=${changeRegion}>${t("Change region code")}</button>
        </div>
      </div>
    `;
  }

  readonly #type = ({ target }: Event): void => {
    const input = target as HTMLInputElement;
    // With five characters and the caret at 3, the text is stored unformatted; at 5, or with no
    // caret position, it goes through the formatter.
    const { value, selectionStart } = input;
    // Formatting moves the caret to the end, so a correction in the middle is left as typed.
    if ((selectionStart ?? value.length) < value.length) model.set("phoneNumber", value);
    else model.setPhoneNumber(value);
    this.#isRefused = false;
    this.#page.updateNow();
  };

  #refuse(isRefused: boolean): void {
    this.#isRefused = isRefused;
    this.#page.update();
  }
}
