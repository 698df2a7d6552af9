import * as v from "valibot";
import { messageOf } from "../../runtime/failures";
import { globalEvent } from "../../runtime/globalEvent";
import type { Sandbox } from "../../runtime/sandbox";
import { local } from "../../runtime/store";
import { Failure, failureOf, malformed } from "../../vrex-js/failure";
import {
  type EventSubscription,
  eventSubscriptionActionsModel,
  eventSubscriptionModel,
  eventSubscriptionQueryModel,
  notificationPreferencesModel,
} from "../models/account/notifications";
import { preferencesModel } from "../models/account/preferences";
import { refuseSave } from "../models/requests";
import { checkedWrite } from "../saving/checkedWrite";
import { type Dates, editActions, findEventActionsIndex, getProcessedUTCDates } from "./eventActions";
import type { ToggleOptions, ToggleResult } from "./events";
import {
  type EventType,
  FRIENDLY_NAME_EVENT_TYPE,
  PREFIX_CREATED_EVENT_SUB,
  TOGGLE_STATE,
  type ToggleState,
} from "./notificationStrings";
import { getRegistrationInfo, inBackground } from "./registrationInfo";

/** What all types of one call share */
interface Change {
  isWanted: boolean;
  networkId: string;
  smartDeviceId: string;
  dates: Dates;
}

/**
 * The cloud pushes an event to this phone when the account's preferences list the phone, the network has a
 * subscription of the event's type, and that subscription has an action for the phone.
 */
export class Subscriptions {
  readonly #sandbox: Sandbox;

  constructor(sandbox: Sandbox) {
    this.#sandbox = sandbox;
  }

  /** Emits a result for each type, and resolves with "enabled" when all are on. Never rejects. */
  enableNotificationsSingleNetwork(options: ToggleOptions | null, types: readonly EventType[]) {
    return this.#toggle(true, options ?? {}, types);
  }

  /** The phone stays in the account's preferences. */
  disableNotificationsSingleNetwork(options: ToggleOptions | null, types: readonly EventType[]) {
    return this.#toggle(false, options ?? {}, types);
  }

