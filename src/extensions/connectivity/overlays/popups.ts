import { html } from "lit-html";
import { nativeSettings } from "../../../plugins/native-settings";
import { messageOf } from "../../../runtime/failures";
import { navigate } from "../../../runtime/navigate";
import type { Sandbox } from "../../../runtime/sandbox";
import { getActiveView } from "../../../runtime/screens";
import { markup, t } from "../../../runtime/text/translate";
import { card, closeButton } from "../../ui/dialogs/template";
import "./popups.css";

type Callback = ((status: unknown) => void) | undefined;

interface Popup {
  open(): unknown;
  clear(): void;
}

type Factory = (sandbox: Sandbox, callback: Callback) => Popup;

const numbered = (lead: string, ...items: unknown[]) => html`
  <p>${lead}</p>
  <ol class="numbered">${items.filter(Boolean).map((item) => html`<li>${item}</li>`)}</ol>
`;

const withCross = (areas: Parameters<typeof card>[0]) => html`${closeButton()} ${card(areas)}`;

async function openSettings(page: "location" | "application_details", name: string): Promise<void> {
  try {
    await nativeSettings.open(page);
    console.log(`opened ${name} settings`);
  } catch (error) {
    console.log(`failed to open ${name} settings`, messageOf(error));
  }
}

const feedbackButton = () =>
  html`<button class="inText sendFeedback">${markup("<a>Send feedback</a>")}</button>`;

const privacy = () => t("We do not record or use your location data.");

/** A dialog about the location permission. Only its buttons close it. */
function ask(sandbox: Sandbox, title: string, text: string, confirm: string, go: () => void): Popup {
  return new sandbox.dialog.Alert({
    title,
    message: html`<p>${text}</p><p>${privacy()}</p>`,
    buttonLabels: { confirm },
    classes: { main: "nodePopup smallPopup" },
    confirmCallback: go,
  });
}

export const popups = {
  reachabilityErrorPopup: ({ dialog, connectivity }) => {
    const loggedIn = Boolean(connectivity.loggedIn);
    return new dialog.Modal({
      model: getActiveView()?.view,
      title: loggedIn ? t("Your request timed out") : t("Your login request timed out"),
      message: numbered(
        t("This is usually caused by a weak internet connection. Try these options to troubleshoot:"),
        html`<button class="inText cancel">${markup("Try getting closer to your router for a stronger Wi-Fi signal and <a>try again</a>")}</button>`,
        html`<button class="inText cancel">${markup("Or, switch to using cellular data and <a>try again</a>")}</button>`,
        html`<button class="inText cancel useRouterPassword">${markup('Or, log in directly to your router with <a>"use router password"</a> option')}</button>`,
      ),
      loggedIn,
      logOut: () => void connectivity.logout(),
      logIn: () => navigate("vantrel_login/login2/showLocal"),
      baseTemplate: withCross,
    });
  },

  unexpectedErrorPopup: (sandbox) =>
    new sandbox.dialog.Modal({
      model: getActiveView()?.view,
      title: t("An unexpected error has occurred"),
      message: html`
        ${numbered(
          t("Try these options to troubleshoot:"),
          t("Close and reopen the app"),
          t("Reboot your router"),
          t("Log out and log in again"),
        )}
        ${feedbackButton()}
      `,
      baseTemplate: withCross,
    }),

  /** On the next screen nobody misses what this one could not read. */
  failedReadPopup: (sandbox) => {
    const popup: Popup = popups.unexpectedErrorPopup(sandbox);
    getActiveView()?.view?.whenClosed?.(() => popup.clear());
    return popup;
  },

  requestLocationServicePopup: (sandbox) =>
    ask(
      sandbox,
      t("Turn on location services"),
      sandbox.connectivity.isSetup
        ? t(
            "Your phone's location services must be on to access your network information and continue setup.",
          )
        : t(
            "Your phone's location services must be on to access your network information and customize settings.",
          ),
      t("Go to Phone Settings"),
      () => void openSettings("location", "location"),
    ),

  requestLocationPermissionsPopup: (sandbox, callback) =>
    ask(
      sandbox,
      t("Allow location access"),
      sandbox.connectivity.isSetup
        ? t(
            "The Vantrel app's location access must be on to access your network information and continue setup.",
          )
        : t(
            "The Vantrel app's location access must be on to access your network information and customize settings.",
          ),
      t("Allow"),
      () => void sandbox.connectivity.requestAppLocationAuthorization().then(callback, callback),
    ),

  locationPermissionsDeniedPopup: (sandbox) =>
    ask(
      sandbox,
      t("Turn on location access"),
      t(
        "The Vantrel app's location access must be on to access your network information and continue setup.",
      ),
      t("Go to App Settings"),
      () => void openSettings("application_details", "app"),
    ),
} satisfies Record<string, Factory>;
