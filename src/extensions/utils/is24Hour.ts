import { twentyFourHour } from "../../plugins/twenty-four-hour";
import type { Application } from "../../runtime/application";
import { local } from "../../runtime/store";
import { addUtilities } from "./utilities";

declare module "./utilities" {
  interface Utilities {
    is24Hour: typeof clockFormat;
  }
}

const key = "is24Hour";

const clockFormat = {
  /** Asks the phone anew; a phone that does not say counts as a 12-hour one. */
  async getSettings(): Promise<void> {
    local.set(key, (await twentyFourHour.is24Hour()) === true);
  },
  isUsing24Hour: (): boolean => local.get(key) === "true",
};

export const is24Hour = {
  initialize: (app: Application): void => addUtilities(app, { is24Hour: clockFormat }),
};