  async #toggle(
    isWanted: boolean,
    options: ToggleOptions,
    types: readonly EventType[],
  ): Promise<ToggleState> {
    const { isSilentFail = true, networkId = this.#sandbox.connectivity.getCredentials().networkId } =
      options;
    const state = isWanted ? TOGGLE_STATE.ON : TOGGLE_STATE.OFF;
    const report = (result: Omit<ToggleResult, "authorizedEvents" | "networkId">) => {
      const whole = { authorizedEvents: types, networkId, ...result };
      setTimeout(() => globalEvent.emit("notifications.networkToggleOperationEnd", whole));
      return result.registrationActionsConfirmation;
    };
    const succeed = (subscriptionId: string | -1) =>
      report({ registrationActionsConfirmation: state, subscriptionId });
    const fail = (error: unknown) => {
      console.warn(`notifications were not ${state}`, messageOf(error));
      if (!isSilentFail) globalEvent.emit("notifications.registerNetwork:failed");
      return report({ registrationActionsConfirmation: TOGGLE_STATE.UNKNOWN_ERROR, failure: error });
    };

    try {
      const { smartDeviceId } = (await getRegistrationInfo(this.#sandbox)).current;
      if (!smartDeviceId || !networkId) throw new Failure("missing", { error: "no phone id or no network" });
      if (isWanted) await addPushTarget(smartDeviceId).catch(refuseSave);
      const change = { isWanted, networkId, smartDeviceId, dates: getProcessedUTCDates() };
      const results = await Promise.all(types.map((type) => this.#change(type, change).then(succeed, fail)));
      return results.find((result) => result !== state) ?? state;
    } catch (error) {
      return fail(error);
    }
  }

  /** Gives the subscription's id, or -1 if there is none to leave. */
  async #change(eventType: EventType, change: Change): Promise<string | -1> {
    const { isWanted, networkId, dates } = change;
    const { username } = this.#sandbox.connectivity.getCredentials();
    const cacheKey = [eventType, PREFIX_CREATED_EVENT_SUB, username, networkId].join("::");
    const cachedId = local.get(cacheKey);
    if (cachedId) {
      try {
        return await writeAction(cachedId, change);
      } catch (error) {
        if (failureOf(error).status !== 404) throw error;
        local.remove(cacheKey);
      }
    }
    const listedId = (await readSubscriptions(networkId).catch(refuseSave))(eventType);
    if (listedId) return writeAction(listedId, change);
    if (!isWanted) return -1;

    const name = FRIENDLY_NAME_EVENT_TYPE[eventType];
    const created = eventSubscriptionModel({ networkId, name, eventType, ...dates });
    await created.save(null, inBackground).catch(refuseSave);
    const id = created.get("eventSubscription.eventSubscriptionId");
    if (!id) throw malformed();
    local.set(cacheKey, id);
    return writeAction(id, change);
  }
}

type TypeCheck = (type: EventType) => Promise<boolean>;

/** Gives the check whether the cloud pushes a type to this phone for the signed-in network. */
export async function readEnabledCheck(sandbox: Sandbox): Promise<TypeCheck> {
  const { smartDeviceId } = (await getRegistrationInfo(sandbox)).current;
  const isTarget = (await readPushTargets()).some(({ value }) => value === smartDeviceId);
  if (!isTarget) return async () => false;
  const idOf = await readSubscriptions(sandbox.connectivity.getCredentials().networkId ?? "");
  return async (type) => {
    const id = idOf(type);
    return id !== undefined && hasAction(id, smartDeviceId);
  };
}

async function readPushTargets() {
  await notificationPreferencesModel.fetch();
  return notificationPreferencesModel.get("preferences.notifications.notification") ?? [];
}

async function addPushTarget(smartDeviceId: string): Promise<void> {
  const targets = await readPushTargets();
  const isListed = targets.some(({ value }) => value === smartDeviceId);
  const notification = isListed ? targets : [...targets, { type: "PUSH", value: smartDeviceId } as const];
  await checkedWrite({
    save: () =>
      notificationPreferencesModel.save("preferences.notifications.notification", notification, inBackground),
    readBack: async () => (await readPushTargets()).some(({ value }) => value === smartDeviceId),
  });
  // The account's screens write the preferences whole, and would take the phone out again.
  preferencesModel.set("preferences.notifications.notification", notification);
}

/** Kept from the log-out that took the phone off the account's list until the same account signs in again */
const leftKey = ({ connectivity }: Sandbox) => `leftPush-${connectivity.getCredentials().username}`;

/** The phone hears no more of any home of the account. Its other phones do. */
export async function removePushTarget(sandbox: Sandbox): Promise<void> {
  const { smartDeviceId } = (await getRegistrationInfo(sandbox)).current;
  const targets = await readPushTargets();
  const others = targets.filter(({ value }) => value !== smartDeviceId);
  if (others.length === targets.length) return;
  // First: the answer may be lost.
  sandbox.storage.set(leftKey(sandbox), true);
  await notificationPreferencesModel.save("preferences.notifications.notification", others);
}

/** Undoes it for somebody who has only signed in anew. The subscriptions are as they were. */
export async function returnPushTarget(sandbox: Sandbox): Promise<void> {
  const hasLeft = await sandbox.storage.get(leftKey(sandbox), v.boolean()).catch(() => false);
  if (!hasLeft) return;
  await addPushTarget((await getRegistrationInfo(sandbox)).current.smartDeviceId);
  sandbox.storage.remove(leftKey(sandbox));
}

/** Gives the lookup of a type's subscription id. */
async function readSubscriptions(networkId: string) {
  const query = eventSubscriptionQueryModel({ networkId });
  await query.fetch();
  const listed: readonly EventSubscription[] = query.get("eventSubscriptions") ?? [];
  const subscriptions = listed.map(({ eventSubscription }) => eventSubscription);
  return (type: EventType) => subscriptions.find(({ eventType }) => eventType === type)?.eventSubscriptionId;
}

async function readActions(subscriptionId: string) {
  const model = eventSubscriptionActionsModel({ subscriptionId });
  await model.fetch();
  return { model, actions: model.get("eventActions.eventAction") ?? [] };
}

async function hasAction(subscriptionId: string, smartDeviceId: string): Promise<boolean> {
  return findEventActionsIndex((await readActions(subscriptionId)).actions, smartDeviceId) >= 0;
}

async function writeAction(
  subscriptionId: string,
  { smartDeviceId, isWanted, dates }: Change,
): Promise<string> {
  const { model, actions } = await readActions(subscriptionId).catch(refuseSave);
  model.set("eventActions.eventSubscriptionId", subscriptionId);
  await checkedWrite({
    save: () =>
      model.save(
        "eventActions.eventAction",
        editActions(actions, smartDeviceId, isWanted, dates),
        inBackground,
      ),
    readBack: async () => (await hasAction(subscriptionId, smartDeviceId)) === isWanted,
  });
  return subscriptionId;
}
