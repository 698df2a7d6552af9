import { device } from "../../../runtime/device";
import type { Sandbox } from "../../../runtime/sandbox";
import { session } from "../../../runtime/store";

/** Notes the Wi-Fi that the wizard is making, and takes an Android phone there. True when the phone has joined it. */
export async function joinNewWifi(
  { connectivity }: Sandbox,
  ssid: string,
  passphrase: string,
): Promise<boolean> {
  session.set("setupSsid", ssid);
  const current = connectivity.getCurrentRadio();
  if (!current || device.os !== "android") return false;
  const { settings } = current;
  if (settings.ssid === ssid && settings.wpaPersonalSettings?.passphrase === passphrase) return false;

  // The wizard protects a Wi-Fi that was open.
  const security = settings.wpaPersonalSettings ? settings.security : "WPA2-Personal";
  const radio = {
    ...current,
    settings: { ...settings, ssid, security, wpaPersonalSettings: { passphrase } },
  };
  return (await connectivity.reconnectToWiFi({ radio }).catch(() => false)) === true;
}
