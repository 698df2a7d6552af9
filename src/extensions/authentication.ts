/*
 * Installs a minimal authentication on the sandbox: it stays signed out, authorize opens the login
 * screen and logout restarts the app.
 */
import type { Application } from "../runtime/application";
import { globalEvent } from "../runtime/globalEvent";

export const authentication = {
  initialize(app: Application): void {
    app.sandbox.authentication = {
      loggedIn: false,
      init() {},
      authorize: async () => globalEvent.emit("navigate", "vantrel_login"),
      cloudLogin: async () => {},
      logout: () => globalEvent.emit("restartApp"),
    };
  },
};
