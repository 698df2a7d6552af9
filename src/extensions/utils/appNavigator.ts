import { appExit } from "../../plugins/app-exit";
import type { Application } from "../../runtime/application";
import { sleep } from "../../runtime/sleep";
import { runningSaves } from "../errorHandler/runningSaves";
import { addUtilities } from "./utilities";

declare module "./utilities" {
  interface Utilities {
    appNavigator: {
      /** Leaves the app. Only Android lets an app do that. */
      exitApp(): void;
    };
  }
}

/** Milliseconds for which a running save keeps the app open */
const longestSave = 5000;

export const appNavigator = {
  initialize(app: Application): void {
    const exitApp = async () => {
      if (app.sandbox.device.os !== "android") return;
      // A switch shows its new state before the router has it, and a closed app sends nothing more.
      const end = Date.now() + longestSave;
      while (runningSaves.size > 0 && Date.now() < end) await sleep(100);
      void appExit.exitApp();
    };
    addUtilities(app, { appNavigator: { exitApp } });
  },
};
