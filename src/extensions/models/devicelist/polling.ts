import { deviceManager } from "../../../corvex-lib/device-manager";
import { host } from "../../../runtime/device";
import { globalEvent } from "../../../runtime/globalEvent";
import { deviceCollection } from "./deviceCollection";

let isEditing = false;
let isBlocked = false;
/** Screens under which the list stays as it is */
let holds = 0;

/** The user is editing a form, a list or a device: a poll must not change it meanwhile. */
export const isFormEdited = (): boolean => isEditing || holds > 0;

function beginEdit(): void {
  isEditing = true;
  stopPolling();
}

function endEdit(): void {
  isEditing = false;
  startPolling();
}

export function listen(): void {
  globalEvent.on("editing", beginEdit);
  globalEvent.on("editing:stop", endEdit);
}

/** For a screen whose devices must not change: polling pauses until the returned function is called. */
export function holdPolling(): () => void {
  stopPolling();
  holds++;
  let isHeld = true;
  return () => {
    if (!isHeld) return;
    isHeld = false;
    holds--;
    if (!isFormEdited()) startPolling();
  };
}

/** Looks at the list every two minutes from now on. An iPhone's native host does it itself. */
export function startPolling(): void {
  if (holds > 0) return;
  const nativeHost = host();
  if (nativeHost) nativeHost.manageWebview("startPolling");
  else if (!deviceManager.getOptions().doPolling) deviceCollection.setupDeviceManager();
}

export function stopPolling(): void {
  const nativeHost = host();
  if (nativeHost) nativeHost.manageWebview("stopPolling");
  else if (deviceManager.getOptions().doPolling) deviceManager.setOptions({ doPolling: false });
}

/** After a write to the list */
export function refreshDevicelist(): void {
  if (!isBlocked) deviceCollection.forceUpdate().catch(() => {});
}

/** For a screen that would lose its device under a refresh */
export function blockDevicelistRefresh(): void {
  isBlocked = true;
  stopPolling();
}

export function unblockDevicelistRefresh(): void {
  isBlocked = false;
  startPolling();
}
