/*
 * Builds the content of the connectivity alerts: a drawing, a title, texts and the ways out that
 * the user is offered. Each entry is a function of the sandbox, so router names, sign-in type and
 * translations are read when the alert is shown. Nothing here reacts to a tap: buttons carry a
 * `data-action` and linked texts a `data-link`, and whoever shows the content has to handle those
 * names. Small helpers shared by the entries choose the router's name and decide whether a local
 * sign-in is on offer.
 */
import cloudOff from "icon:cloud_off";
import errorIcon from "icon:error";
import publicOff from "icon:public_off";
import wifi from "icon:wifi";
import wifiOff from "icon:wifi_off";
import { html, nothing } from "lit-html";
import { emailComposer } from "../../../plugins/email-composer";
import type { Sandbox } from "../../../runtime/sandbox";
import { markup, t } from "../../../runtime/text/translate";
import type { Radio } from "../../models/wireless/radio";
import type { OverlayContent } from "./overlay";

/**
 * Only `connectToSsid` reads these; the other entries take no options.
 */
export interface AlertOptions {
  /** The Wi-Fi that was changed */
  model?: Pick<Radio, "get" | "getPassword">;
  /**
   * Takes precedence over the sign-in type when the text is chosen.
   */
  passwordChanged?: boolean;
}

type AlertView = (sandbox: Sandbox, options: AlertOptions) => OverlayContent;

/**
 * The `action` string is the whole link between a button and its effect, so renaming one here
 * means renaming it in the handler as well.
 */
const button = (label: string, action: string, isMain = false) =>
  html`<button class="button ${isMain ? "primary" : ""}" data-action=${action}>${label}</button>`;

const link = (label: string, action: string) =>
  html`<button class="linkButton" data-action=${action}>${label}</button>`;

/** The link needs the e-mail plugin, which a plain browser lacks. */
const sendReport = () => (emailComposer.isPresent ? link(t("Send Report"), "report") : nothing);

/** Offers the local sign-in when the router is on the phone's network: it works without the cloud. */
function localWay({ connectivity }: Sandbox, label = t("Log In Locally"), isExplained = true) {
  // Away from the router's network a local sign-in cannot work, so only the report link is left,
  // and without the e-mail plugin not even that.
  if (!connectivity.isLocal) return sendReport();
  return html`
    <div class="or">${t("Or")}</div>
    ${button(label, "logIn")}
    ${
      isExplained
        ? html`
            <p>${t("Local login is a direct connection to your router, and doesn't use the internet.")}</p>
            <p>${t("This is helpful when you don't have an internet connection, or you mistakenly changed a setting that prevents connection to the internet.")}</p>
          `
        : nothing
    }
    ${sendReport()}
  `;
}

/**
 * `||` also skips empty strings: with an `authorityName` of "" and a `routerName` of "Attic" the
 * result is "Attic". The translated fallback keeps a title from having a gap.
 */
const routerName = ({ connectivity: { lastGood } }: Sandbox): string =>
  lastGood.authorityName || lastGood.routerName || t("Your Router");

const ssid = (sandbox: Sandbox): string => {
  // `getCurrentRadio` is called here without its object, so it must not depend on being called as
  // a method of `connectivity`.
  const { getCurrentRadio, lastGood } = sandbox.connectivity;
  // Prefers the live name, then the last known one. With no current radio and a `lastGood.ssid` of
  // "Home" the result is "Home"; if both are missing, the router's name stands in.
  return getCurrentRadio()?.settings.ssid || lastGood.ssid || routerName(sandbox);
};

