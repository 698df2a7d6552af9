import * as v from "valibot";
import type { ScheduleRange } from "../corvex-lib/corvex-util/schedule";
import { weekDays } from "../corvex-lib/corvex-util/week";
import { isSameRange } from "../corvex-lib/corvex-util/weekRanges";
import { WanSchedule } from "../corvex-lib/corvex-vrex/actions/parentalcontrol";
import { type DatabaseInterface, Databases } from "../extensions/database";
import type { ParentalRuleModel } from "../extensions/models/parentalControls/rule";
import { type Infer, lenientArray } from "../runtime/schema";
import { local } from "../runtime/store";

const { pcSchedules, previousPcTemplates } = new Databases();
const maxTemplates = 12;

/** What the phone keeps of a rule, for every router that it has managed */
const StoredScheduleRule = v.object({
  macAddresses: v.array(v.string()),
  routerSerialNumber: v.string(),
  /** The router may have this rule without the device's record that explains it. */
  isUnfinished: v.optional(v.boolean()),
  disabledManually: v.optional(v.boolean()),
  actualWanSchedule: v.optional(v.union([WanSchedule, v.strictObject({})])),
  blockAllManually: v.optional(v.boolean()),
  blockSpecificManually: v.optional(v.boolean()),
});
export type StoredScheduleRule = Infer<typeof StoredScheduleRule>;

const Template = v.object({
  days: v.array(v.picklist(weekDays)),
  startHour: v.number(),
  startMinutes: v.number(),
  endHour: v.number(),
  endMinutes: v.number(),
  endNextDay: v.boolean(),
});

const Schedules = v.object({ scheduleRules: lenientArray(StoredScheduleRule) });
const Templates = v.object({ scheduleRules: lenientArray(Template) });

export const loadRulesDB = (): StoredScheduleRule[] =>
  pcSchedules.getSync(Schedules, "rules").scheduleRules ?? [];

/** By any address: a device that was cleared from the router's list comes back with one of those that it had. */
export const findSchedule = (
  records: readonly StoredScheduleRule[],
  macAddresses: readonly string[],
  serialNumber: string,
): StoredScheduleRule | undefined =>
  records.findLast(
    (record) =>
      record.routerSerialNumber === serialNumber &&
      record.macAddresses.some((address) => macAddresses.includes(address)),
  );

/** Writes the rule into its record, which is made if there is none. */
export function editDBSchedule(
  routerSerialNumber: string,
  rule: ParentalRuleModel,
  { isUnfinished = false } = {},
): void {
  const { macAddresses, wanSchedule, actualWanSchedule, blockedURLs, description } = rule.attributes;
  const { blockAllManually, blockSpecificManually, disabledManually } = rule.attributes;
  const records = loadRulesDB();
  const known = findSchedule(records, macAddresses, routerSerialNumber);
  const record = {
    ...{ lastState: true, blockOnlyWebsiteState: false, ...known },
    ...{ macAddresses, routerSerialNumber, wanSchedule, actualWanSchedule, blockedURLs, description },
    ...{ blockAllManually, blockSpecificManually, disabledManually },
    isUnfinished: isUnfinished || undefined,
  };
  updateDB(
    pcSchedules,
    known ? records.map((other) => (other === known ? record : other)) : [...records, record],
  );
}

/** Puts the records back as they were before `editDBSchedule`. */
export const restoreRulesDB = (records: readonly StoredScheduleRule[]): void =>
  updateDB(pcSchedules, records);

/** The ranges that were entered last, for any device, oldest first */
export const loadTemplates = (): ScheduleRange[] =>
  previousPcTemplates.getSync(Templates, "rules").scheduleRules ?? [];

export function addTemplate(range: ScheduleRange): void {
  const kept = loadTemplates().slice(1 - maxTemplates);
  updateDB(previousPcTemplates, [...kept.filter((other) => !isSameRange(other, range)), range]);
}

function updateDB(store: DatabaseInterface, scheduleRules: readonly object[]): void {
  store
    .put("rules", { scheduleRules })
    .catch((error) => console.warn("Error on saving schedule rules", error));
}

/** Older releases kept each list under a key of its own. The old keys go, so that they are taken over only once. */
export function takeOverOldStores(): void {
  const takeOver = (name: string): boolean => {
    const rules = local.read(`${name}.rules`, v.record(v.string(), v.unknown()));
    if (!rules) return false;
    local.set(`db.${name}`, { rules });
    local.remove(`${name}.rules`);
    return true;
  };
  if (takeOver("pcSchedules")) takeOver("previousPcTemplates");
}
