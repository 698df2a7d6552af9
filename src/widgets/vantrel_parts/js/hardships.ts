import { t, useTable } from "../../../runtime/text/translate";

/** What a layout must bear. */
export const hardships = { isRightToLeft: false, isLong: false, isHostile: false };

export type Hardship = keyof typeof hardships;

const filler = "wie es in anderen Sprachen eben so ist, wo alles etwas mehr Platz braucht als im Englischen";

/** A language in which every text is 40 % longer */
const longer = (english: string) =>
  english && `${english} ${filler.slice(0, Math.ceil(english.length * 0.4))}`;

export function toggle(hardship: Hardship): void {
  hardships[hardship] = !hardships[hardship];
  const root = document.documentElement;
  root.classList.toggle("rightToLeft", hardships.isRightToLeft);
  root.dir = hardships.isRightToLeft ? "rtl" : "ltr";
  useTable(hardships.isLong ? longer : undefined);
}

/** A text of this page. Translators need not see it, so it is not called `t`. */
export const say = (english: string): string => t(english);

/** A name as somebody outside chose it. */
export const named = (name: string): string =>
  hardships.isHostile ? `<img src=x onerror=alert(1)> "${name}" & Unbroken-${"Name".repeat(12)}` : name;
