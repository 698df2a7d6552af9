/*
 * Takes push messages from the cloud to the app, at once or by way of a notification that the user
 * taps. Both the functions for the simulated world and the plugin work on the one state from
 * pushClientOf: receivePush fills the tray, tapPush empties it, and init supplies the emit through
 * which events reach the app.
 */
import type { PushChannel, PushOptions } from "../../../src/plugins/push/definitions";
import { featureState } from "../../featureState";
import type { Phone } from "../phone";
import { type Plugin, Subscription } from "../plugin";

/** A push message as the cloud sends it. The category chooses its buttons on an iPhone. */
export interface Push {
  additionalData: Record<string, unknown>;
  category?: string | undefined;
}

interface ClientEvent {
  name: string;
  data: unknown;
}

/** The phone's side of push messages */
export const pushClientOf = featureState("pushClient", (_phone: object) => ({
  token: "push-token-1",
  isPermitted: true,
  hasAppStore: true,
  isInFront: true,
  /** Notifications that wait for a tap, oldest first */
  tray: [] as Push[],
  channels: [] as string[],
  categories: {} as PushOptions["ios"]["categories"],
  /** Set while the app runs and has started the client */
  emit: undefined as ((event: ClientEvent) => void) | undefined,
  /** Taps that have started the app: they reach it with the client's start. */
  launches: [] as ClientEvent[],
}));

const message = ({ additionalData }: Push, foreground: boolean) => ({
  additionalData: { ...additionalData, foreground },
});

export function receivePush(phone: Phone, push: Push): void {
  const { emit, isInFront, isPermitted, tray } = pushClientOf(phone);
  const isSilent = "verificationToken" in push.additionalData;
  // A running app in front gets the message directly, even without permission for notifications.
  // One with a verificationToken also reaches an app in the background, but never the tray: with
  // no client started it is dropped.
  if (emit && (isInFront || isSilent)) emit({ name: "notification", data: message(push, isInFront) });
  else if (isPermitted && !isSilent) tray.push(push);
}

/** The user taps the newest notification, or the button with this title. */
export function tapPush(phone: Phone, title?: string): void {
  const client = pushClientOf(phone);
  const push = client.tray.at(-1);
  if (!push) throw new Error("the phone shows no notification");
  // Only a phone with a host has buttons, taken from the categories given at init. Elsewhere the
  // list is empty, so asking for a title throws.
  const buttons = Object.values((phone.hasHost && client.categories[push.category ?? ""]) || {});
  const button = buttons.find((candidate) => candidate.title === title);
  if (title && !button) throw new Error(`the notification has no button "${title}"`);
  // Removed only now, so a wrong title leaves the notification in the tray.
  client.tray.pop();

  const plainTap = phone.hasHost ? "com.apple.UNNotificationDefaultActionIdentifier" : "notification";
  const event = { name: button?.callback ?? plainTap, data: message(push, false) };
  if (!client.emit) {
    // Kept until init, which delivers it after the registration.
    client.launches.push(event);
    return;
  }
  // A plain tap has no button, so its foreground is undefined and the app comes to the front. Only
  // a button with foreground set to false leaves it in the background.
  if (!client.isInFront && button?.foreground !== false) phone.resume();
  client.emit(event);
}

export function pushPlugins(phone: Phone): Readonly<Record<string, Plugin>> {
  const client = pushClientOf(phone);
  phone.events.on("event", (name) => {
    // Other events pass on the same channel, such as "online", and must not change isInFront.
    if (name === "pause" || name === "resume") client.isInFront = name === "resume";
  });

  const init = new Subscription((emit, options: PushOptions) => {
    if (!phone.hasHost && !client.hasAppStore) {
      emit({ name: "error", data: { message: "SERVICE_NOT_AVAILABLE" } });
      return () => {};
    }
    Object.assign(client, { emit, isInFront: true, categories: options.ios.categories });
    emit({ name: "registration", data: { registrationId: client.token } });
    // Taking the events out with splice empties the list, so a later init does not deliver the
    // same taps again.
    for (const event of client.launches.splice(0)) emit(event);
    return () => {
      // A later init may have put its own emit here, which the end of an older subscription must
      // not clear.
      if (client.emit === emit) client.emit = undefined;
    };
  });

  return {
    PushPlugin: {
      init,
      hasPermission: () => ({ isEnabled: client.isPermitted }),
      finish: () => undefined,
      createChannel({ id }: PushChannel) {
        if (!client.channels.includes(id)) client.channels.push(id);
      },
    },
    InstalledAppsPlugin: {
      isInstalled: (name: string) => name === "com.android.vending" && client.hasAppStore,
    },
  };
}
