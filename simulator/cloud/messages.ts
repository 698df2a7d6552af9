/*
 * Registers phones for push messages and keeps the event subscriptions of networks with their
 * actions. A phone registers first, receives a verification token by push, and sends it back; that
 * marks it as verified and calls `watchHomes`. Subscriptions are created empty and get their
 * actions in a second request. Both kinds of state sit in the `Messages` of the cloud, and unknown
 * ids are refused with 404.
 */
import { randomUUID } from "node:crypto";
import { sendPush, watchHomes } from "./pushes";
import { type CloudService, refuse } from "./service";

/** A phone that wants push messages */
interface SmartDevice {
  smartDeviceId: string;
  deviceSecret: string;
  deviceToken: string;
  /** Pushed to the phone after its registration: sending it back proves that the push token works. */
  verificationToken: string;
  isVerified: boolean;
}

interface Subscription {
  eventSubscriptionId: string;
  networkId: string;
  eventType: string;
  actions: Record<string, unknown>[];
}

/** Who hears of what happens in a home */
export class Messages {
  readonly phones = new Map<string, SmartDevice>();
  readonly subscriptions: Subscription[] = [];
}

/**
 * The star becomes the first parameter, the network id. Routes match the whole path, so the slash
 * at the end is required.
 */
const subscriptionsPath = "/event-service/rest/clients/self/accounts/self/networks/*/eventsubscriptions/";
const verificationDelay = 1000;
/**
 * Actions are stored with their times, and these are taken out when the actions are read back.
 */
const withoutTimes = ({ startAt: _start, endAt: _end, ...action }: Record<string, unknown>) => action;

export const messageService: CloudService = {
  "POST /smart-device-service/rest/smartdevices": ({ cloud, body }) => {
    const { deviceToken = "" } = (body.smartDevice ?? {}) as Partial<SmartDevice>;
    if (!deviceToken) refuse("INVALID_PARAMETER");
    const { phones } = cloud.messages;
    // A phone that registers again with the same push token keeps its id but gets a new secret,
    // and has to be verified anew.
    const known = [...phones.values()].find((phone) => phone.deviceToken === deviceToken);
    // This is what the phone gets as its answer. The verification token is left out of it, since
    // receiving it by push is the proof.
    const smartDevice = {
      smartDeviceId: known?.smartDeviceId ?? randomUUID(),
      deviceSecret: randomUUID(),
      deviceToken,
    };
    const verificationToken = randomUUID();
    phones.set(smartDevice.smartDeviceId, { ...smartDevice, verificationToken, isVerified: false });
    // Waits on the world's clock, so putting the clock forward by a second delivers the push.
    cloud.world.clock.after(verificationDelay, () =>
      sendPush(cloud, deviceToken, { additionalData: { verificationToken } }),
    );
    return { smartDevice };
  },
  "PUT /smart-device-service/rest/smartdevices/*": ({ cloud, body, params: [id = ""] }) => {
    const { deviceToken = "", deviceSecret } = (body.smartDevice ?? {}) as Partial<SmartDevice>;
    const phone = cloud.messages.phones.get(id) ?? refuse("SMART_DEVICE_NOT_FOUND", 404);
    if (phone.deviceSecret !== deviceSecret) refuse("INVALID_DEVICE_SECRET", 403);
    // Changes the push token alone: the id, the secret and `isVerified` stay as they are.
    phone.deviceToken = deviceToken;
    return { smartDevice: { smartDeviceId: id, deviceToken } };
  },
  "PUT /smart-device-service/rest/verifications/*/status": ({ cloud, params: [token] }) => {
    // Registering again replaces the token, so one from an earlier registration is no longer
    // found.
    const found = [...cloud.messages.phones.values()].find(
      ({ verificationToken }) => verificationToken === token,
    );
    (found ?? refuse("VERIFICATION_NOT_FOUND", 404)).isVerified = true;
    watchHomes(cloud);
    return {};
  },

  [`GET ${subscriptionsPath}`]: ({ cloud, params: [networkId] }) => ({
    eventSubscriptions: cloud.messages.subscriptions
      .filter((subscription) => subscription.networkId === networkId)
      .map(({ eventSubscriptionId, eventType }) => ({
        eventSubscription: { eventSubscriptionId, eventType },
      })),
  }),
  [`POST ${subscriptionsPath}`]: ({ cloud, body, params: [networkId = ""] }) => {
    const { eventType = "" } = (body.eventSubscription ?? {}) as Partial<Subscription>;
    const subscription = { eventSubscriptionId: randomUUID(), networkId, eventType, actions: [] };
    cloud.messages.subscriptions.push(subscription);
    // The stored fields come last, so the new id, the network from the path and the empty actions
    // win over what the request says.
    return { eventSubscription: { ...(body.eventSubscription as object), ...subscription } };
  },
  "DELETE /event-service/rest/eventsubscriptions/*": ({ cloud, params: [id] }) => {
    const { subscriptions } = cloud.messages;
    const index = subscriptions.findIndex(({ eventSubscriptionId }) => eventSubscriptionId === id);
    // Has to stop here, because `splice` with -1 would remove the last subscription.
    if (index < 0) refuse("SUBSCRIPTION_NOT_FOUND", 404);
    subscriptions.splice(index, 1);
    return {};
  },
  "GET /event-service/rest/eventsubscriptions/*/actions": ({ cloud, params: [id] }) => {
    const found = cloud.messages.subscriptions.find(({ eventSubscriptionId }) => eventSubscriptionId === id);
    const { actions } = found ?? refuse("SUBSCRIPTION_NOT_FOUND", 404);
    return { eventActions: { eventSubscriptionId: id, eventAction: actions.map(withoutTimes) } };
  },
  "POST /event-service/rest/eventsubscriptions/*/actions": ({ cloud, body, params: [id] }) => {
    const found = cloud.messages.subscriptions.find(({ eventSubscriptionId }) => eventSubscriptionId === id);
    const { eventAction = [] } = (body.eventActions ?? {}) as { eventAction?: Record<string, unknown>[] };
    // Replaces the whole list and adds nothing to it. A request without actions empties it.
    (found ?? refuse("SUBSCRIPTION_NOT_FOUND", 404)).actions = eventAction;
    return {};
  },
};
