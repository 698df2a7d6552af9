import { formatLocale } from "../../../runtime/text/formats";

const formatter = (options: Intl.DateTimeFormatOptions) => new Intl.DateTimeFormat(formatLocale(), options);

/** The day that a date-time text names, whatever the phone's zone. Empty for anything else. */
export function getDisplayDate(dateTime: string): string {
  const day = Date.parse(dateTime.slice(0, 10));
  return Number.isNaN(day) ? "" : formatter({ dateStyle: "long", timeZone: "UTC" }).format(day);
}

/** Writes date and time in the phone's zone. Formatters are slow to make, so a log keeps the result. */
export function logDateFormat(uses24Hours: boolean): (milliseconds: number) => string {
  const date = formatter({ dateStyle: "long" });
  const time = uses24Hours
    ? new Intl.DateTimeFormat("en-US", { hour: "2-digit", minute: "2-digit", hourCycle: "h23" })
    : formatter({ timeStyle: "short" });
  return (milliseconds) => {
    const moment = new Date(milliseconds);
    return Number.isNaN(moment.getTime()) ? "" : `${date.format(moment)} | ${time.format(moment)}`;
  };
}
