import { decimalText } from "../../runtime/text/formats";

/** The number to show for a bandwidth in kilobits per second, in megabits or, from 1000 of them, in gigabits. */
export function KbToMb(kilobits: number, unit?: "mb" | "gb"): string {
  const megabits = kilobits / 1000;
  if (unit !== "gb" && (unit === "mb" || megabits <= 999)) return megabits.toFixed(megabits > 9 ? 0 : 1);
  const gigabits = megabits / 1000;
  return gigabits.toFixed(gigabits > 9 ? 0 : megabits < 100 ? 2 : 1);
}

/** The same number as the app's language writes it */
export function speedText(kilobits: number, unit: "mb" | "gb"): string {
  const number = KbToMb(kilobits, unit);
  return decimalText(Number(number), number.split(".")[1]?.length ?? 0);
}

export const minutesElapsed = (since: string | number | Date): number =>
  (Date.now() - new Date(since).getTime()) / 60_000;

/** Upper case before lower case */
export const sortStringsAsc = (a: string, b: string): number => (a < b ? -1 : a > b ? 1 : 0);

export const isRtlLanguage = (): boolean => document.documentElement.classList.contains("rightToLeft");

/** Minutes west of UTC in the phone's zone, at the start of each month of this year */
export function monthlyOffsets(): number[] {
  const year = new Date().getFullYear();
  return Array.from({ length: 12 }, (_, month) => new Date(year, month, 1).getTimezoneOffset());
}

/** Whether the phone's zone has a summer time this year. */
export const isDSTSupported = (): boolean => new Set(monthlyOffsets()).size > 1;
