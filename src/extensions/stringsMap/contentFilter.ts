import { text } from "../../runtime/text/translate";

export const bastionCategoryGroupNames = {
  "Culture/Education": text("Culture/Education"),
  "Leisure/Entertainment": text("Leisure/Entertainment"),
};

/** The presets by name */
export const bastionFilters = {
  Off: text("Off"),
  Child: text("Child"),
  "Pre-Teen": text("Pre-Teen"),
  Teen: text("Teen"),
  Adult: text("Adult"),
};
