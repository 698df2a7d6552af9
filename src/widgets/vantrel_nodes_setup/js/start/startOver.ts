/*
 * Tells the user to reset a node and then decides where setup goes on. The button leads to
 * `#goOn`, which tries three ways in order: the caller's `next`, the placement tip for a child
 * whose setup was resumed, and otherwise a fresh start of the machine. The link to support leaves
 * all of this untouched, so the choice is still open when the user returns.
 */
import { globalEvent } from "../../../../runtime/globalEvent";
import { navigate } from "../../../../runtime/navigate";
import type { OptionsOf } from "../../../../runtime/screenPaths";
import { session } from "../../../../runtime/store";
import { markup, t } from "../../../../runtime/text/translate";
import { mode, stage } from "../../../../shared/constants";
import { setupMachine } from "../../../../shared/machines/setupMachine";
import { setupState } from "../../../../shared/setupState";
import { linked, type Step } from "../../../../shared/stepLayout";
import { StepPage } from "../../../../shared/stepPage";
import { productVars } from "../product";

/**
 * Merges one more event into the shared interface, so that `emit` accepts its name. The empty
 * tuple means that it carries no arguments.
 */
declare module "../../../../runtime/globalEvent" {
  interface GlobalEvents {
    /** The user resets the node after a setup that failed. */
    startOverNodeSetup: [];
  }
}

type Event = "done" | "call";

/** Asks the user to reset a node whose setup has failed. */
export class StartOver extends StepPage<Event, OptionsOf<"vantrel_nodes_setup/startOver">> {
  readonly answers = {
    done: () => this.#goOn(),
    call: () => navigate("vantrel_router_admin/chooseRegion"),
  };

  step(): Step<Event> {
    // A child gets its title and instructions from here, any other node its instructions from
    // `productVars`. The picture comes from there in both cases.
    const { imgProduct, txtBody, isNth } = productVars("SET_126b");
    return {
      title: isNth
        ? t("Your node is having trouble finding other nodes")
        : markup("Oops. We've hit a snag.<br />Can we start over?"),
      lines: [
        isNth
          ? t(
              "On this node, press and hold the reset button for 10 seconds. Then, move it closer to another node.",
            )
          : txtBody,
      ],
      picture: imgProduct,
      main: ["done", t("I've Done This")],
      footnote: linked("call", markup("We'd love to help you. <span>Give us a call</span>")),
    };
  }

  override afterOpen(): void {
    this.sandbox.tempVars = undefined;
    // Sent as the screen opens, before the user has confirmed anything.
    globalEvent.emit("startOverNodeSetup");
  }

  #goOn(): void {
    session.set("completedBasicMasterSetup", "false");
    const { next } = this.options;
    // Removed before it is called, so that it runs once even if it leads back to this screen. The
    // next press then falls through to the cases below.
    delete this.options.next;
    if (next) next();
    else if (session.get("setupResuming") !== null && this.sandbox.ble.get("nth")) {
      // The state is reset before the tip opens, and its `path` names that same screen, so that
      // both agree on where setup stands.
      setupState.reset({ mode: mode.SLAVE, stage: stage.START, path: "placementTip" });
      navigate("vantrel_nodes_setup/placementTip");
    } else {
      // Only the machine searches: the search screen alone would wait for ever.
      setupMachine.send(this.sandbox.ble.get("nth") ? "CHILD" : "STARTNIMBRA");
    }
  }
}
