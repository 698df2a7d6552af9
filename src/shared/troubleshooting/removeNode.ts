/*
 * Asks for consent, has the device collection remove the node, and then either explains the
 * failure or drops the local record, emits the herald and goes to the home screen. A helper turns
 * the end of the request into one of four outcomes, so the main flow branches on a word and needs
 * no catch of its own.
 */
import { devicelist } from "../../extensions/models/devicelist";
import { removeNodePopupTemplate } from "../../extensions/ui/dialogs/removeNodePopupTemplate";
import { messageOf } from "../../runtime/failures";
import { navigate } from "../../runtime/navigate";
import type { Sandbox } from "../../runtime/sandbox";
import { markup, t } from "../../runtime/text/translate";
import { announceNode } from "./nodeHeralds";
import type { OfflineNode } from "./offlineNode";

/** Takes an offline child node out of the network if the user agrees, and leads to the dashboard. */
export async function removeNode(
  { dialog, uiInterface }: Sandbox,
  { uuid = "", friendlyName = "" }: OfflineNode,
): Promise<void> {
  const agrees = await dialog.alert({
    title: t("Disconnect Node"),
    message: markup(
      'Removing the <span class="nodeName">{nodeName}</span> node from your network will end troubleshooting and turn off notifications for this node.',
      { nodeName: friendlyName },
    ),
    buttonLabels: { confirm: t("Remove this node"), cancel: t("Keep this node") },
    nodesPopup: true,
    baseTemplate: removeNodePopupTemplate,
  });
  if (!agrees) return;

  const outcome = await uiInterface.during(t("Removing node..."), () => remove(uuid));
  // The early return keeps the local record for "online", "refused" and "unknown", and only
  // "unknown" gets a title that admits doubt.
  if (outcome !== "removed") {
    await dialog.alert({
      title: outcome === "unknown" ? t("The node may not have been removed") : t("The node was not removed"),
      message:
        outcome === "online"
          ? t("Only a node that is offline can be removed. Make sure it is unplugged, then try again.")
          : t("Something went wrong. Please try again"),
      buttonLabels: { cancel: t("OK") },
    });
    return;
  }
  const { deviceCollection } = devicelist;
  // The record may already be gone from the collection; the herald and the navigation follow all
  // the same.
  const record = deviceCollection.find((device) => device.get("deviceID") === uuid);
  if (record) deviceCollection.remove(record);
  announceNode("heralds:successRemoveNode", friendlyName);
  navigate("vantrel_homescreen");
}

/** After a failure the device list tells what has happened: a request whose answer was lost may have taken effect. */
async function remove(deviceID: string): Promise<"removed" | "online" | "refused" | "unknown"> {
  const { deviceCollection } = devicelist;
  try {
    await deviceCollection.removeChildNode(deviceID);
    return "removed";
  } catch (failure) {
    console.warn("the removal of a node failed", messageOf(failure));
    // If the request fails but the lookup then finds no node, the result is "removed" and the user
    // sees a success. Only a lookup that fails too gives "unknown".
    return deviceCollection.getSlaveNodeByID(deviceID).then(
      (node) => (!node ? "removed" : node.isOnline ? "online" : "refused"),
      () => "unknown",
    );
  }
}
