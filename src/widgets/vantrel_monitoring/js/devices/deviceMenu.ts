/*
 * Decides whether a motion device deserves a warning, words the reason, and opens a sheet of
 * actions for it. `statusOf` relies on `hasWarning` for everything except being offline, which it
 * reports by itself. Nodes and client devices follow different rules throughout, told apart by
 * `nodeType`.
 */
import { html, nothing } from "lit-html";
import { shownName } from "../../../../corvex-lib/device-manager";
import { isWiredAlone, type OrganizedDevice } from "../../../../extensions/motion/devices";
import { ButtonsSheet } from "../../../../extensions/ui/dialogs/buttonsSheet";
import type { Areas } from "../../../../extensions/ui/dialogs/template";
import { t } from "../../../../runtime/text/translate";
import { articleLink } from "../articles";

/**
 * A node is warned about when it is offline or wired alone, a client only when it is incompatible.
 * A compatible client that is offline therefore has no warning, though its sheet still says so.
 */
export const hasWarning = (device: OrganizedDevice): boolean =>
  device.nodeType ? !device.isOnline || isWiredAlone(device) : !device.compatible;

/** Why a device does not sense */
function statusOf(device: OrganizedDevice) {
  // The articles are offered for clients only; a node gets the bare sentence.
  const advice = (article: string) =>
    device.nodeType ? nothing : articleLink(t("See what I can do"), article);
  // Tested first, so a device that is both offline and incompatible is described as offline.
  if (!device.isOnline) return html`${t("This device is offline.")} ${advice("317805#f")}`;
  if (!hasWarning(device)) return nothing;
  return device.nodeType
    ? t("This node is wired to your mesh system. Make it wireless to use it with Vantrel Vigil.")
    : html`${t("This device is connected to an incompatible node.")} ${advice("317805#g")}`;
}

/** A sheet with a line of text above its choices */
class DeviceMenu extends ButtonsSheet {
  protected override template(areas: Areas): unknown {
    // The message joins the title in the header, which puts it above the buttons.
    return super.template({ ...areas, header: [areas.header, areas.message] });
  }
}

export function openDeviceMenu(
  device: OrganizedDevice,
  actions: Record<"history" | "details" | "remove", () => void>,
): void {
  // Each `optVal` must be a key of `actions`, because the chosen value picks the callback and the
  // cast hides a mismatch from the type checker. Nodes get no "remove" choice, so that callback
  // never runs for them.
  new DeviceMenu({
    classes: { main: "vantrel_monitoring deviceMenu" },
    title: shownName(device.deviceName),
    message: statusOf(device),
    options: [
      { optVal: "history", value: t("View history") },
      { optVal: "details", value: t("See details") },
      ...(device.nodeType ? [] : [{ optVal: "remove", value: t("Remove device") }]),
    ],
    passSelectedValuetoView: (action) => actions[action as keyof typeof actions](),
  }).open();
}
