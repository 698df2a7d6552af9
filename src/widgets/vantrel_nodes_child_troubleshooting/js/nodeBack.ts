import { devicelist } from "../../../extensions/models/devicelist";
import { navigate } from "../../../runtime/navigate";
import { announceNode } from "../../../shared/troubleshooting/nodeHeralds";
import type { OfflineNode } from "../../../shared/troubleshooting/offlineNode";

export const isNodeOnline = async ({ uuid = "" }: OfflineNode): Promise<boolean> =>
  (await devicelist.deviceCollection.getSlaveNodeByID(uuid))?.isOnline === true;

export function welcomeBack({ friendlyName = "" }: OfflineNode): void {
  announceNode("heralds:successNodeBackOnline", friendlyName);
  navigate("vantrel_homescreen");
}
