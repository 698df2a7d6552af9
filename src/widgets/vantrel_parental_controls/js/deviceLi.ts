/*
 * Draws the rows that stand for devices in parental controls and answers the taps on them. The
 * plain row and the dashboard tile are built from the same helpers for name, address, state and
 * link mark, so both read alike. They also share the class openRule and the data-id attribute,
 * which are what rowEvents needs to find the tapped device. From there a tap runs through afterTap
 * to a lookup in deviceCollection, then, for a device not yet kept in the list, through addDevice,
 * and last to the deviceHandle screen with the model.
 */
import chevronRight from "icon:chevron_right";
import link from "icon:link";
import pause from "icon:pause";
import { html, nothing } from "lit-html";
import { deviceCollection } from "../../../extensions/models/devicelist/deviceCollection";
import type { DeviceModel } from "../../../extensions/models/devicelist/deviceModel";
import type { ParentalRuleModel } from "../../../extensions/models/parentalControls/rule";
import { removeNodePopupTemplate } from "../../../extensions/ui/dialogs/removeNodePopupTemplate";
import { icon } from "../../../partials/icon";
import { afterTap } from "../../../runtime/idle";
import type { EventTable } from "../../../runtime/mvc/gestures";
import { navigate } from "../../../runtime/navigate";
import type { Sandbox } from "../../../runtime/sandbox";
import { shown } from "../../../runtime/screens";
import { t } from "../../../runtime/text/translate";
import { drawingOf } from "../../../shared/deviceIcons";
import { addressOfNamesake, listDevice } from "../../../shared/listDevice";
import { isKeptInList } from "../../../shared/parentalControls/properties";
import { addDevice } from "../../../shared/parentalControls/save";
import type { ParentPath } from "../screens";
import { presetBadge } from "./presetBadge";
import { isKinwell } from "./product";
import { isBlockedNow, isPaused, statusText } from "./status";
import "../css/deviceLi.css";

/**
 * Only deviceLi takes these. The dashboard tile has its rule as a required argument and cannot be
 * disabled.
 */
interface RowOptions {
  /** Without it the row shows no state. */
  rule?: ParentalRuleModel | undefined;
  /** The next row may be the same device. */
  isLinked: boolean;
  /**
   * Covers the row's own button only. The link mark is a separate button beside it and can still
   * be tapped.
   */
  isDisabled?: boolean;
}

/** As parental controls shows it, on every screen */
export const nameOf = (device: DeviceModel): string => device.get("deviceName").replaceAll("_", "-");

/**
 * Gives up to two lines, and either may be missing. The pause glyph sits inside the status line,
 * so it shows only when there is a status text.
 */
function ruleLines(rule: ParentalRuleModel, place: "list" | "tile") {
  const status = statusText(rule, place);
  // Zero hides the line. A rule with 3 blocked URLs reads "Sites blocked: 3" while it is enabled,
  // and the same rule counts 0 once it is disabled.
  const count = isKinwell() || !rule.get("isEnabled") ? 0 : rule.get("blockedURLs").length;
  const glyph = isPaused(rule) ? icon(pause) : nothing;
  return html`
    ${status ? html`<span class="ruleLine ${isBlockedNow(rule) ? "blocking" : ""}">${glyph}${status}</span>` : nothing}
    ${count > 0 ? html`<span class="ruleLine">${t("Sites blocked: {count}", { count })}</span>` : nothing}
  `;
}

/** Nobody should pause the wrong child. */
function addressLine(device: DeviceModel): unknown {
  // No address means no line at all. The bdi element keeps the address from being reordered inside
  // right-to-left text.
  const address = addressOfNamesake(device);
  return address ? html`<span class="subtitle"><bdi>${address}</bdi></span>` : nothing;
}

/**
 * Stands next to the row's button, not inside it, because HTML does not allow a button within a
 * button. The icon has no text of its own, hence the aria-label.
 */
const linkMark = (isLinked: boolean) =>
  isLinked
    ? html`<button class="interfaceIcon" aria-label=${t("These devices might be the same")}>${icon(link)}</button>`
    : nothing;

/** A device on the main screen or in the picker */
export const deviceLi = (device: DeviceModel, { rule, isLinked, isDisabled = false }: RowOptions) => html`
  <button class="row device openRule" data-id=${device.id} ?disabled=${isDisabled}>
    ${listDevice(
      { ...device.attributes, deviceName: nameOf(device) },
      { badge: rule && presetBadge(rule), lines: [addressLine(device), rule && ruleLines(rule, "list")] },
    )}
  </button>
  ${linkMark(isLinked)}
`;

/**
 * Brings its own li, which deviceLi does not. With dir="auto" the title takes its direction from
 * the name's own characters, whatever the language of the page.
 */
export const deviceLiDashboard = (device: DeviceModel, rule: ParentalRuleModel, isLinked: boolean) => html`
  <li class="deviceEntry">
    <button class="row device openRule" data-id=${device.id}>
      <span class="disc">${icon(drawingOf(device.get("deviceIcon")))}${presetBadge(rule)}</span>
      <span class="text"><span class="title" dir="auto">${nameOf(device)}</span>${addressLine(device)}${ruleLines(rule, "tile")}</span>
      ${icon(chevronRight, { directed: true })}
    </button>
    ${linkMark(isLinked)}
  </li>
`;

/** The taps on rows, for the view that lists them. */
export const rowEvents = (view: { sandbox: Sandbox }, parentPath: ParentPath): EventTable => ({
  "tap .openRule": (event, { dataset }) =>
    afterTap(event, () => navigateToHandle(view.sandbox, dataset["id"], parentPath)),
  "tap .interfaceIcon": () => showInterfacesPopup(view.sandbox),
});

async function navigateToHandle({ uiInterface }: Sandbox, id: string | undefined, parentPath: ParentPath) {
  const model = deviceCollection.get(id);
  // Noted before the wait below, so that the check at the end can tell whether the user has moved
  // on.
  const from = shown.path;
  // The row may be older than the collection: a device can be gone by the time it is tapped, and
  // then the tap does nothing.
  if (!model) return;
  if (!isKeptInList(model)) await uiInterface.during("", () => addDevice(model));
  // Adding a device takes time. If another screen was opened meanwhile, the user stays there.
  if (shown.path === from) navigate("vantrel_parental_controls/deviceHandle", { model, parentPath });
}

function showInterfacesPopup({ dialog }: Sandbox): void {
  // The text names no device, which is why the tap on the mark passes no id.
  const advice = isKinwell()
    ? t("If you apply Kinwell to one, consider applying it to the other.")
    : t("If you apply parental controls to one, consider applying it to the other.");
  void dialog.alert({
    baseTemplate: removeNodePopupTemplate,
    title: t("These devices might be the same"),
    message: html`
      <p>${t("These listed devices share information that makes us think they are the same device with multiple ways to access the internet (wireless and via ethernet).")}</p>
      <p>${advice}</p>
    `,
    buttonLabels: { confirm: t("OK") },
  });
}
