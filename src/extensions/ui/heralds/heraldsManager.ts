import type { Application } from "../../../runtime/application";
import { globalEvent } from "../../../runtime/globalEvent";
import { Lazy } from "../../../runtime/lazy";
import type { HeraldName, HeraldOptions } from "./heralds";
import { type Dashboard, heraldState } from "./state";

declare module "../../../runtime/sandbox" {
  interface Sandbox {
    HeraldsManager: typeof HeraldsManager;
  }
}

declare module "../../../runtime/globalEvent" {
  interface GlobalEvents {
    "heralds:changeAdminPassword": [];
    "heralds:devPriError": [];
    "heralds:successNodeBackOnline": [node: { friendlyName: string }];
    "heralds:successRemoveNode": [node: { friendlyName: string }];
    "heralds:validateAccount": [];
    "closeHeralds:validateAccount": [];
    "heralds:fwUpdate": [];
    "closeHeralds:fwUpdate": [];
    "heralds:homekitHerald": [];
    "heralds:postSetupStart": [];
    "heralds:postSetupFinish": [];
    /** Clears a herald that does not outlive the dashboard's closing. */
    "heralds:clear": [];
    /** A herald was cleared. */
    dismissherald: [];
  }
}

/** Loaded with the first herald. */
const body = new Lazy(() => import("./heralds"));

const show = (kind: HeraldName) => (options?: HeraldOptions) =>
  body.run(({ manageDashboardHerald }) => manageDashboardHerald(kind, options));

const listeners = {
  "heralds:changeAdminPassword": show("adminPasswordChange"),
  "heralds:devPriError": show("devPriError"),
  "heralds:successNodeBackOnline": show("nodeOnlineSuccess"),
  "heralds:successRemoveNode": show("removeNodeSuccess"),
  "heralds:validateAccount": show("validateAccount"),
  "closeHeralds:validateAccount": () => body.runIfUsed(({ answer }) => answer("validateAccount", "clear")),
  "heralds:fwUpdate": show("firmwareUpdate"),
  "closeHeralds:fwUpdate": () => show("firmwareUpdate")({ dismiss: true }),
  "heralds:homekitHerald": show("homekitHerald"),
  "heralds:postSetupStart": show("postSetupStart"),
  "heralds:postSetupFinish": show("postSetupFinish"),
  "heralds:clear": () => body.runIfUsed(({ clearHeraldAfterClose }) => clearHeraldAfterClose()),
} as const;

/**
 * Banners below the dashboard's header about what happened elsewhere in the app. Any screen asks for one by a
 * global event; they are heard from the dashboard's first rendering on.
 */
class HeraldsManager {
  constructor(dashboard: Dashboard) {
    heraldState.dashboard = dashboard;
  }

  init(): void {
    for (const [event, listener] of Object.entries(listeners)) {
      globalEvent.on(event as keyof typeof listeners, listener);
    }
  }
}

export const heralds = {
  initialize(app: Application): void {
    heraldState.sandbox = app.sandbox;
    app.sandbox.HeraldsManager = HeraldsManager;
    // The host shows the herald itself and names the operation that the user chose.
    document.addEventListener("heraldEvent", (event) => {
      const { type, key } = event as Event & { key?: string };
      body.runIfUsed(({ answer }) => answer(type, key));
    });
  },
};
