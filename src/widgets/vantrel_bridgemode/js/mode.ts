import { vrex } from "../../../corvex-lib/corvex-vrex";
import type { WanStatus } from "../../../corvex-lib/corvex-vrex/actions/router";
import { t } from "../../../runtime/text/translate";

/** A mesh does not tell the two modes apart. */
export function modeText(isMesh: boolean): string {
  const status = vrex.cache.data["/router/GetWANStatus"]?.output as WanStatus | undefined;
  const isRepeater = !isMesh && status?.detectedWANType === "WirelessRepeater";
  return isRepeater ? t("Your router is in repeater mode.") : t("Your router is in bridge mode.");
}
