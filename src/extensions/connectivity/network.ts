import { callPlugin, hasPlugin } from "../../plugins/shell";
import { messageOf } from "../../runtime/failures";
import { inTime } from "../../runtime/inTime";

const service = "NetworkManagerPlugin";

export const networkMethods = {
  /** Keeps the app's traffic on a Wi-Fi without internet, where Android would use mobile data. Never rejects. */
  async forceWifi(isForced: boolean): Promise<void> {
    if (!hasPlugin(service)) return;
    await inTime(callPlugin(service, "forceWifiNetwork", isForced)).catch((error: unknown) =>
      console.warn("forceWifiNetwork failed", messageOf(error)),
    );
  },
};
