import type { Phone } from "../phone";
import { type Plugin, Subscription } from "../plugin";

/** The small plugins around the app's own life on the phone. */
export const appPlugins = (phone: Phone): Readonly<Record<string, Plugin>> => ({
  /** Answers with the page: see `phone.appVersion`. */
  AppVersionPlugin: {},
  CustomConfigurationPlugin: {
    /** Some phones give the names back in lower case. */
    getParameters: (names: string[]) =>
      Object.fromEntries(names.map((name) => [name.toLowerCase(), configuration[name] ?? ""])),
  },
  SplashScreenPlugin: { hide: () => undefined },
  StatusBarPlugin: { hide: () => undefined, show: () => undefined, styleLightContent: () => undefined },
  StatusBarManagerPlugin: {
    show: () => undefined,
    setColor: () => undefined,
    setTranslucent: () => undefined,
    setTransparent: () => undefined,
  },
  DisplayCutoutPlugin: {
    hasCutout: () => phone.cutout > 0,
    getCutoutInfo: () => ({ top: phone.cutout }),
  },
  AppExitPlugin: { exitApp: () => phone.events.emit("closed") },
  NetworkInterfacePlugin: { getWiFiIPAddress: () => ({ ip: phone.network?.phoneAddress ?? "" }) },
  TwentyFourHourSetting: { is24Hour: () => phone.uses24Hour },
  InAppBrowserPlugin: inAppBrowser(phone),
  /** The user sends whatever was written. */
  EmailComposerPlugin: { open: () => undefined },
});

const configuration: Readonly<Record<string, string>> = { gitCommitInfo: "simulated" };

const inAppBrowser = (phone: Phone): Plugin => ({
  open: new Subscription((answer, url: string, target: string) => {
    // The phone's own browser is another app: ours goes to the background meanwhile.
    const isOwnApp = target === "_system";
    phone.showBrowser(url);
    if (isOwnApp) phone.pause();
    return phone.events.once("browser", () => (isOwnApp ? phone.resume() : answer({ type: "exit" })));
  }),
});
