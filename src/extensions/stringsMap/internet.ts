import { text } from "../../runtime/text/translate";

export { IPv6WANType, wanType } from "../models/connectionTypes";

/** Whether a value is the router's choice or the user's */
export const mut = { auto: text("Auto"), manual: text("Manual") };
