import { randomUUID } from "node:crypto";
import { type CloudService, refuse } from "./service";

/** A phone that wants push messages */
interface SmartDevice {
  smartDeviceId: string;
  deviceSecret: string;
  deviceToken: string;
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

const subscriptionsPath = "/event-service/rest/clients/self/accounts/self/networks/*/eventsubscriptions/";
const withoutTimes = ({ startAt: _start, endAt: _end, ...action }: Record<string, unknown>) => action;

export const messageService: CloudService = {
  "POST /smart-device-service/rest/smartdevices": ({ cloud, body }) => {
    const { deviceToken = "" } = (body.smartDevice ?? {}) as Partial<SmartDevice>;
    const phone = { smartDeviceId: randomUUID(), deviceSecret: randomUUID(), deviceToken };
    cloud.messages.phones.set(phone.smartDeviceId, phone);
    return { smartDevice: phone };
  },
  "PUT /smart-device-service/rest/smartdevices/*": ({ cloud, body, params: [id = ""] }) => {
    const { deviceToken = "", deviceSecret } = (body.smartDevice ?? {}) as Partial<SmartDevice>;
    const phone = cloud.messages.phones.get(id) ?? refuse("SMART_DEVICE_NOT_FOUND", 404);
    if (phone.deviceSecret !== deviceSecret) refuse("INVALID_DEVICE_SECRET", 403);
    phone.deviceToken = deviceToken;
    return { smartDevice: phone };
  },
  "PUT /smart-device-service/rest/verifications/*/status": () => ({}),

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
    return { eventSubscription: { ...(body.eventSubscription as object), ...subscription } };
  },
  "GET /event-service/rest/eventsubscriptions/*/actions": ({ cloud, params: [id] }) => {
    const found = cloud.messages.subscriptions.find(({ eventSubscriptionId }) => eventSubscriptionId === id);
    const { actions } = found ?? refuse("SUBSCRIPTION_NOT_FOUND", 404);
    return { eventActions: { eventSubscriptionId: id, eventAction: actions.map(withoutTimes) } };
  },
  "POST /event-service/rest/eventsubscriptions/*/actions": ({ cloud, body, params: [id] }) => {
    const found = cloud.messages.subscriptions.find(({ eventSubscriptionId }) => eventSubscriptionId === id);
    const { eventAction = [] } = (body.eventActions ?? {}) as { eventAction?: Record<string, unknown>[] };
    (found ?? refuse("SUBSCRIPTION_NOT_FOUND", 404)).actions = eventAction;
    return {};
  },
};
