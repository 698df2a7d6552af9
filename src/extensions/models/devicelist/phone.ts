/*
 * Compares a label for this phone (model, manufacturer, system with version) with what the given
 * device has noted, and writes it only where they differ. The last text written is kept for the
 * whole module, with the device's id in front, so another device or a new label is written again.
 */
import type { Device } from "../../../corvex-lib/device-manager";
import { device as phone } from "../../../runtime/device";
import type { ShellDevice } from "../../../runtime/globals";
import { isEqual } from "../../../runtime/paths";
import { appleModelName } from "./appleModels";

/** What was written last. A router that keeps something else is not told again and again. */
let written = "";

/** Notes on the router which phone this is, since it does not say so itself. */
export async function labelPhone(device: Device): Promise<void> {
  const label = describePhone();
  const noted = device.getUserDefinedProperties();
  const { userDeviceModelNumber = "", userDeviceManufacturer = "", userDeviceOS = "" } = noted;
  const isNoted = userDeviceModelNumber && userDeviceManufacturer && userDeviceOS === label[2];
  // Covers a phone that gives no model or manufacturer: the check above fails on the empty text,
  // yet an equal label needs no write.
  const isSame = isEqual(label, [userDeviceModelNumber, userDeviceManufacturer, userDeviceOS]);
  const text = [device.deviceID, ...label].join();
  if (isNoted || isSame || text === written) return;
  // Set before the await, so that a second call meanwhile sends nothing.
  written = text;
  await device.setUserDefinedModelAndUnitData(...label);
}

function describePhone(): [model: string, manufacturer: string, os: string] {
  const { model = "", manufacturer = "" } = window.device ?? ({} as Partial<ShellDevice>);
  const systems: Readonly<Record<string, string>> = { android: "Android", ios: "iOS" };
  return [
    phone.os === "ios" ? appleModelName(model) : model,
    capitalised(manufacturer),
    `${systems[phone.os] ?? phone.os} ${phone.version}`,
  ];
}

/**
 * "ACME  corp" becomes "Acme Corp".
 */
const capitalised = (text: string): string =>
  text
    .toLowerCase()
    .split(/\s+/)
    .filter((word) => word !== "")
    .map((word) => word.charAt(0).toUpperCase() + word.slice(1))
    .join(" ");
