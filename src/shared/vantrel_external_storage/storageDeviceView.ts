/*
 * Renders a drive with its eject button, a place for errors and its partitions. No state is kept
 * here: a click starts the drive's eject machine, whose changes are emitted as an event, and the
 * next render reads the busy state and the error back from that machine.
 */
import ejectIcon from "icon:eject";
import errorIcon from "icon:error";
import { html, nothing } from "lit-html";
import type { StorageDevice } from "../../extensions/models/externalStorage/drives";
import { icon } from "../../partials/icon";
import { t } from "../../runtime/text/translate";
import { eject, ejectMachineOf } from "./ejectMachine";
import { partitionViews, unsupportedView } from "./partitionView";

/** `name` tells a screen reader which drive is meant; those on a hub share it, and differ by their first partition. */
export const ejectButton = (drive: StorageDevice, name: string) => html`
  <button
    class="eject"
    aria-label=${t("Eject {name}", { name: `${name} ${drive.partitions[0]?.label ?? ""}`.trim() })}
    aria-busy=${ejectMachineOf(drive)?.context.isSending ? "true" : nothing}
    @click=${() => eject(drive)}
  >
    ${icon(ejectIcon)} ${t("Eject")}
  </button>
`;

function ejectError(drive: StorageDevice, friendlyName: string) {
  const machine = ejectMachineOf(drive);
  // The machine accepts DISMISS only in "error" and "missing", so this doubles as the test for a
  // failure to show. A drive that was never ejected has no machine.
  if (!machine?.can("DISMISS")) return nothing;
  // "missing" means that the router did not know the drive. The general text also covers a drive
  // that is still listed after the last retry.
  const message =
    machine.currentState === "missing"
      ? t("No storage device was found on {friendlyName}. Was it already removed?", { friendlyName })
      : t("Something went wrong. Please try again");
  // A tap takes "error" straight to idle, but "missing" first reads the list again.
  return html`<button class="ejectError" @click=${() => machine.send("DISMISS")}>${icon(errorIcon)} ${message}</button>`;
}

/** The only drive of an entry has no header of its own. */
export const storageDeviceView = (drive: StorageDevice, friendlyName: string, isAlone: boolean) => html`
  <div class="storageDevice">
    ${
      isAlone
        ? nothing
        : html`
          <div class="driveHeader">
            <h3><bdi>${drive.driveDisplayName}</bdi></h3>
            ${ejectButton(drive, `${friendlyName} ${drive.driveDisplayName}`)}
          </div>
        `
    }
    <div role="alert">${ejectError(drive, friendlyName)}</div>
    ${drive.isSupported ? partitionViews(drive.partitions) : unsupportedView(drive)}
  </div>
`;
