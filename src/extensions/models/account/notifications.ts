/*
 * Holds the models behind push notifications: registering a phone, the notification preferences,
 * and subscriptions to the events of a network with the actions they trigger. Models with a fixed
 * address are created once on loading, while those whose path contains an id come from factories,
 * a new one for each call. A subscription is created first, as its actions are saved under the id
 * the cloud gives it. Everything is registered together as `notifications`.
 */
import * as v from "valibot";
import { create } from "../../../runtime/create";
import type { Container } from "../../../runtime/paths";
import { lenientArray } from "../../../runtime/schema";
import { shareModels } from "../registry";
import type { CloudPath } from "../requests";
import { VantrelModel } from "../vantrelModel";
import { CloudPreferences, type Preferences, sentPreferences } from "./preferences";

/** How often the router tells the cloud that it is there, in seconds */
class RouterStatusModel extends VantrelModel<{ heartbeatInterval: number }> {
  /**
   * Commands in place of URLs, and no `isCloud`: unlike the other models here, this one doesn't
   * address the cloud.
   */
  override readonly getCommand = "/routerstatus/GetHeartbeatInterval";
  override readonly setCommand = "/routerstatus/SetHeartbeatInterval";
  /**
   * Two minutes, which stands until a value has been read.
   */
  override defaults = () => ({ heartbeatInterval: 120 });
}

interface SmartDevice {
  smartDevice: {
    deviceToken: string;
    tokenType?: "APNS" | "GCM" | "";
    /** What the cloud calls this phone */
    smartDeviceId?: string;
    /** Goes with every later change of the push token */
    deviceSecret?: string;
  };
}

class SmartDeviceRegistrationModel extends VantrelModel<SmartDevice> {
  override isCloud = true;
  override readonly setUrl = "/smart-device-service/rest/smartdevices";
  override defaults = (): SmartDevice => ({ smartDevice: { deviceToken: "", tokenType: "" } });
}

/**
 * Reads with `TYPE=NOTIFICATION` but writes to the plain path, so the two URLs can't be merged
 * into one.
 */
class NotificationPreferencesModel extends VantrelModel<Preferences> {
  override isCloud = true;
  override readonly getUrl = "/user-service/rest/accounts/self/preferences?TYPE=NOTIFICATION";
  override schema = v.object({ preferences: CloudPreferences });
  override readonly setUrl = "/user-service/rest/accounts/self/preferences";
  override updateViaPut = true;

  override toJSON() {
    // `sentPreferences` decides what may travel, so that the rule is kept in one place beside the
    // preferences themselves.
    return sentPreferences(this.attributes);
  }
}

/** A model of the cloud whose path depends on what it is about */
class CloudModel<Form extends object = Container> extends VantrelModel<Form> {
  override isCloud = true;
}

interface TimeSpan {
  /** UTC */
  startAt: string;
  endAt: string;
}

/** Tells the cloud of which events of a network the user wants to hear. */
export interface EventSubscription {
  eventSubscription: {
    name: string;
    eventType: string;
    timeFilters: { timeFilter: TimeSpan }[];
    /**
     * Missing when a subscription is created. The cloud assigns it, and the model holds it after
     * the save.
     */
    eventSubscriptionId?: string;
  };
}

/** What the cloud does at an event: one message for each phone */
export interface EventAction extends Partial<TimeSpan> {
  actionType: "NOTIFICATION";
  timestoTrigger: number;
  triggerInterval: number;
  /** `{"type": "PUSH","value": "<smartDeviceId>"}`, blank for blank: a phone finds its own by comparing it */
  payload: string;
}

interface EventActions {
  eventActions: { eventSubscriptionId: string; eventAction: EventAction[] };
}

/**
 * Serves both the query and the creation, which differ only in reading or writing. The slash at
 * the end is part of the path.
 */
const subscriptionsPath = (networkId: string): CloudPath =>
  `/event-service/rest/clients/self/accounts/self/networks/${encodeURIComponent(networkId)}/eventsubscriptions/`;

