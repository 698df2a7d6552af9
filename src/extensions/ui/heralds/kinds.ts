/*
 * Holds the table of heralds: what each one says, how it looks, how it ends and where it leads.
 * `heralds.ts` picks an entry by its key and acts on the optional fields it finds there. Texts are
 * functions, so translation and `heraldState` are read when a herald is shown or tapped, not when
 * this module loads. The key and `heraldName` may differ: `removeNodeSuccess` is `success` to the
 * host.
 */
import { navigate } from "../../../runtime/navigate";
import type { CommonOptions, PlainPath } from "../../../runtime/screenPaths";
import { markup, t } from "../../../runtime/text/translate";
import { showOverHost } from "../../hostScreen";
import { Alert } from "../dialogs/alert";
import type { Content } from "../dialogs/template";
import type { HeraldOptions } from "./heralds";
import { heraldState } from "./state";

/**
 * The fields work together: `follow` without `link` turns the heading into the button, and with
 * neither the heading is plain text. `isBrief` starts the timer and also leaves out the close
 * button.
 */
export interface Kind {
  /** The name under which the host gets the herald. */
  heraldName?: string;
  className: string;
  text(options: HeraldOptions): Content;
  /** A second line below the text. */
  detail?(): string;
  /** A button after the text; where there is none, the text itself is the button. */
  link?(): string;
  /** Where the link, or a tap on the text, leads. */
  follow?(): void;
  /** What the host calls `follow`. */
  operation?: "displayMessage";
  /** The finished sentence, where the host gets that instead of the options. */
  nativeMessage?(options: HeraldOptions): string;
  /** Tells of a success and clears itself. */
  isBrief?: boolean;
  /** Ends when the dashboard is left. */
  removeAfterClose?: boolean;
}

/**
 * Returns a function, so that building the table navigates nowhere.
 */
const to = (path: PlainPath, options?: CommonOptions) => () => navigate(path, options);

/**
 * Entries are compared by identity with `kinds.validateAccount`, so pass them on as they are, not
 * as copies. `satisfies` keeps the exact keys, from which `HeraldName` is made.
 */
export const kinds = {
  adminPasswordChange: {
    heraldName: "adminPasswordChange",
    className: "adminPasswordChange",
    text: () => t("Your router password was reset successfully."),
    removeAfterClose: true,
  },
  devPriError: {
    heraldName: "devPriError",
    className: "devPriError",
    text: () => t("We had a problem turning on device prioritization."),
    link: () => t("Please try again."),
    follow: to("vantrel_prioritization"),
    removeAfterClose: true,
  },
  nodeOnlineSuccess: {
    heraldName: "nodeOnlineSuccess",
    className: "nodeOnlineSuccess",
    text: ({ friendlyName = "" }) => t("{friendlyName} is back in business.", { friendlyName }),
    isBrief: true,
  },
  removeNodeSuccess: {
    heraldName: "success",
    className: "removeNodeSuccess",
    // The name gets an element of its own in the page. The host cannot take a template, so
    // `nativeMessage` repeats the sentence as a plain string; change both together.
    text: ({ friendlyName = "" }) =>
      markup("Your <span>{friendlyName}</span> node has been removed from your network.", { friendlyName }),
    nativeMessage: ({ friendlyName = "" }) =>
      t("Your {friendlyName} node has been removed from your network.", { friendlyName }),
    isBrief: true,
  },
  validateAccount: {
    heraldName: "validateAccount",
    className: "validateAccount",
    // With `follow` and no `link`, this sentence is itself the button that opens the explanation.
    text: () => t("Your account has not been verified. Please check your email."),
    // It may be mistyped.
    detail: () => heraldState.sandbox?.connectivity.getCredentials().username ?? "",
    operation: "displayMessage",
    follow: explainValidation,
  },
  firmwareUpdate: {
    heraldName: "firmwareUpdateHerald",
    className: "firmwareUpdateHerald",
    text: () => t("Important update available."),
    link: () => t("Get it now"),
    follow: () => {
      // Read at the tap, so a change of router type after the herald appeared still counts.
      const isMesh = heraldState.sandbox?.connectivity?.isNodesRouter;
      to(isMesh ? "vantrel_router_admin/nodes" : "vantrel_router_admin", { methodToCall: "startFwUpdate" })();
    },
  },
  homekitHerald: {
    className: "homekitOffer",
    text: () => t("Make your smart home more secure."),
    link: () => t("Let's do it"),
    follow: to("vantrel_homekit"),
    removeAfterClose: true,
  },
  postSetupStart: {
    className: "homekitOffer",
    text: () => t("Your new children are on their way."),
    detail: () => t("We'll let you know when they're ready."),
    removeAfterClose: true,
  },
  postSetupFinish: {
    className: "homekitOffer",
    text: () => t("Your new children are HERE!"),
    link: () => t("Go visit them."),
    follow: to("vantrel_router_admin"),
    removeAfterClose: true,
  },
} satisfies Record<string, Kind>;

/**
 * As a hoisted declaration it can be named in the table above. On a tap the herald is cleared
 * before this runs, because its operation is `displayMessage`.
 */
function explainValidation(): void {
  new Alert({
    type: "pageDialog",
    classes: { popupType: "validateEmailPopup" },
    message: markup(
      '<p>We sent you an email to validate your Vantrel Skylane account.</p><div class="spam"><p>In the meantime, you have temporary access for 48 hours so you can check things out.</p><p>No email? Check your junk or spam folder. It gets stuck there sometimes.</p></div>',
    ),
    buttonLabels: { confirm: t("Close") },
  }).open();
  showOverHost();
}
