/*
 * Shows how far a running firmware update has come, with an icon and wording chosen by phase above
 * a moving bar. Each progress report goes through one method, which swaps the dialog's options
 * only when the phase changes and then sets the percentage. Texts are declared once at load and
 * translated whenever options are built.
 */
import download from "icon:download";
import restart from "icon:restart_alt";
import install from "icon:system_update_alt";
import { html, nothing } from "lit-html";
import type { UpdatePhase } from "../../corvex-lib/corvex-vrex/actions/firmwareupdate";
import { GetFirmwareUpdateSettingsModel } from "../../extensions/models/firmwareUpdateModel";
import { Progress } from "../../extensions/ui/dialogs/progress";
import type { Areas } from "../../extensions/ui/dialogs/template";
import { t, text } from "../../runtime/text/translate";

const downloading = {
  drawing: download,
  title: text("Downloading..."),
  first: text("You can use your Wi-Fi during this update."),
  second: text("But things might be slower than usual while we improve your system."),
  third: text("This will take about 15 minutes, after which your Wi-Fi will restart."),
};

/** Every other phase shows as the download. */
const phases: Partial<Record<UpdatePhase, typeof downloading>> = {
  Installing: { ...downloading, drawing: install, title: text("Installing...") },
  Rebooting: {
    drawing: restart,
    title: text("Restarting..."),
    first: text("Restarting your Wi-Fi"),
    second: text("Future updates will happen overnight - automatically - and only take a few minutes."),
    third: text("This takes 2-3 minutes."),
  },
};

function optionsOf(phase: UpdatePhase) {
  const { drawing, title, first, second, third } = phases[phase] ?? downloading;
  // The second text of the restart promises automatic overnight updates, so it is left out there
  // under any other policy. Other phases keep theirs.
  const isAutomatic = GetFirmwareUpdateSettingsModel.get("updatePolicy") === "AutomaticallyCheckAndInstall";
  return {
    dialogIcon: drawing,
    title: t(title),
    message: html`<p>${t(first)}</p>${phase === "Rebooting" && !isAutomatic ? nothing : html`<p>${t(second)}</p>`}`,
    baseTemplate: ({ icon, header, message, image: bar }: Areas) =>
      html`<div class="body">${icon} ${header} ${message} ${bar} <p class="duration">${t(third)}</p></div>`,
  };
}

/** The popup of a running update. It has no buttons. */
export class ProgressPopup extends Progress {
  /**
   * Has to match the phase given to `super` below, or the first change of phase could be missed.
   */
  #phase: UpdatePhase = "Checking";

  constructor() {
    super({ classes: { main: "firmwareUpdate" }, ...optionsOf("Checking") });
  }

  /**
   * Without a phase the wording stays as it is: `showProgress(100)` just moves the bar to
   * "100.00%".
   */
  showProgress(percent: number, phase = this.#phase): void {
    // Compared before the field is overwritten, since afterwards the two would always be equal.
    if (phase !== this.#phase) this.updateOptions(optionsOf(phase));
    this.#phase = phase;
    this.update(`${percent.toFixed(2)}%`);
  }
}
