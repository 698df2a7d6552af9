import { html } from "lit-html";
import bluetooth from "../../../../assets/setup/bluetooth.svg?no-inline";
import location from "../../../../assets/setup/location.svg?no-inline";
import privacy from "../../../../assets/setup/privacy.svg?no-inline";
import { nativeSettings } from "../../../../plugins/native-settings";
import { device } from "../../../../runtime/device";
import { globalEvent } from "../../../../runtime/globalEvent";
import type { Sandbox } from "../../../../runtime/sandbox";
import { settings } from "../../../../runtime/settings";
import { markup, t } from "../../../../runtime/text/translate";
import type {
  PermissionsContext,
  PermissionsEvent,
} from "../../../../shared/machines/permissionsMachine/parts";
import { setupMachine } from "../../../../shared/machines/setupMachine";
import { commitments } from "../../../../shared/privacyPledge";
import { bulleted, linked, numbered, type Step } from "../../../../shared/stepLayout";
import { plain, type SetupPage, view } from "../setupPage";
import { TermsAndConditions } from "./termsAndConditions";

const concerns = () => linked("HELP", markup("Have concerns? View our <a>Privacy Pledge</a>"));

/** The user is back from the phone's settings, and setup has yet to begin. */
function startAgain({ connectivity }: Sandbox): void {
  if (!connectivity.isSetup && setupMachine.context.resumePoint === "START") setupMachine.send("START");
}

/** Of the location service and the app's permission, whichever is missing */
function howToAllow({ hasLocationService }: PermissionsContext): unknown[] {
  if (!hasLocationService)
    return [
      t("Your phone's location services must be on to access your network information and continue setup."),
    ];
  if (device.os === "ios")
    return [
      t(
        "The Vantrel app's location access must be on to access your network information and continue setup.",
      ),
    ];
  return [
    t("Enable location permissions manually to proceed:"),
    markup(
      "Go to your device's <b>Settings > Location > App permissions</b>. Tap on Vantrel in your app list. Select <b>Allow only while using the app</b>.",
    ),
  ];
}

const linkTo = (page: "application_details" | "location", label: string) => html`
  <button class="button plain" @click=${() => nativeSettings.open(page).catch(() => {})}>${label}</button>
`;

const withoutBluetooth = ({ context }: SetupPage) =>
  !context.isAddingNodes && (["WITHOUTBLUETOOTH", t("I would rather set up without Bluetooth")] as const);

const pledge = ({ sandbox }: SetupPage): Step => ({
  title: t("Our Privacy Pledge"),
  picture: privacy,
  body: [
    html`<h2>${t("Vantrel takes your privacy and security very seriously.")}</h2>`,
    bulleted(...commitments()),
    html`
      <button class="button plain" @click=${() => sandbox.util.inAppBrowser.open(settings.privacyPledgePage)}>
        ${t("Read the full pledge")}
      </button>
    `,
  ],
});

/** What the phone must allow, and what the user must accept */
export const permissionViews = {
  grantPermissions: plain<PermissionsEvent>(
    () => ({
      title: t("Allow Location Access"),
      lines: [t("This is required to access your network information and customize settings.")],
      picture: location,
      main: ["NEXT", t("Next")],
      footnote: concerns(),
    }),
    {
      startsSetup: true,
      onOpen: (page) => page.whenClosed(globalEvent.on("onResume", () => startAgain(page.sandbox))),
    },
  ),

  permissionsWaitForUser: plain<PermissionsEvent, PermissionsContext>(({ context }) => ({
    title: t("Allow Location Access"),
    lines: [
      html`<span class="errorMsg">${t("Setup cannot be completed without this.")}</span>`,
      ...howToAllow(context),
    ],
    picture: location,
    note: context.hasLocationService
      ? linkTo("application_details", t("Go to App Settings"))
      : linkTo("location", t("Go to Phone Settings")),
    // The wait ends with a redraw, for now the other may be missing.
    main: ["ENABLE", t("Location is enabled"), { waits: true }],
    footnote: concerns(),
  })),

  turnOnBluetooth: plain(
    (page) => ({
      leave: "back",
      title: t("Turn on Bluetooth"),
      lines: [
        t(
          "Bluetooth makes setup quick and easy. Turn this on so we can scan for the Vantrel devices around you.",
        ),
      ],
      picture: bluetooth,
      // The system's own question lies over the screen.
      ...(!page.options.templateOpts?.isRequested && {
        main: device.os !== "ios" && ["ACCEPT", t("Turn on Bluetooth")],
        others: [withoutBluetooth(page)],
      }),
    }),
    { startsSetup: true },
  ),

  howToEnableBluetooth: plain((page) => ({
    leave: "back",
    title: t("Enable Bluetooth"),
    picture: bluetooth,
    body: numbered(
      markup("Make sure Bluetooth is on. Go to your device's <b>Settings > Bluetooth</b>"),
      device.os === "ios"
        ? markup("Enable Bluetooth for the Vantrel app. Go to <b>Settings > Vantrel</b> and enable Bluetooth")
        : markup(
            "Enable Bluetooth for the Vantrel app. Go to Vantrel app settings and allow <b>Bluetooth</b> or <b>Nearby devices</b> permissions",
          ),
    ),
    main: device.os !== "ios" && ["DONE", t("I've done this")],
    others: [withoutBluetooth(page)],
  })),

  reportCrashes: plain(
    () => ({
      leave: "close",
      title: t("About reporting diagnostic data to Vantrel"),
      lines: [
        t(
          "In the event of an error or a system crash, we collect specifics about how you use your Wi-Fi, including your:",
        ),
      ],
      body: [
        bulleted(t("IP address"), t("Device model"), t("WAN connection")),
        html`<p class="stressed">${markup(
          "We use this information <span>only</span> to improve your experience. If you want to turn off this feature, you can do so at any time in settings.",
        )}</p>`,
      ],
    }),
    { slidesUp: true },
  ),

  privacyPledge: plain((page) => ({ ...pledge(page), leave: "back", main: ["NEXT", t("Continue")] })),

  privacyPledgeWelcome: plain(
    (page) => ({ ...pledge(page), leave: "close", main: ["BACK", t("Back to setup")] }),
    {
      slidesUp: true,
    },
  ),

  termsAndConditions: view(TermsAndConditions),
};
