import type { EventAction } from "../models/account/notifications";

export interface Dates {
  startAt: string;
  endAt: string;
}

/** From now for ten years, in the event service's own form: day, hour and minute have no leading zero. */
export function getProcessedUTCDates(now = new Date()): Dates {
  const month = String(now.getUTCMonth() + 1).padStart(2, "0");
  const rest = `${month}-${now.getUTCDate()}T${now.getUTCHours()}:${now.getUTCMinutes()}:00Z`;
  const year = now.getUTCFullYear();
  return { startAt: `${year}-${rest}`, endAt: `${year + 10}-${rest}` };
}

/** Compared character by character, so the blanks count. */
const payloadOf = (smartDeviceId: string) => `{"type": "PUSH","value": ${JSON.stringify(smartDeviceId)}}`;

export const findEventActionsIndex = (actions: readonly EventAction[], smartDeviceId: string): number =>
  actions.findIndex(({ payload }) => payload === payloadOf(smartDeviceId));

/** The list to write, with or without this phone's action. The cloud gives no dates, yet wants them on every action. */
export function editActions(
  actions: readonly EventAction[],
  smartDeviceId: string,
  isWanted: boolean,
  dates: Dates,
): EventAction[] {
  const edited = actions.map((action) => ({ ...action, ...dates }));
  const index = findEventActionsIndex(actions, smartDeviceId);
  const own = {
    actionType: "NOTIFICATION",
    ...dates,
    timestoTrigger: 1,
    triggerInterval: 12,
    payload: payloadOf(smartDeviceId),
  } as const;
  if (isWanted) edited[index < 0 ? edited.length : index] = own;
  else if (index >= 0) edited.splice(index, 1);
  return edited;
}
