import type { Application } from "../../runtime/application";
import { EditWatch } from "../../runtime/editWatch";
import { reportFailure } from "../../runtime/failures";
import { globalEvent } from "../../runtime/globalEvent";
import { afterFirstScreen, whenIdle } from "../../runtime/idle";
import { Lazy } from "../../runtime/lazy";
import type { Sandbox } from "../../runtime/sandbox";
import { local } from "../../runtime/store";
import { NotificationFunctions } from "./notificationFunctions";

declare module "../../runtime/sandbox" {
  interface Sandbox {
    notifications: Notifications;
  }
}

/**
 * Push notifications. This class follows the app's state and forwards events; the work loads at its first use:
 *
 * - `registration`: the push client and the phone's record in the cloud
 * - `inbox`: when an arriving notification is handled; `handling`: what it does
 * - `optIn`: the question after a sign-in; `subscriptions`: the types that are on for a network
 */
class Notifications {
  readonly notificationFunctions: NotificationFunctions;
  readonly edits = new EditWatch();
  /** The push client has reported a token in this run. */
  initProcessedSuccessfully = false;
  appHasStarted = false;
  appIsPaused = false;
  /** The first read of the router's main settings has ended. */
  afterTransaction = false;
  /** Ends once the user is being asked about notifications, or need not be. */
  optInCheck: Promise<void> | undefined;
  readonly #sandbox: Sandbox;
  readonly #body = new Lazy(async () => (await import("./body")).createBody(this.#sandbox));
  #isListening = false;

  constructor(sandbox: Sandbox) {
    this.#sandbox = sandbox;
    this.notificationFunctions = new NotificationFunctions(sandbox);
  }

  /** Takes effect once. */
  startNotifications(): void {
    if (this.#isListening) return;
    this.#isListening = true;
    this.#listen();
    local.set("googlePlayStoreIsAvailable", "true");
    const isWanted =
      this.notificationFunctions.hasIssuedSmartDeviceId() || local.get("notificationPermission");
    if (isWanted) afterFirstScreen(() => whenIdle(this.confirmOrTriggerInit));
  }

  /** Starts the push client and registers the phone. Gives its id if the cloud had to be told anything. */
  init(): Promise<string | undefined> {
    return this.#body.use(({ registration }) => registration.init());
  }

  readonly confirmOrTriggerInit = (): void => {
    if (!this.initProcessedSuccessfully)
      this.init().catch((error) => console.log("no push registration", error));
  };

  /** Called when a return to the app has succeeded. */
  onResume(): void {
    this.#change({ appIsPaused: false });
  }

  #change(state: Partial<Notifications>): void {
    Object.assign(this, state);
    this.#body.runIfUsed(({ inbox }) => inbox.release());
  }

  #listen(): void {
    const body = this.#body;
    const afterTransactionFinish = () => this.#change({ afterTransaction: true });
    this.edits.listen();
    globalEvent.on("onPause", () => {
      this.appIsPaused = true;
    });
    globalEvent.on("finishStartup", () => this.#change({ appHasStarted: true }));
    globalEvent.on("afterTransactionFinish", afterTransactionFinish);
    document.addEventListener("afterTransactionFinish", afterTransactionFinish);

    const stopAsking = globalEvent.on("navigate:dashboard", () => {
      if (this.#sandbox.connectivity.getCredentials().loginType !== "cloud") return;
      stopAsking();
      this.optInCheck = new Promise<void>(whenIdle)
        .then(() => body.use(({ optIn }) => optIn.checkOptInNotifications()))
        .catch((error) => reportFailure("the question about notifications failed", error));
    });
    document.addEventListener("notificationToggle", (event) =>
      body.run(({ optIn }) =>
        "optIn" in event && event.optIn === true ? optIn.confirmOptIn() : optIn.cancelOptIn(),
      ),
    );

    globalEvent.on("notifications.confirmOrTriggerInit", this.confirmOrTriggerInit);
    globalEvent.on("notifications.startNotifications", () =>
      body.run(({ registration }) => registration.sendToken()),
    );
    globalEvent.on("notifications.enableCurrentNetwork", (...call) =>
      body.run(({ subscriptions }) => subscriptions.enableNotificationsSingleNetwork(...call)),
    );
    globalEvent.on("notifications.disableCurrentNetwork", (...call) =>
      body.run(({ subscriptions }) => subscriptions.disableNotificationsSingleNetwork(...call)),
    );
    globalEvent.on("notifications.removePayloadFromStack", (networkId) =>
      body.run(({ inbox }) => inbox.removePayloadFromStack(networkId)),
    );
    globalEvent.on("notifications.clearPayloadStack", () =>
      this.#sandbox.storage.remove("notifications.notificationsPayload"),
    );
  }
}

export const notifications = {
  initialize({ sandbox }: Application): void {
    sandbox.notifications = new Notifications(sandbox);
  },
};
