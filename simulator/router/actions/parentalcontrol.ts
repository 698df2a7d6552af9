/*
 * Hands out the stored parental control settings and replaces them once the request has passed its
 * checks.
 */
import type { WanSchedule } from "../../../src/corvex-lib/corvex-vrex/actions/parentalcontrol";
import { type Family, Refusal } from "../call";
import { fromRule, refuseBeyondLimits } from "../rules";

/**
 * Counts the entries and tests each for 48 characters of 0 or 1; the keys themselves are not
 * compared.
 */
export const isWeek = (week: WanSchedule): boolean =>
  Object.values(week).length === 7 && Object.values(week).every((day) => /^[01]{48}$/.test(day));

export const parentalcontrol: Family = {
  "/parentalcontrol/GetParentalControlSettings": ({ settings }) => settings.parentalControl,
  "/parentalcontrol/SetParentalControlSettings": ({ settings: { parentalControl } }, request) => {
    const { isParentalControlEnabled, rules } = request;
    refuseBeyondLimits(rules.map(fromRule), parentalControl);
    if (!rules.every(({ wanSchedule }) => isWeek(wanSchedule))) throw new Refusal("ErrorInvalidWANSchedule");
    // Comes after both checks, so a refused request changes nothing; other fields of the settings
    // stay.
    Object.assign(parentalControl, { isParentalControlEnabled, rules });
  },
};
