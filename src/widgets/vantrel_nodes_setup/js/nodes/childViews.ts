import { html } from "lit-html";
import hidden from "../../../../assets/setup/hidden.svg?no-inline";
import inTheOpen from "../../../../assets/setup/in-the-open.svg?no-inline";
import placement from "../../../../assets/setup/placement.svg?no-inline";
import restart from "../../../../assets/setup/restart.svg?no-inline";
import signal from "../../../../assets/setup/signal.svg?no-inline";
import { markup, t } from "../../../../runtime/text/translate";
import { bulleted, numbered, type Step } from "../../../../shared/stepLayout";
import { plain, view } from "../setupPage";
import { ConfiguringChildren } from "./configuringChildren";
import { NewNodeLocation } from "./newNodeLocation";
import { NodeLocation } from "./nodeLocation";
import { PlacementTip } from "./placementTip";

const tip = (counter: string): Omit<Step, "title"> => ({
  leave: "back",
  lead: html`<div class="counter">${counter}</div>`,
});

/** Children: their join, their names and places, and those that did not join */
export const childViews = {
  configuringChildren: view(ConfiguringChildren, "SET_600"),
  nodeLocation: view(NodeLocation, "SET_106"),
  newNodeLocation: view(NewNodeLocation, "SET_107"),

  placementTip: view(PlacementTip),

  moveNodesBack: plain(() => ({
    title: t("Go ahead and move your child nodes"),
    lines: [
      t(
        "Aim to keep them a room apart, about 30 feet. If needed, you can check the signal strength in the app.",
      ),
    ],
    picture: placement,
    main: ["FINISHED", t("Finish")],
    others: [["TIPS", t("Placement tips")]],
  })),

  placementTip1: plain(() => ({
    ...tip(t("Tip 1 of 3")),
    title: t("Place out in the open"),
    lines: [t("Nodes will get the best signal if placed where signals can travel.")],
    picture: inTheOpen,
    main: ["NEXT", t("Next")],
  })),

  placementTip2: plain(() => ({
    ...tip(t("Tip 2 of 3")),
    title: t("Avoid hiding inside or behind furniture"),
    lines: [t("This may significantly reduce your signal.")],
    picture: hidden,
    main: ["NEXT", t("It's in the open")],
  })),

  placementTip3: plain(() => ({
    ...tip(t("Tip 3 of 3")),
    title: t("Check your node's signal strength in the app"),
    picture: signal,
    main: ["NEXT", t("Got it")],
  })),

  unsupportedChildren: plain(
    ({ context: { compatibleNodes = [] } }) => ({
      leave: "close",
      title: t("Incompatible nodes"),
      lines: [t("Due to differences in Wi-Fi technology, your router works with the following models:")],
      body: compatibleNodes.length > 0 && bulleted(...compatibleNodes.map(({ modelNumber }) => modelNumber)),
    }),
    { slidesUp: true },
  ),

  erroredChildren: plain(
    () => ({
      leave: "close",
      title: t("Restart your node"),
      lines: [t("The easiest way is to unplug the power cable and plug it back in.")],
      picture: restart,
      main: ["BACK", t("I've done this")],
    }),
    { slidesUp: true },
  ),

  failedChildren: plain(
    () => ({
      leave: "close",
      title: t("Tips to try"),
      lines: [
        t(
          "Sometimes, there is interference that occurs in your environment. To help your router find your nodes, try these tips.",
        ),
      ],
      body: [
        numbered(
          t("Move your node closer to the router"),
          html`${t("Reset your node")}<p class="detail">${t("Press and hold the reset button for 10 seconds.")}</p>`,
        ),
        html`<p>${markup(
          "Be sure to wait for boot up to complete. The node light turns <b>solid</b> when ready. Then, try again.",
        )}</p>`,
      ],
    }),
    { slidesUp: true },
  ),

  troubleshootAddingNodes: plain(() => ({
    leave: "back",
    title: t("Trouble adding nodes?"),
    body: [
      html`<h2>${t("1. Nodes are ready")}</h2>`,
      bulleted(
        t("Make sure the nodes you're adding are within 10 feet or less to the router."),
        // A node that belonged to another parent is not heard. The home's own parent must keep its settings.
        t("On the node you're currently setting up, press and hold the reset button for 10 seconds."),
        t("The nodes are fully powered on, indicated by a solid light."),
      ),
      html`<h2>${t("2. Use Bluetooth")}</h2>`,
      bulleted(
        t(
          "Go to your phone's settings to make sure Bluetooth is on and the Vantrel app has permission to use it.",
        ),
        t("Some models require Bluetooth to be added."),
      ),
    ],
    others: [["HELP", t("Contact Vantrel Support")]],
  })),
};
