/*
 * Puts the question that comes before a firmware update. The models are turned into rows of
 * current and offered version, the rows into a table in a dialog, and the dialog's answer goes
 * back to the caller. Without a row no dialog opens and the answer is false, so a caller can take
 * false as "do not start".
 */
import { html, nothing } from "lit-html";
import { vrex } from "../../corvex-lib/corvex-vrex";
import { nodesCollection } from "../../extensions/models/devicelist/nodes";
import { firmwareUpdateCheck } from "../../extensions/models/firmwareUpdateModel";
import { getTemplateVars } from "../../extensions/productConfig/templateVars";
import { dialog } from "../../extensions/ui/dialogs/dialogs";
import { t } from "../../runtime/text/translate";
import { type VersionRow, versionList } from "./versionList";

/** Shows what would be installed, and asks. False also when nothing is on offer. */
export async function confirmUpdate(): Promise<boolean> {
  // Read once, before the dialog opens: the table does not follow an offer that changes while the
  // question stands.
  const rows = offeredVersions();
  if (rows.length === 0) return false;
  return dialog.alert({
    title: t("Firmware Update"),
    classes: { main: `confirmFwUpdate ${rows.length > 1 ? "multipleGroups" : ""}` },
    message: html`
      <p>${t("Get the latest features and fixes.")} ${getTemplateVars({ screenId: "ADM_310" }).txtConfirmation}</p>
      <p>${t("The Vantrel app might restart once your system is ready again.")}</p>
      <table>
        <thead><tr><th>${t("Current version")}</th><th>${t("Update available")}</th></tr></thead>
        <tbody>${rows.map(versionRow)}</tbody>
      </table>
    `,
    buttonLabels: { cancel: t("Cancel"), confirm: t("Update Now") },
  });
}

/**
 * The `bdi` keeps a right-to-left node name from reordering the text around it.
 */
const versionRow = ({ currentFwVersion, fwUpdateVersion, routerNames }: VersionRow) => html`
  <tr>
    <td>${currentFwVersion} ${routerNames.length > 0 ? html`<small><bdi>${routerNames.join(", ")}</bdi></small>` : nothing}</td>
    <td>${fwUpdateVersion}</td>
  </tr>
`;

function offeredVersions(): VersionRow[] {
  if (!firmwareUpdateCheck.hasUpdate) return [];
  const rows = versionList(
    nodesCollection.map(({ attributes: { deviceID, deviceName, model, unit } }) => ({
      name: deviceName,
      hardwareVersion: model.hardwareVersion,
      current: unit.firmwareVersion ?? "",
      offered: firmwareUpdateCheck.offerFor(deviceID)?.firmwareVersion,
    })),
  );
  // Grouped rows win; what follows is reached when no listed node has an offer of its own,
  // although the model reports an update.
  if (rows.length > 0) return rows;

  // A single router, or a mesh whose nodes have not been read yet
  const { availableUpdate, firmwareUpdateStatus } = firmwareUpdateCheck.attributes;
  // The router's own offer goes first, then the first node that has one. `|| undefined` turns
  // false, null and "" into one empty value, so statuses of [null, 2.0] give 2.0.
  const offer =
    availableUpdate ||
    (firmwareUpdateStatus || []).map((node) => node.availableUpdate || undefined).find(Boolean);
  // The row is made even when a version is unknown; its cell then stays empty and the question can
  // still be answered.
  const currentFwVersion = vrex.cache.deviceInfo?.firmwareVersion ?? "";
  return [{ currentFwVersion, fwUpdateVersion: offer?.firmwareVersion ?? "", routerNames: [] }];
}
