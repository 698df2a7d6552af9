/*
 * Describes the screens for a home where a network already runs: reusing its Wi-Fi settings,
 * disconnecting from it, unplugging the old system and removing it from the account. Nearly all
 * are plain descriptions that send an event and leave the next step to the machine; the two that
 * need state, replacing the network and the node already set up, are classes listed at the end.
 * The context shapes several of them. The upgrade question names the network when its name is
 * known and otherwise speaks of the last one, and "Log In" is offered only while the phone is not
 * logged in.
 */
import { html } from "lit-html";
import keepSettings from "../../../../assets/setup/keep-settings.svg?no-inline";
import noWifi from "../../../../assets/setup/no-wifi.svg?no-inline";
import oldSystem from "../../../../assets/setup/old-system.svg?no-inline";
import restart from "../../../../assets/setup/restart.svg?no-inline";
import { getPictureByModelNumber } from "../../../../extensions/productConfig/pictures";
import { globalEvent } from "../../../../runtime/globalEvent";
import { local } from "../../../../runtime/store";
import { markup, t } from "../../../../runtime/text/translate";
import { productVars } from "../product";
import { withScreenDriven } from "../screenDriven/load";
import { plain, view } from "../setupPage";
import { AskToReplace } from "./askToReplace";
import { NodeAlreadyConfigured } from "./nodeAlreadyConfigured";

/**
 * One illustrated card for each way to disconnect. The picture has an empty alternative text
 * because the words beside it say everything, so a screen reader passes over it.
 */
const way = (picture: string, text: string) => html`
  <div class="card padded illustrated"><img src=${picture} alt="" /><p>${text}</p></div>
`;

/** Where a network runs already */
export const oldNetworkViews = {
  alreadyConfigured: plain(
    ({ sandbox }) => ({
      leave: "back",
      title: t("Looks like you already have a Vantrel router"),
      picture: productVars("SET_400").configuredAsset,
      main: !sandbox.connectivity.loggedIn && ["EXITSETUP", t("Log In")],
      others: [["SETUPLEGACY", t("Set Up a New Router")]],
    }),
    {
      // The page needs two things on opening: to be the view that the setup functions work with,
      // and to announce that the setup is over.
      onOpen(page) {
        withScreenDriven(page, ({ sharedFunctions }) => sharedFunctions.setView(page));
        // Stands outside the callback above, so the announcement does not depend on the setup
        // functions being there.
        globalEvent.emit("setupFinished");
      },
    },
  ),

  askToUpgrade: plain(({ context }) => ({
    title: context.device.ssid
      ? markup("Use the same Wi-Fi settings as <i>{ssid}</i>?", { ssid: context.device.ssid })
      : markup("Use the same Wi-Fi settings as <i>the last Vantrel network you were connected to</i>?"),
    lines: [t("Devices will automatically connect if they see the same Wi-Fi name and password.")],
    picture: keepSettings,
    main: ["YES", t("Yes")],
    others: [["NO", t("No, create new Wi-Fi settings")]],
  })),

  removeOld: plain(({ context }) => {
    // Of another home's router the phone knows no model.
    const modelNumber = context.nid === local.get("nid") ? local.get("mn") : null;
    // The picture needs a model number, which is taken from local storage only when the stored
    // "nid" is that of the router in question. Otherwise the screen has no picture, but its text
    // and both answers are the same.
    return {
      leave: "back",
      title: t("Remove old router system from your account?"),
      lines: [
        t("We recommend keeping your account up to date by removing old routers not in use."),
        t("Before using again, remember to factory reset before setup."),
      ],
      picture: modelNumber ? getPictureByModelNumber(modelNumber) : undefined,
      main: ["YES", t("Remove from my account")],
      others: [["NO", t("I'll do it later")]],
    };
  }),

  disconnectConfigured: plain(
    () => ({
      leave: "back",
      title: t("Disconnect from your existing Vantrel network"),
      lines: [t("You can't set up a new Vantrel network while connected to this network.")],
      picture: noWifi,
      main: ["DISCOVER", t("I've Disconnected")],
      others: [["HELP", t("Ways to disconnect")]],
    }),
    { screenId: "SNP_007", onOpen: () => globalEvent.emit("setupHideErrorMessages") },
  ),

  disconnectHelp: plain(() => ({
    leave: "back",
    title: t("Ways to disconnect"),
    body: [
      way(
        noWifi,
        t("Go to your Wi-Fi settings, and turn off Wi-Fi until asked to connect to the new network."),
      ),
      html`<p class="divider">${t("OR")}</p>`,
      way(restart, t("Unplug your current Vantrel network until the new network is set up.")),
    ],
    main: ["DISCOVER", t("I've Disconnected")],
  })),

  disconnectOld: plain(() => ({
    leave: "back",
    title: t("Disconnect and remove your old system"),
    lines: [
      t("Unplug the old router and any nodes or extenders."),
      t("If it's also your modem, leave it plugged in and turn off its Wi-Fi."),
    ],
    picture: oldSystem,
    labels: [t("Modem"), t("Old Router")],
    main: ["NEXT", t("Next")],
  })),

  askToReplace: view(AskToReplace),
  nodeAlreadyConfigured: view(NodeAlreadyConfigured, "SET_109"),
};
