import { text } from "../../runtime/text/translate";

/** The presets by name */
export const bastionFilters = {
  Off: text("Off"),
  Child: text("Child"),
  "Pre-Teen": text("Pre-Teen"),
  Teen: text("Teen"),
  Adult: text("Adult"),
};
