/*
 * Ties the four levels that the user sees to the engine's finer scale of sensitivity. A level is
 * written as 8 * eighths, which gives 8, 32, 72 and 88. In the other direction levelOf takes the
 * first entry whose upTo is not exceeded, so the entries must stay in ascending order.
 */
import { markup, t } from "../../../../runtime/text/translate";

/** The four levels: the engine's sensitivity in steps of 8, and the highest value that still reads as this level */
export const levels = [
  {
    eighths: 1,
    upTo: 3,
    // A function, so that the texts are translated when a page asks for them and not once at
    // loading.
    texts: () => ({
      title: t("Low"),
      description: markup(
        "We'll report motion that is <b>large or intense</b> happening for at least <b>20 seconds</b>.",
      ),
      suggestion: t(
        "This setting is best for those in apartments, or those who want to exclude motion from large pets and robot vacuums.",
      ),
    }),
  },
  {
    eighths: 4,
    upTo: 8,
    // Stored eighths from 4 to 8 read as this level.
    texts: () => ({
      title: t("Medium"),
      description: markup(
        "We'll report motion that is <b>large or intense</b> happening for at least <b>15 seconds</b>.",
      ),
      suggestion: t("This setting is best for those who may want to exclude motion from large pets."),
    }),
  },
  {
    eighths: 9,
    upTo: 10,
    texts: () => ({
      title: t("High"),
      description: markup(
        "We'll report motion that is <b>moderate or greater</b> happening for at least <b>10 seconds</b>.",
      ),
      suggestion: t("This setting is best for those who may want to exclude motion from small pets."),
    }),
  },
  {
    eighths: 11,
    upTo: 12,
    // 13 eighths or more match no entry, and levelOf gives 0.
    texts: () => ({
      title: t("Extra High"),
      description: markup(
        "We'll report motion that is <b>any size</b> happening for at least <b>3 seconds</b>.",
      ),
      suggestion: t("This setting is best for those who want to include almost all motion."),
    }),
  },
] as const;

/** 1 to 4, or 0 for a value outside them */
export const levelOf = (eighths: number): number =>
  eighths > 0 ? levels.findIndex(({ upTo }) => eighths <= upTo) + 1 : 0;
