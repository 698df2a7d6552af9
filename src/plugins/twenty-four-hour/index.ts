import { pluginOr } from "../shell";
import { webTwentyFourHour } from "./web";

export type * from "./definitions";

export const twentyFourHour = pluginOr("TwentyFourHourSetting", webTwentyFourHour);
