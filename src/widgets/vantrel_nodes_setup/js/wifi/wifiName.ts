import { nodeSettings } from "../../../../extensions/models/wireless/nodeSettings";
import { local } from "../../../../runtime/store";
import { t } from "../../../../runtime/text/translate";
import type { SetupContext } from "../../../../shared/machines/setup/context";

/** The name of the network that this setup creates */
export const newWifiName = ({ device }: SetupContext): string =>
  nodeSettings.get("ssid") || local.get("mainWiFiSsid") || device.ssid || t("Your new network");
