import { VrexClient } from "./client";

export { type Failure, isFailure } from "../../vrex-js/failure";
export type { Answer, RequestOptions, SendSettings } from "./contract";

/** The app's client for the router in use. */
export const vrex = new VrexClient();
