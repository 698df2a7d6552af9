import * as v from "valibot";
import type { Sandbox } from "../../runtime/sandbox";
import { type Infer, oneOf } from "../../runtime/schema";

/** What the last code for a sign-in goes with */
const Ticket = v.object({
  username: v.string(),
  method: oneOf<"email" | "sms">(),
  verificationToken: v.string(),
});
type Ticket = Infer<typeof Ticket>;

const key = "codeTicket";
/** The cloud takes the code for 15 minutes. */
const lifetime = 14 * 60_000;

/** Whoever reads the code in another app may find this one ended: the next run still has to know what it goes with. */
export const keepTicket = ({ storage }: Sandbox, ticket: Ticket): void => storage.set(key, ticket, lifetime);

export const findTicket = ({ storage }: Sandbox, username: string): Promise<Ticket | undefined> =>
  storage.get(key, Ticket).then(
    (ticket) => (ticket.username === username ? ticket : undefined),
    () => undefined,
  );

export const forgetTicket = ({ storage }: Sandbox): void => storage.remove(key);
