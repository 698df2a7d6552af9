/**
 * The moment that a router time text names ("2026-10-02T18:30:00-0700"). Not every web view reads an offset
 * without its colon.
 */
export const routerTimeToDate = (text: string): Date =>
  new Date(text.replace(/([+-]\d{2})(\d{2})$/, "$1:$2"));

/** A date whose local fields show the router's wall clock. A time text without an offset is read as local time. */
export const routerTimeToLocalShiftedDate = (text: string): Date =>
  new Date(text.replace(/(?:[+-]\d{2}:?\d{2}|Z)$/, ""));

/** A duration for reports and logs: "2m 5s" */
export function msToReadableTime(milliseconds: number): string {
  const seconds = Math.round(milliseconds / 1000);
  return seconds < 60 ? `${seconds}s` : `${Math.floor(seconds / 60)}m ${seconds % 60}s`;
}
