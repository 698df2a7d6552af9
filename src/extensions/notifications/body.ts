/*
 * Builds the notification objects in dependency order, with one Subscriptions instance shared by
 * Handling and OptIn.
 */
import type { Sandbox } from "../../runtime/sandbox";
import { Handling } from "./handling";
import { Inbox } from "./inbox";
import { OptIn } from "./optIn";
import { Registration } from "./registration";
import { Subscriptions } from "./subscriptions";

/** The lazily loaded parts of the notification service, wired together */
export function createBody(sandbox: Sandbox) {
  const subscriptions = new Subscriptions(sandbox);
  // Handling is not returned, so callers reach it through the inbox, which drops repeated arrivals
  // first.
  const inbox = new Inbox(sandbox, new Handling(sandbox, subscriptions));
  const registration = new Registration(sandbox, inbox);
  return { subscriptions, inbox, registration, optIn: new OptIn(sandbox, subscriptions) };
}
