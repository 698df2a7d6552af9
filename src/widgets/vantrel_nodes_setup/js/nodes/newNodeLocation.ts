/*
 * Lets the user type a name for the node. The typed text and the current error are the two fields
 * that every redraw builds the input from. Typing stores the shortened text and clears the error;
 * submitting checks for an empty name, then for one in use, and only then stores the name and
 * sends SAVE.
 */
import { html } from "lit-html";
import { deviceManager } from "../../../../corvex-lib/device-manager";
import { byteLimit, cutToBytes } from "../../../../extensions/ui/forms/byteLimits";
import { editField } from "../../../../partials/field";
import { t } from "../../../../runtime/text/translate";
import type { LocationEvent } from "../../../../shared/machines/setupLocationMachine/parts";
import type { Step } from "../../../../shared/stepLayout";
import { productVars } from "../product";
import { SetupPage } from "../setupPage";

/** Takes a name of the user's own for the node that has just joined. */
export class NewNodeLocation extends SetupPage<LocationEvent> {
  #name = "";
  #error = "";

  override events = {
    "input input": (_: Event, input: HTMLElement) => {
      // The shortened text is stored, not what the input holds. The redraw that follows hands it
      // back to the field as its value.
      this.#name = cutToBytes((input as HTMLInputElement).value, byteLimit("deviceName", {}));
      // Needed even when there is no error to clear, because this call is also what redraws the
      // field.
      this.#showError("");
    },
    "tap .btnSubmit": () => this.#submit(),
  };

  override beforeRender(): void {
    // A name that could not be saved need not be typed again.
    const { hasRetried, device } = this.context;
    // A stored name is used only after a retry; on a first visit the field starts empty even if
    // the device has one. The last part turns both false and a missing name into an empty string.
    this.#name = (hasRetried && device.deviceLocation) || "";
    this.#error = "";
  }

  override afterTransition(): void {
    this.$("input")?.focus();
  }

  override finishOpen(): void {
    this.pauseSetupTimer();
  }

  step(): Step<LocationEvent> {
    const field = editField({
      id: `${this.cid}-deviceName`,
      name: "deviceName",
      label: t("Name"),
      kind: "name",
      value: this.#name,
      error: this.#error,
      isInvalid: this.#error !== "",
    });
    return {
      leave: "back",
      title: productVars("SET_107").txtHeader,
      body: html`
        <div class="card">${field}</div>
        <button class="button primary btnSubmit">${t("Next")}</button>
      `,
    };
  }

  #showError(message: string): void {
    this.#error = message;
    this.update();
  }

  #submit(): void {
    // Spaces around the name are not saved: " Den " becomes "Den", and a name of spaces alone
    // counts as empty.
    const name = this.#name.trim();
    if (name === "") this.#showError(t("Please enter a name"));
    else if (!deviceManager.nodes.isNameUnique(name, this.context.managedDevice?.deviceID)) {
      this.#showError(t("The name has already been used, try another one!"));
    } else if (this.can("SAVE")) {
      this.hideKeyboard();
      // SAVE carries no name of its own, so the name has to be in the context before the event
      // goes out.
      this.context.device.deviceLocation = name;
      this.send("SAVE");
    }
  }
}
