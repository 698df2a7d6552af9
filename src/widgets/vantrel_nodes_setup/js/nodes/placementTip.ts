/*
 * Gives advice on where to place a node before it is plugged in. Opening prepares the setup
 * functions and registers this page as their view; "Next" then goes to the page's machine or, when
 * there is none, starts the child setup on the shared one.
 */
import placement from "../../../../assets/setup/placement.svg?no-inline";
import { globalEvent } from "../../../../runtime/globalEvent";
import { t } from "../../../../runtime/text/translate";
import { setupMachine } from "../../../../shared/machines/setupMachine";
import type { Step } from "../../../../shared/stepLayout";
import { withScreenDriven } from "../screenDriven/load";
import { SetupPage } from "../setupPage";

/** The first screen of one child's setup */
export class PlacementTip extends SetupPage<"PLUGIN"> {
  step(): Step<"PLUGIN"> {
    return {
      leave: "back",
      title: t("How to place your node"),
      lines: [
        t(
          "A general rule of thumb is to place your nodes no further than two rooms away. Also limit the number of walls and obstacles between nodes.",
        ),
      ],
      picture: placement,
      main: ["PLUGIN", t("Next")],
    };
  }

  override afterOpen(): void {
    // The event comes last, so whoever listens for it finds the setup initialized and the view
    // set.
    withScreenDriven(this, ({ setupInit, sharedFunctions }) => {
      setupInit(this.sandbox);
      sharedFunctions.setView(this);
      globalEvent.emit("nthNodeSetup");
    });
  }

  /** After a start-over the screen is opened by path, and no machine runs yet. */
  override send(event: "PLUGIN"): void {
    // PLUGIN is not passed on without a machine: CHILD is sent in its place.
    if (this.machine) super.send(event);
    else setupMachine.send("CHILD");
  }
}
