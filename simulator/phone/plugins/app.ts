/*
 * Gathers plugins that need little code into one record keyed by plugin name. Their actions answer
 * from the phone's state, do nothing, or hand over to the phone as a visit outside the app.
 * Opening a settings page also changes the permission state that the location and push plugins
 * read, and usage reports go to the home's log.
 */
import type { Phone } from "../phone";
import type { Plugin } from "../plugin";
import { inAppBrowser } from "./inAppBrowser";
import { pushClientOf } from "./push";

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
    // A cutout of 0 means that there is none: hasCutout is then false and top is 0.
    hasCutout: () => phone.cutout > 0,
    getCutoutInfo: () => ({ top: phone.cutout }),
  },
  AppExitPlugin: { exitApp: () => phone.events.emit("closed") },
  NetworkInterfacePlugin: { getWiFiIPAddress: () => ({ ip: phone.network?.phoneAddress ?? "" }) },
  TwentyFourHourSetting: { is24Hour: () => phone.uses24Hour },
  GlobalizationPlugin: { getLocaleName: () => phone.locale },
  DialerPlugin: { dial: (number: string) => void phone.visit(`a call to ${number}`) },
  InAppBrowserPlugin: inAppBrowser(phone),
  SocialSharingPlugin: {
    shareViaSMS: ({ message }: { message: string }) => phone.visit(`a text message:\n\n${message}`),
  },
  NativeSettingsPlugin: { open: (page: string) => openSettings(phone, page) },
  AppReviewPlugin: { requestReview: () => void phone.world.log.add("phone", "review prompt") },
  MintPlugin: reporter(phone),
});

/**
 * Names are looked up as the app spells them, and only the keys of the answer are lower-cased:
 * gitCommitInfo comes back as gitcommitinfo. A name that is not listed here gets an empty text
 * instead of an error.
 */
const configuration: Readonly<Record<string, string>> = { gitCommitInfo: "simulated" };

/** The user goes there to allow what the app has asked for. */
function openSettings(phone: Phone, page: string): void {
  // The state changes before the visit begins, and any other page is visited without changing
  // anything.
  if (page === "location") phone.location.isOn = true;
  if (page === "application_details") phone.location.status = "authorized";
  if (page === "notification_id") pushClientOf(phone).isPermitted = true;
  void phone.visit(`its settings: ${page}`);
}

/** Usage reports end up in the home's log. */
function reporter({ world: { log }, events }: Phone): Plugin {
  const report = (name: string, fields?: unknown) => void log.add("reports", name, fields);
  const nothing = () => undefined;
  return {
    ...{ startSession: nothing, setUserIdentifier: nothing, addExtraData: nothing, flush: nothing },
    ...{ logEvent: report, leaveBreadcrumb: report },
    logView(path: string, fields?: unknown) {
      report(path, fields);
      // A viewed screen is announced on the phone's events as well as logged, so listeners there
      // can follow where the app is.
      events.emit("screen", path);
    },
  };
}
