/*
 * Holds the screens for plugging nodes in, searching for them and recovering when the search
 * fails. Most are plain descriptions whose buttons name the event to send, such as NEXT between
 * the preparing steps and TRYAGAIN after a reset or restart. Searching, adding a node and the
 * failed search have behavior of their own and are classes. Some ways on depend on the context:
 * the screen for more nodes has no way back when setup began from the dashboard, and speaks of
 * skipping only when the setup is not for a child.
 */
import addNode from "../../../../assets/setup/add-node.svg?no-inline";
import moreNodes from "../../../../assets/setup/more-nodes.svg?no-inline";
import plugIn from "../../../../assets/setup/plug-in.svg?no-inline";
import reset from "../../../../assets/setup/reset.svg?no-inline";
import restart from "../../../../assets/setup/restart.svg?no-inline";
import solidLight from "../../../../assets/setup/solid-light.svg?no-inline";
import { vrex } from "../../../../corvex-lib/corvex-vrex";
import { radioCollection } from "../../../../extensions/models/wireless";
import { t } from "../../../../runtime/text/translate";
import type { SetupEvent } from "../../../../shared/machines/setup/events";
import type { Step } from "../../../../shared/stepLayout";
import { productVars } from "../product";
import { plain, SetupPage, view } from "../setupPage";
import { NodeNotFound } from "./nodeNotFound";
import { SearchNode } from "./searchNode";

/**
 * A function, so that the texts are translated when a screen is drawn and not once on loading.
 * Both reset screens use it, so a change of wording here reaches the node's and the router's
 * alike.
 */
const resetLines = () => [
  t("Press and hold the reset button for 10 seconds."),
  t("This will erase all settings permanently"),
];

/**
 * Asks whether to set up a further node or finish. It is a class because finishing also has to
 * refresh the radio data, which a plain description has no place for.
 */
class AddNode extends SetupPage {
  step(): Step<SetupEvent> {
    // The two button texts fall back to an empty string because a button needs a string as its
    // label, while the title and body are passed on even when missing.
    const { txtHeader, txtBody, txtAddButton = "", txtSkipButton = "" } = productVars("SET_110");
    return {
      title: txtHeader,
      lines: [txtBody],
      picture: addNode,
      main: ["SETUPCHILD", txtAddButton],
      others: [["DONE", txtSkipButton]],
    };
  }

  override send(event: SetupEvent): void {
    // Only DONE refreshes the radios. SETUPCHILD goes straight on, as more nodes are still to
    // come.
    if (event === "DONE") {
      // Cleared before the fetch, so that an answer kept from before the setup cannot serve for
      // it.
      vrex.cache.clear("/wirelessap/GetRadioInfo");
      // Neither awaited nor reported: the setup ends without waiting for the answer, and a failed
      // fetch does not hold it up.
      radioCollection.fetch({ isQuiet: true }).catch(() => {});
    }
    super.send(event);
  }
}

/** Plugging nodes in, finding them, and what helps when that fails */
export const plugInViews = {
  plugNode: plain(
    (page) => ({
      leave: "back",
      title: t("Plug in the router near your modem or source of internet"),
      lines: [t("For mesh systems, use any of the nodes.")],
      picture: plugIn,
      main: ["NEXT", t("Next")],
      others: [page.can("HELP") && ["HELP", t("What is a node?")]],
    }),
    { screenId: "SET_124" },
  ),

  moreNodes: plain(
    ({ context }) => ({
      leave: context.device.fromDashboard ? undefined : "back",
      title: t("Plug additional nodes into power near the router"),
      lines: [
        t("Keep them close for this step. We'll tell you when it’s OK to move them."),
        !context.isChild && t("If you don't have more nodes, skip this step."),
      ],
      picture: moreNodes,
      main: ["NEXT", t("Next")],
    }),
    { screenId: "SET_125" },
  ),

  doneBooting: plain(() => ({
    leave: "back",
    title: t("Make sure everything has finished starting up"),
    lines: [t("The light will blink while starting up, and turn solid when it's ready.")],
    picture: solidLight,
    main: ["NEXT", t("Node light is solid")],
  })),

  searchNode: view(SearchNode, "SET_470"),

  resetNode: plain(
    () => ({
      title: t("Reset your node"),
      lines: resetLines(),
      picture: reset,
      main: ["TRYAGAIN", t("I've done this")],
    }),
    { screenId: "SET_125b" },
  ),

  resetWithBack: plain(
    () => ({
      leave: "back",
      title: t("Factory reset your router"),
      lines: resetLines(),
      picture: reset,
      main: ["TRYAGAIN", t("I've done this")],
    }),
    { screenId: "SET_125b" },
  ),

  restartRouter: plain(() => ({
    title: t("Restart your router"),
    lines: [t("The easiest way is to unplug the power cable and plug it back in.")],
    picture: restart,
    main: ["TRYAGAIN", t("I've done this")],
  })),

  addNode: view(AddNode, "SET_110"),
  nodeNotFound: view(NodeNotFound, "SET_141"),
};
