import type { WanSchedule } from "../corvex-vrex/actions/parentalcontrol";
import { defaultSchedule, isAlwaysAllowed } from "./week";

/** A profile without a schedule blocks at no time. */
export const blockScheduleToGrid = (schedule: WanSchedule | undefined): WanSchedule =>
  schedule ?? defaultSchedule;

export const gridToBlockSchedule = (week: WanSchedule): WanSchedule | undefined =>
  isAlwaysAllowed(week) ? undefined : week;

const everythingBelow = "*.";

/** The router keeps a site as two entries: itself, and everything below it. */
export const modListForSave = (sites: readonly string[]): string[] =>
  sites.flatMap((site) => [site, everythingBelow + site]);

export const scrubListForDisplay = (sites: readonly string[]): string[] =>
  sites.filter((site) => !site.startsWith(everythingBelow));
