import { mintReport } from "../../../extensions/reports/mintReport";
import { settings } from "../../../runtime/settings";
import { markup, t, text } from "../../../runtime/text/translate";
import { linked } from "../../../shared/stepLayout";

export type Shortcut = "goToNetworkSettings" | "goToSecuritySettings" | "goToVantrelSettings";

/** What stands in the way of a link */
export interface Message {
  /** US English */
  text: string;
  /** Shown in place of the text, which is then only reported */
  shown?(): unknown;
  /** Without a source it is not reported. */
  source?: string;
  shortcut?: readonly [event: Shortcut, label: string];
  allowsRetry?: true;
}

const app = "Vantrel App";
const homeApp = "Apple Home App";
const values = { portal: settings.cloudDomain };

export const messages = {
  unlinking: { text: text("We couldn't unlink your router from HomeKit. Please try again."), source: app },
  splitRadios: {
    text: text(
      'Apple Home app security can only work when your bands have the same Wi-Fi name. Log into your account at {portal}, click on "Wi-Fi Settings" and make all Wi-Fi names the same.',
    ),
    source: app,
  },
  notLocal: { text: text("To link to Apple Home, first put this phone on your Wi-Fi network."), source: app },
  security: {
    text: text(
      'To use the Apple Home app, change your security type to "WPA2 Personal" in the Vantrel app settings.',
    ),
    source: app,
    shortcut: ["goToSecuritySettings", text("Change security type")],
  },
  bridgeMode: {
    text: text("Turn off bridge mode on your mesh Wi-Fi system to connect to the Apple Home app."),
    source: app,
    shortcut: ["goToNetworkSettings", text("Change connection type")],
  },
  noHome: {
    text: text(
      "You must have a home added and a HomePod, Apple TV, or iPad set up as a home hub on your network.",
    ),
    source: homeApp,
  },
  permission: {
    text: text(
      "You will need to allow permission to use Apple Home data so Vantrel can connect with your HomeKit-enabled accessories.",
    ),
    source: "Vantrel App/User Permissions",
    shortcut: ["goToVantrelSettings", text("Allow permission to use Apple Home data")],
  },
  homeHub: {
    text: text("You must have a HomePod, Apple TV, or iPad set up as a home hub on your network."),
    source: homeApp,
    // The user may have chosen the wrong Home.
    allowsRetry: true,
  },
  appleHome: {
    text: text("Something went wrong while adding your mesh router to Apple Home. Please try again."),
    source: homeApp,
  },
  restart: {
    text: "Your mesh router needs to be restarted to enable this feature (missing payload). Restart your mesh router in Network Administration.",
    shown: () =>
      linked(
        "goToNetworkAdmin",
        markup(
          "Your mesh router needs to restart to turn on this feature. Go to <a>Network Administration</a> and tap Restart. When your mesh network has finished restarting, return here.",
        ),
      ),
    source: app,
  },
  service: {
    text: "Homekit Wifi Router Service is disabled, but router is paired.",
    shown: () =>
      t(
        "Your mesh router is linked to Apple Home, but the Home app can't see it. Turn on HomeKit Integration in Network Administration.",
      ),
    source: app,
  },
  unexpected: { text: text("Unexpected error. Please try again in a few minutes.") },
} satisfies Record<string, Message>;

export const shownText = (message: Message): unknown => message.shown?.() ?? t(message.text, values);

export function reportMessage({ text: english, source }: Message, error?: string): void {
  const message = english.replace("{portal}", values.portal);
  if (source) mintReport.logEvent("HomeKit - Error", { message, source, ...(error && { error }) });
}
