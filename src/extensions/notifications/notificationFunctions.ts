import * as v from "valibot";
import { Lazy } from "../../runtime/lazy";
import type { Sandbox } from "../../runtime/sandbox";
import { local } from "../../runtime/store";

const Registered = v.object({ current: v.optional(v.object({ smartDeviceId: v.string() })) });

/** What screens need to know or do about push notifications. Operations are bound. */
export class NotificationFunctions {
  readonly #sandbox: Sandbox;
  readonly #actions = new Lazy(() => import("./actions"));

  constructor(sandbox: Sandbox) {
    this.#sandbox = sandbox;
  }

  /** Whether notifications are offered at all: they need an account, and on Android the app store. */
  readonly isRouterStatusSupportedAndAllowed = (): boolean => {
    const hasStore = local.get("googlePlayStoreIsAvailable");
    if (hasStore === "false") this.#sandbox.mintReport.logEvent("Google Play Store not supported.");
    return hasStore === "true" && this.#sandbox.connectivity.getCredentials().loginType === "cloud";
  };

  readonly hasIssuedSmartDeviceId = (): boolean =>
    Boolean(local.read("notifications.registrationInfo", Registered)?.current?.smartDeviceId);

  readonly mayISubscribeToNotifications = (): boolean =>
    this.#sandbox.notifications.initProcessedSuccessfully && this.hasIssuedSmartDeviceId();

  /** For a phone that may be given away. */
  readonly forgetPhone = async (): Promise<void> => {
    if (!this.hasIssuedSmartDeviceId()) return;
    const { removePushTarget } = await import("./subscriptions");
    await removePushTarget(this.#sandbox);
  };

  /** Registers the phone. Rejects when that fails. */
  readonly enableNotificationsStack = () => this.#sandbox.notifications.init();

  /** Whether the phone lets the app post notifications. Rejects when it does not tell. */
  readonly checkPushNotificationsPermission = () => this.#actions.use(({ isPermitted }) => isPermitted());

  /** Rejects unless notifications are permitted. Where they are turned off, it tells the user. */
  readonly checkPushPermission = () =>
    this.#actions.use((actions) => actions.requirePermission(this.#sandbox));

  readonly showNotificationPermissionsAlert = (callFromMotionSensing = false): void =>
    this.#actions.run((actions) => actions.askForPermission(this.#sandbox, callFromMotionSensing));

  /** Opens the phone's notification settings for this app. */
  readonly goToSettings = (): void => this.#actions.run((actions) => actions.goToSettings(this.#sandbox));

  readonly storeParentOfflinePayload = (payload: object): void =>
    this.#actions.run((actions) => actions.storeParentOfflinePayload(this.#sandbox, payload));

  /** Restarts the router without a question. Resolves when the user has confirmed the end. */
  readonly rebootForce = () => this.#actions.use((actions) => actions.rebootForce(this.#sandbox));
}
