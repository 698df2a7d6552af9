import { Emitter } from "./emitter";

/**
 * The application-wide events. Declare a new one in the file that introduces it:
 * `declare module "../runtime/globalEvent" { interface GlobalEvents { login: [] } }`
 */
export interface GlobalEvents {}

/** The event bus between screens and services that do not import each other. */
export const globalEvent = new Emitter<GlobalEvents>();
