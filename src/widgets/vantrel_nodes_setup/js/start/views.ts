/*
 * Builds the table of screens on which setup begins or begins again. Those that merely show a step
 * are functions given to `plain`, which calls them at every drawing, so their texts are translated
 * then and not when the module loads. Those with behaviour of their own are classes wrapped by
 * `view`. The first string of an `option`, of `main` or of an entry in `others` is the event that
 * a tap sends: "START" travels through the page's `send` to the machine. The screens that rise
 * over another use `leave: "close"`, the way back of the others being "back" or none.
 */
import { html } from "lit-html";
import home from "../../../../assets/setup/home.svg?no-inline";
import mesh from "../../../../assets/setup/mesh.svg?no-inline";
import oldSystem from "../../../../assets/setup/old-system.svg?no-inline";
import parentFirst from "../../../../assets/setup/parent-first.svg?no-inline";
import { markup, t } from "../../../../runtime/text/translate";
import { bulleted, option } from "../../../../shared/stepLayout";
import { plain, view } from "../setupPage";
import { ChooseSetup } from "./chooseSetup";
import { ResumeSetup } from "./resumeSetup";
import { SetupRvRouter } from "./setupRvRouter";
import { StartOver } from "./startOver";

/**
 * Sets a heading over a bulleted list of model prefixes. Each prefix is an argument of its own and
 * becomes one bullet, so the call for mesh routers, with six after the heading, gives six bullets,
 * and the one for other routers gives two. The heading must arrive translated, while the prefixes
 * are shown as they are, being the letters printed on the device.
 */
const prefixes = (heading: string, ...letters: string[]) => html`
  <h2>${heading}</h2>
  ${bulleted(...letters)}
`;

/** How a setup begins, or begins again */
export const startViews = {
  startSetup: plain(() => ({
    leave: "back",
    title: t("What are you setting up?"),
    picture: mesh,
    body: [
      option("START", t("Nimbra and Mesh Routers"), t("TP, RK, TR and QX series")),
      option("LEGACY", t("Non-Mesh Routers"), t("RV and KQ series")),
    ],
    others: [["HELP", t("Help me pick")]],
  })),

  helpMePick: plain(
    () => ({
      leave: "close",
      title: t("Check the letters in the model number printed on the bottom of your router."),
      body: [
        prefixes(t("Mesh Router"), "TP", "RK", "TR", "QX", "QV", "QZ"),
        prefixes(t("Non-Mesh Router"), "RV", "KQ"),
      ],
    }),
    { slidesUp: true },
  ),

  whatIsANode: plain(
    () => ({
      leave: "close",
      title: t("Nodes are the hardware in a mesh network."),
      lines: [
        markup("Your <b>router (or parent node)</b> is the main node connected to your source of internet."),
        markup("<b>Child nodes</b> are used to expand signal coverage."),
      ],
      picture: mesh,
      labels: [t("Child node"), t("Router (Parent Node)"), t("Child node")],
    }),
    { slidesUp: true },
  ),

  setupMasterFirst: plain(() => ({
    leave: "back",
    title: t("Set up a parent node first"),
    lines: [
      t(
        "A parent node connects directly to your modem with an ethernet cable and supplies your Wi-Fi signal to your plug-in.",
      ),
    ],
    picture: parentFirst,
    labels: [t("Modem"), t("Parent Node"), t("Plug-In")],
    main: ["WIRING", t("Show Me How")],
    others: [["WIFISETUP", t("My parent node is already plugged in")]],
  })),

  homekitCompatibilityWarning: plain<"CONTINUEAFTERHOMEKITWARNING" | "EXITAFTERHOMEKITWARNING">(() => ({
    title: t("This node does not support firewalling of HomeKit accessories"),
    lines: [
      html`<span class="errorMsg">${t(
        "If you add this node, HomeKit accessories that connect to it will not be prevented from communicating with each other.",
      )}</span>`,
    ],
    picture: home,
    main: ["CONTINUEAFTERHOMEKITWARNING", t("Continue Anyway")],
    others: [["EXITAFTERHOMEKITWARNING", t("Cancel Setup")]],
  })),

  chooseSetup: view(ChooseSetup),

  unplugRouterAddition: plain(() => ({
    leave: "back",
    title: t("Unplug the router that you're replacing and disconnect it from your modem"),
    lines: [
      t("Remove your router from the setup area."),
      t("You'll need your modem, so you can leave that where it is."),
    ],
    picture: oldSystem,
    labels: [t("Modem"), t("Old Router")],
    main: ["NEXT", t("It's Disconnected")],
  })),

  resumeSetup: view(ResumeSetup, "SET_515"),
  setupRvRouter: view(SetupRvRouter),
  startOver: view(StartOver, "SET_126b"),
};
