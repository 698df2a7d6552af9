import { html, nothing } from "lit-html";
import type { Device } from "../../../../corvex-lib/device-manager";
import {
  doesWiredDeviceHaveCompatibleBots,
  isDeviceOffline,
  isIncompatibleDevice,
  isWiredDevice,
} from "../../../../extensions/motion/devices";
import { t } from "../../../../runtime/text/translate";
import { articleLink } from "../articles";

const banner = (message: string, link: unknown) =>
  html`<p class="motionWarning" role="status">${message} ${link}</p>`;

export const engineOffBanner = () =>
  banner(t("Vantrel Vigil is OFF."), html`<button class="link turnOn">${t("Turn it back ON")}</button>`);

/** Why the one device whose history is shown senses nothing now */
export function deviceBanner(device: Device | undefined) {
  if (!device) return nothing;
  const explain = (message: string, article: string) =>
    banner(message, articleLink(t("Learn More"), article));
  if (isDeviceOffline(device)) return explain(t("This device is offline."), "317805#f");
  if (isWiredDevice(device) && !doesWiredDeviceHaveCompatibleBots(device)) {
    return explain(
      t(
        "This node is wired to your mesh system. Because Vantrel Vigil technology is based on WiFi waves, it can only used with wireless nodes.",
      ),
      "317804#f",
    );
  }
  return isIncompatibleDevice(device)
    ? explain(t("This device is connected to an incompatible node."), "317805#g")
    : nothing;
}
