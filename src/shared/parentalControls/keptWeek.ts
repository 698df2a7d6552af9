import { daySlots, weekDays, weekOf } from "../../corvex-lib/corvex-util/week";
import type { WanSchedule } from "../../corvex-lib/corvex-vrex/actions/parentalcontrol";

/** A week as a device property: its 336 half hours as bits, Sunday first, in Base64. Nothing for a malformed week. */
export function getBlockedDaysEncoded(week: Partial<WanSchedule>): string | undefined {
  const bits = weekDays.map((day) => week[day] ?? "").join("");
  if (!/^[01]{336}$/.test(bits)) return undefined;
  const bytes = (bits.match(/.{8}/g) ?? []).map((byte) => Number.parseInt(byte, 2));
  return btoa(String.fromCharCode(...bytes));
}

/** Nothing for a value that is not an encoded week. */
export function convertEncodedBlockedDaysToSchedule(encoded = ""): WanSchedule | undefined {
  if (!/^[A-Za-z\d+/]{56}$/.test(encoded)) return undefined;
  const bits = [...atob(encoded)].map((byte) => byte.charCodeAt(0).toString(2).padStart(8, "0")).join("");
  return weekOf((_, day) => bits.slice(day * daySlots, (day + 1) * daySlots));
}
