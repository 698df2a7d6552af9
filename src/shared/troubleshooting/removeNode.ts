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

  const { deviceCollection } = devicelist;
  try {
    await uiInterface.during(t("Removing node..."), () => deviceCollection.removeChildNode(uuid));
  } catch (failure) {
    console.warn("the node was not removed", messageOf(failure));
    await dialog.alert({
      title: t("The node was not removed"),
      message: t("Only a node that is offline can be removed. Make sure it is unplugged, then try again."),
      buttonLabels: { cancel: t("OK") },
    });
    return;
  }
  const record = deviceCollection.find((device) => device.get("deviceID") === uuid);
  if (record) deviceCollection.remove(record);
  announceNode("heralds:successRemoveNode", friendlyName);
  navigate("vantrel_homescreen");
}
