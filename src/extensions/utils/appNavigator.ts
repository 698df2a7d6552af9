import { appExit } from "../../plugins/app-exit";
import type { Application } from "../../runtime/application";
import { addUtilities } from "./utilities";

declare module "./utilities" {
  interface Utilities {
    appNavigator: {
      /** Leaves the app. Only Android lets an app do that. */
      exitApp(): void;
    };
  }
}

export const appNavigator = {
  initialize(app: Application): void {
    const exitApp = () => {
      if (app.sandbox.device.os === "android") void appExit.exitApp();
    };
    addUtilities(app, { appNavigator: { exitApp } });
  },
};
