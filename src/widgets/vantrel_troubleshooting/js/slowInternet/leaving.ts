import * as v from "valibot";
import { speedTestModel } from "../../../../extensions/models/account/speedTest";
import { mintReport } from "../../../../extensions/reports/mintReport";
import { navigate } from "../../../../runtime/navigate";
import { session } from "../../../../runtime/store";
import { isChecked, recordKeys, resetRecord } from "../../../../shared/troubleshooting/record";

const Channels = v.array(
  v.object({ isOptimized: v.optional(v.boolean()), channels: v.optional(v.unknown()) }),
);

/** Reports the end of the wizard, with what its checks have found. */
export function logExitTroubleShooting(): void {
  const { download, upload } = speedTestModel.attributes;
  const [node] = (isChecked("channelFinder") && session.read(recordKeys.channels, Channels)) || [];
  mintReport.logEvent("TroubleShooter - Close", {
    ...(isChecked("speedTest") && { speedTest: { downloadMbps: download, uploadMbps: upload } }),
    ...(node && { channelOptimizer: { isOptimized: node.isOptimized, result: node.channels } }),
  });
}

export function closeTroubleshooter(): void {
  logExitTroubleShooting();
  resetRecord();
  navigate("vantrel_homescreen");
}