export const alertViews = {
  /** The phone has no connection. */
  offline: ({ connectivity }) => ({
    drawing: errorIcon,
    ...(connectivity.isNodesRouter
      ? {
          title: t("Reconnect to the internet."),
          texts: [t("Connect to Wi-Fi or cellular data to continue.")],
        }
      : {
          title: t("Your device is not connected to the internet."),
          texts: [
            t(
              "You must be connected to the internet to log in to Vantrel Skylane. Make sure you have access to a Wi-Fi network or your cellular data network.",
            ),
          ],
        }),
    ways: [button(t("Troubleshoot Connection Issues"), "troubleshoot", true), sendReport()],
  }),

  // A nodes router is named by its Wi-Fi and gets a local sign-in without the two explaining
  // paragraphs; other routers go by their own name and get the explanation. In both cases
  // `localWay` drops the sign-in when the phone is not on the router's network.
  noWanConnection: (sandbox) => {
    const { isNodesRouter } = sandbox.connectivity;
    return {
      drawing: publicOff,
      title: isNodesRouter
        ? t("{ssid} is not connected to the internet.", { ssid: ssid(sandbox) })
        : t("{routerName} is not connected to the internet.", { routerName: routerName(sandbox) }),
      texts: [
        t(
          "Your internet might be down because of a local power outage or issue with your ISP. If so, contact the power company or your ISP for help.",
        ),
        html`<span data-link="checkSetup">${markup("If that's not the issue, let's try to <span class='link'>troubleshoot your connection.</span>")}</span>`,
      ],
      ways: isNodesRouter ? localWay(sandbox, t("Log in with router password"), false) : localWay(sandbox),
      hasMenu: true,
    };
  },

  // The same for both kinds of router, with the default label and explanation of `localWay`.
  cloudUnavailable: (sandbox) => ({
    drawing: cloudOff,
    title: t("The Vantrel Skylane cloud service is unavailable. Try again later."),
    texts: [],
    ways: localWay(sandbox),
  }),

  /** The user has changed the Wi-Fi, and the phone does not know it yet under its new name or password. */
  connectToSsid: ({ connectivity }, { model, passwordChanged }) => {
    // Hides the `ssid` helper of this module on purpose of scope: the name must come from the
    // changed Wi-Fi, not from the current radio or `lastGood`. Without a model it is empty.
    const ssid = model?.get("settings.ssid") ?? "";
    const isCloudLogin = connectivity.getCredentials().loginType === "cloud";
    // A changed password is checked first, so its text wins even when the user is signed in to the
    // cloud. Only for a change of name does the sign-in type choose between managing the account
    // and simply using the Wi-Fi.
    const text = passwordChanged
      ? markup(
          "When you changed your Wi-Fi password you were disconnected from <span>{ssid}</span>. Reconnect to <span>{ssid}</span> and enter the new password to enjoy your Wi-Fi.",
          { ssid },
        )
      : isCloudLogin
        ? markup(
            "When you changed your Wi-Fi name you were disconnected from the old Wi-Fi name. Connect to <span>{ssid}</span> to continue managing your account.",
            { ssid },
          )
        : markup(
            "When you changed your Wi-Fi name you were disconnected from the old Wi-Fi name. Connect to <span>{ssid}</span> and enjoy your Wi-Fi.",
            { ssid },
          );
    // The buttons follow the sign-in type alone. After a password change a cloud user sees the
    // password text with just "Show Me How", since the account sign-in would lead nowhere new; a
    // local user gets both buttons but no menu.
    return {
      drawing: wifi,
      title: passwordChanged ? t("Enter new password") : markup("Connect to <span>{ssid}</span>", { ssid }),
      texts: [text],
      ways: [
        button(t("Show Me How"), "showMeHow", true),
        isCloudLogin ? nothing : button(t("Log in to Vantrel Skylane account"), "cloudLogIn"),
      ],
      hasMenu: isCloudLogin,
      keepOpen: true,
    };
  },

  /** The user is signed in locally, and the phone is away from the router. */
  localNoRouter: (sandbox) => ({
    drawing: wifiOff,
    title: t("Your device is not connected to {0}", [routerName(sandbox)]),
    texts: [
      t(
        "Make sure your device is within range of your cellular data network or connected to a Wi-Fi network.",
      ),
      html`<span data-link="logIn">${markup("<a href='#' class='login'>Log in</a> to your Vantrel Skylane account.")}</span>`,
      html`<strong>${t("Don't have an account?")}</strong>`,
      html`<span data-link="signUp">${markup("<a href='#'>Sign up</a> to manage your devices remotely, etc...")}</span>`,
    ],
  }),

  networkChanged: (sandbox) => {
    const { connectivity } = sandbox;
    // Used only in the title for routers without nodes. The friendly name from the credentials
    // comes first: "Attic" there wins over any name in `lastGood`.
    const name = connectivity.getCredentials().routerFriendlyName || routerName(sandbox);
    // With no connection at all a local sign-in is pointless, so only the report link remains.
    // Otherwise `localWay` still checks whether the router is on the phone's network.
    const ways = connectivity.getConnection().none ? sendReport() : localWay(sandbox);
    // This branch returns early with the Wi-Fi's name as the thing to reconnect to, and offers the
    // account sign-in but no sign-up.
    if (connectivity.isNodesRouter) {
      return {
        drawing: wifiOff,
        title: t("Reconnect to {ssid}", { ssid: ssid(sandbox) }),
        texts: [
          t("Connect to your home WiFi to continue"),
          html`<span data-link="cloudLogIn">${markup("Or to access your Wi-Fi settings remotely <span>log in to your Vantrel Skylane account.</span>")}</span>`,
        ],
        ways,
      };
    }
    // Other routers are named themselves, and this text also invites users without an account to
    // sign up.
    return {
      drawing: wifiOff,
      title: t("This device is not connected to the {routerName}", { routerName: name }),
      texts: [
        t("You must be connected to the router to gain local access."),
        html`<span data-link="cloudLogIn">${markup("To access your Vantrel Skylane cloud account <span>Log In</span>.")}</span>`,
        html`<strong>${t("Don't have a Vantrel Skylane account?")}</strong>`,
        html`<span data-link="signUp">${markup("To access your router settings from anywhere with internet access <span>Sign Up</span>.")}</span>`,
      ],
      ways,
    };
  },
} satisfies Record<string, AlertView>;

/**
 * `satisfies` checks the entries without widening the keys to `string`, so this stays a union of
 * the exact names and grows with each new entry.
 */
export type AlertName = keyof typeof alertViews;
