import { VrexClient } from "./client";

export { type Failure, type FailureKind, isFailure } from "../../vrex-js/failure";
export type { Answer, RequestOptions, Route, SendSettings, TransactionAnswer } from "./contract";
export type { Transaction } from "./transaction";

/** The app's client for the router in use. */
export const vrex = new VrexClient();