/**
 * Each factory encodes the id it is given before putting it into the path, so callers pass it as
 * it is.
 */
const factories = {
  // Changes the push token of a phone that is already registered. Both values start empty, and the
  // caller fills in the new token and the secret before saving.
  smartDeviceUpdateModel({ smartDeviceId }: { smartDeviceId: string }) {
    const model = create(CloudModel<SmartDevice>, {
      smartDevice: { deviceToken: "", deviceSecret: "" },
    });
    model.updateViaPut = true;
    model.setUrl = `/smart-device-service/rest/smartdevices/${encodeURIComponent(smartDeviceId)}`;
    return model;
  },

  verifyTokenModel({ verificationToken }: { verificationToken: string }) {
    // The status is preset to "ACCEPTED", so a save confirms the token in the path. `type` starts
    // empty.
    const model = create(CloudModel<{ verification: { status: string; type: string } }>, {
      verification: { status: "ACCEPTED", type: "" },
    });
    model.updateViaPut = true;
    model.setUrl = `/smart-device-service/rest/verifications/${encodeURIComponent(verificationToken)}/status`;
    return model;
  },

  eventSubscriptionQueryModel({ networkId }: { networkId: string }) {
    const model = create(CloudModel<{ eventSubscriptions?: EventSubscription[] }>);
    model.getUrl = subscriptionsPath(networkId);
    // Asks only for the fields needed to recognise a subscription and to address it later. An
    // entry without a name or time filters still passes.
    const eventSubscription = v.object({ eventType: v.string(), eventSubscriptionId: v.string() });
    model.schema = v.object({
      eventSubscriptions: lenientArray(v.object({ eventSubscription })),
    });
    return model;
  },

  eventSubscriptionModel(options: { networkId: string; name: string; eventType: string } & TimeSpan) {
    const { networkId, name, eventType, startAt, endAt } = options;
    // The cloud takes a list of filters, each wrapped in an object of its own. The flat `startAt`
    // and `endAt` become a list with a single span.
    const timeFilters = [{ timeFilter: { startAt, endAt } }];
    const model = create(CloudModel<EventSubscription>, {
      eventSubscription: { name, eventType, timeFilters },
    });
    model.setUrl = subscriptionsPath(networkId);
    return model;
  },

  eventSubscriptionDeleteModel({ subscriptionId }: { subscriptionId: string }) {
    const model = create(CloudModel<object>);
    // Makes `save()` the deletion. The path alone names the subscription, so the model needs no
    // content.
    model.isDeleteAction = true;
    model.setUrl = `/event-service/rest/eventsubscriptions/${encodeURIComponent(subscriptionId)}`;
    return model;
  },

  eventSubscriptionActionsModel({ subscriptionId }: { subscriptionId: string }) {
    // Created without content: for a write, `eventActions` has to be set first, with the same
    // subscription id as in the path.
    const model = create(CloudModel<EventActions>);
    const path: CloudPath = `/event-service/rest/eventsubscriptions/${encodeURIComponent(subscriptionId)}/actions`;
    model.getUrl = path;
    model.setUrl = path;
    return model;
  },
};

/**
 * The factories are spread in beside the finished models, so users of the group call some members
 * and use others directly.
 */
const group = {
  routerStatusModel: create(RouterStatusModel),
  smartDeviceRegistrationModel: create(SmartDeviceRegistrationModel),
  notificationPreferencesModel: create(NotificationPreferencesModel),
  ...factories,
};

declare module "../registry" {
  interface SharedModels {
    notifications: typeof group;
  }
}

shareModels("notifications", group);

/**
 * Taken from the group, so importers and the registry share the same single models.
 * `routerStatusModel` is reached through the group only.
 */
export const {
  smartDeviceRegistrationModel,
  smartDeviceUpdateModel,
  notificationPreferencesModel,
  verifyTokenModel,
  eventSubscriptionQueryModel,
  eventSubscriptionModel,
  eventSubscriptionDeleteModel,
  eventSubscriptionActionsModel,
} = group;
