import {
  addBlockedRange,
  removeBlockedRange,
  type ScheduleRange,
} from "../../../corvex-lib/corvex-util/schedule";
import {
  defaultSchedule,
  isAlwaysAllowed,
  isBlocking,
  type ScheduleType,
  scheduleTypeOf,
  scheduleTypes,
  weekOf,
} from "../../../corvex-lib/corvex-util/week";
import type {
  ParentalControlRule,
  WanSchedule,
} from "../../../corvex-lib/corvex-vrex/actions/parentalcontrol";
import { VantrelModel } from "../vantrelModel";
import { hasNetworkSecurity } from "./support";

/** A rule as the settings hold it. The last four exist with network security only. */
export interface RuleRecord extends ParentalControlRule {
  allowedURLs?: string[];
  urlBlockedCategoryIDs?: number[];
  isThreatDetectionEnabled?: boolean;
  isMaliciousWebsiteDetectionEnabled?: boolean;
}

interface RuleForm extends Required<RuleRecord> {
  /** The week that waits while the internet is paused or the schedules are off; empty without one */
  actualWanSchedule: Partial<WanSchedule>;
  /** The user paused the device's internet. */
  blockAllManually: boolean;
  /** The user switched the device's schedules off. */
  disabledManually: boolean;
  /** The user set a schedule: the rule stays even when nothing in it is blocked. */
  blockSpecificManually: boolean;
}

const silent = { silent: true };
const isFilled = (week: Partial<WanSchedule>): week is WanSchedule => Object.keys(week).length > 0;

/** What one device may do. It reaches the router with the settings' `rules`. Setters announce nothing. */
export class ParentalRuleModel extends VantrelModel<RuleForm> {
  override defaults = (): RuleForm => ({
    isEnabled: true,
    description: "default description",
    macAddresses: [],
    wanSchedule: defaultSchedule,
    actualWanSchedule: {},
    allowedURLs: [],
    blockedURLs: [],
    urlBlockedCategoryIDs: [],
    isThreatDetectionEnabled: false,
    isMaliciousWebsiteDetectionEnabled: false,
    blockAllManually: false,
    disabledManually: false,
    blockSpecificManually: false,
  });

  override toJSON(): RuleRecord {
    const { isEnabled, description, macAddresses, wanSchedule, blockedURLs } = this.attributes;
    const { allowedURLs, urlBlockedCategoryIDs } = this.attributes;
    return {
      ...{ isEnabled, description, macAddresses, wanSchedule, blockedURLs },
      ...(hasNetworkSecurity() && { allowedURLs, urlBlockedCategoryIDs }),
    };
  }

  resetRules(): void {
    this.set({ ...this.defaults(), macAddresses: this.get("macAddresses") });
  }

  hasSchedules(): boolean {
    const { wanSchedule, actualWanSchedule } = this.attributes;
    if (this.isDisabledManually() && isBlocking(actualWanSchedule)) return true;
    return isBlocking(this.isManuallyBlocked() ? actualWanSchedule : wanSchedule);
  }

  /** Nothing is restricted, and no schedule waits to be switched on again. */
  isEmptyRule(): boolean {
    const { wanSchedule, actualWanSchedule, blockedURLs, allowedURLs, urlBlockedCategoryIDs } =
      this.attributes;
    const lists = [blockedURLs, ...(hasNetworkSecurity() ? [allowedURLs, urlBlockedCategoryIDs] : [])];
    const weeks = [wanSchedule, ...(this.isDisabledManually() ? [actualWanSchedule] : [])];
    return lists.every(({ length }) => length === 0) && weeks.every(isAlwaysAllowed);
  }

  get scheduleType(): ScheduleType {
    return scheduleTypeOf(this.get("wanSchedule"), this.get("blockedURLs"));
  }

  isManuallyBlocked(): boolean {
    return this.get("blockAllManually") && this.scheduleType === scheduleTypes.blocked;
  }

  isDisabledManually(): boolean {
    return this.get("disabledManually");
  }

  setIsManuallyBlocked(value: unknown): void {
    this.set("blockAllManually", value === true, silent);
  }

  setIsDisabledManually(value: unknown): void {
    this.set("disabledManually", value === true, silent);
  }

  /** A week, or one day for the whole of it */
  setWanSchedule(value: WanSchedule | string): void {
    const week = weekOf((day) => (typeof value === "string" ? value : value[day]));
    this.set("wanSchedule", week, silent);
  }

  /** The week that the user sees: while it is put aside, the one that waits. */
  getActiveScheduleAttribute(): WanSchedule {
    const week = this.get(this.#activeSchedule);
    return isFilled(week) ? week : defaultSchedule;
  }

  setScheduleAttribute(week: Partial<WanSchedule>): void {
    if (isFilled(week)) this.set(this.#activeSchedule, week, silent);
  }

  get #activeSchedule(): "actualWanSchedule" | "wanSchedule" {
    return this.isManuallyBlocked() || this.isDisabledManually() ? "actualWanSchedule" : "wanSchedule";
  }

  removeBlockedRange(week: WanSchedule, range: ScheduleRange): void {
    this.setScheduleAttribute(removeBlockedRange(week, range));
  }

  addBlockedRangeArr(week: WanSchedule, ranges: readonly ScheduleRange[]): void {
    const added = ranges.reduce(addBlockedRange, week);
    this.setScheduleAttribute(added);
  }

  editBlockedRangeArr(week: WanSchedule, oldRange: ScheduleRange, ranges: readonly ScheduleRange[]): void {
    this.addBlockedRangeArr(removeBlockedRange(week, oldRange), ranges);
  }

  setAllowedURLs(sites: string[]): void {
    this.set("allowedURLs", sites, silent);
  }

  setBlockedURLs(sites: string[]): void {
    this.set("blockedURLs", sites, silent);
  }

  setBlockedCategoryIDs(ids: number[]): void {
    this.set("urlBlockedCategoryIDs", ids, silent);
  }

  setMacAddresses(macAddresses: string[]): void {
    this.set("macAddresses", macAddresses, silent);
  }

  setNetworkSecuritySettings(threatDetection = false, maliciousWebsiteDetection = false): void {
    this.set("isThreatDetectionEnabled", threatDetection, silent);
    this.set("isMaliciousWebsiteDetectionEnabled", maliciousWebsiteDetection, silent);
  }
}
