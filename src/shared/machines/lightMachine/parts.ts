/*
 * Holds the events of the light machine and its one action, which starts the app anew without the
 * saved setup.
 */
import { globalEvent } from "../../../runtime/globalEvent";
import type { Parts } from "../../../runtime/machine";
import type { SetupContext } from "../setup/context";
import { setupMachine } from "../setupMachine";

export type LightEvent =
  "START" | "BLUE" | "PURPLE" | "RED" | "YELLOW" | "BLINKING" | "SOLID" | "DONE" | "RESET" | "LOGIN" | "BACK";

export const parts = {
  actions: {
    restart: () => {
      // Must come before the event, so that the restart is not announced while the saved setup
      // still stands.
      setupMachine.dropSavedSetup();
      globalEvent.emit("restartApp");
    },
  },
} satisfies Parts<SetupContext, LightEvent>;
