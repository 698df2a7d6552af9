import type { ScheduleBlock, SchedulerEvent } from "../../corvex-lib/corvex-util/schedule";
import { local } from "../../runtime/store";
import { t, text } from "../../runtime/text/translate";

export const weekDayStrings = [
  ...[text("Sun"), text("Mon"), text("Tues"), text("Wed")],
  ...[text("Thurs"), text("Fri"), text("Sat")],
];

const dayTimeStrings = [
  ...[text("12:00 am"), text("12:30 am"), text("1:00 am"), text("1:30 am")],
  ...[text("2:00 am"), text("2:30 am"), text("3:00 am"), text("3:30 am")],
  ...[text("4:00 am"), text("4:30 am"), text("5:00 am"), text("5:30 am")],
  ...[text("6:00 am"), text("6:30 am"), text("7:00 am"), text("7:30 am")],
  ...[text("8:00 am"), text("8:30 am"), text("9:00 am"), text("9:30 am")],
  ...[text("10:00 am"), text("10:30 am"), text("11:00 am"), text("11:30 am")],
  ...[text("12:00 pm"), text("12:30 pm"), text("1:00 pm"), text("1:30 pm")],
  ...[text("2:00 pm"), text("2:30 pm"), text("3:00 pm"), text("3:30 pm")],
  ...[text("4:00 pm"), text("4:30 pm"), text("5:00 pm"), text("5:30 pm")],
  ...[text("6:00 pm"), text("6:30 pm"), text("7:00 pm"), text("7:30 pm")],
  ...[text("8:00 pm"), text("8:30 pm"), text("9:00 pm"), text("9:30 pm")],
  ...[text("10:00 pm"), text("10:30 pm"), text("11:00 pm"), text("11:30 pm")],
];

/** Half hours of a day are counted from midnight: 15 is 7:30. */
const convertHourToHourWithMinutes = (hour: number, isHalfPast: boolean | number): number =>
  hour * 2 + (Number(isHalfPast) > 0 ? 1 : 0);
const convertHourWithMinutesToHours = (halfHour: number): number => Math.floor(halfHour / 2);

export const getDayTimeStrings24Hour = (halfHour: number): string | undefined =>
  halfHour >= 0 && halfHour < 48
    ? `${convertHourWithMinutesToHours(halfHour)}:${halfHour % 2 ? "30" : "00"}`
    : undefined;

const is24Hour = () => local.get("is24Hour") === "true";

/** A half hour as the phone shows times. Those of the next day, from 48 on, begin at midnight again. */
export const halfHourText = (halfHour: number): string =>
  (is24Hour() && getDayTimeStrings24Hour(halfHour % 48)) || t(dayTimeStrings[halfHour % 48] ?? "");

const convertHourToTime = (hour: number, minutes: number): string =>
  halfHourText(convertHourToHourWithMinutes(hour, minutes));

/** The hour of a time as the phone shows it; undefined for any other text. */
export function convertTimeToHour(time: string): number | undefined {
  const halfHour = dayTimeStrings.findIndex((_, index) => halfHourText(index) === time);
  return halfHour < 0 ? undefined : convertHourWithMinutesToHours(halfHour);
}

/** When a blocked stretch begins or ends; the day is empty when the time alone is clear. */
export const getBlockString = (block: ScheduleBlock): { day: string; time: string } => ({
  day: block.dayOfWeekShown ? t(weekDayStrings[block.day] ?? "") : "",
  time: convertHourToTime(block.hour, block.minutes),
});

/**
 * What a tile says of the Wi-Fi's schedule: the stretch that begins today, if any. While the Wi-Fi is off it is the
 * moment at which that ends, for the tile's own sentence.
 */
export function getTodayScheduleText(event: SchedulerEvent): string | { day: string; time: string } {
  const { isCurrentlyBlocked, currentDay, startBlock, endBlock } = event;
  const end = endBlock ? getBlockString(endBlock) : { day: "", time: "" };
  if (isCurrentlyBlocked) return end;
  if (!startBlock || startBlock.day !== currentDay || startBlock.hourOffset >= 24) return "";
  const start = getBlockString(startBlock);
  const values = { startDay: start.day, startTime: start.time, endDay: end.day, endTime: end.time };
  if (start.day && end.day) return t("Off {startDay} {startTime} - {endDay} {endTime}", values);
  if (start.day) return t("Off {startDay} {startTime} - {endTime}", values);
  if (end.day) return t("Off {startTime} - {endDay} {endTime}", values);
  return t("Off {startTime} - {endTime}", values);
}
