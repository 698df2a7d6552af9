import { Emitter } from "./emitter";

/**
 * The application-wide events. Whoever introduces one says so in its own file:
 * `declare module "../runtime/globalEvent" { interface GlobalEvents { login: [] } }`
 */
export interface GlobalEvents {}

/** Carries all traffic between screens and services that do not know each other. */
export const globalEvent = new Emitter<GlobalEvents>();
