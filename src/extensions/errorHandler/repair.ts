import { services } from "../services";

/** The members of one run of a transaction, in the order of their answers, and what can be done about one. */
export interface TransactionRun {
  members: readonly RunMember[];
  /** Writes what was read of the member back, once. False: it is left out of later runs. */
  repair(member: RunMember): Promise<boolean>;
  leaveOut(member: RunMember): void;
  /** Runs the transaction again. */
  repeat(): Promise<unknown>;
}

export interface RunMember {
  readonly readAction: string;
  has?(path: string): boolean;
}

/** Why a router's answer to one member breaks the whole transaction. */
export interface Mark {
  /** "nil" and "wan" are broken settings; the other two say that the router cannot answer at all. */
  type: "nil" | "wan" | "unknownAction" | "unsupported";
  /** Of the text, and so of the member's answer */
  position: number;
  text: string;
}

/** Broken settings on the router: it answers again once they are written anew. */
function markOf(text: string, position: number, isTransaction: boolean): Mark | undefined {
  if (isTransaction && /qos/i.test(text)) return { type: "nil", position, text };
  if (/["\s]nil[)"\s]/i.test(text)) return { type: "nil", position, text };
  if (/unexpected number of arguments/i.test(text)) return { type: "nil", position, text };
  if (text.includes('wanSchedule" failed')) return { type: "wan", position, text };
  if (/bad argument/i.test(text)) return { type: isTransaction ? "wan" : "nil", position, text };
  if (/Unknown action URI/i.test(text)) return { type: "unknownAction", position, text };
  if (isTransaction && text.includes("ErrorUnknownAction")) return { type: "unsupported", position, text };
  return undefined;
}

/** The mark that is to be acted on: of each type the last one counts. */
export function findMark(errors: readonly string[], isTransaction: boolean): Mark | undefined {
  const marks = errors.flatMap((text, position) => markOf(text, position, isTransaction) ?? []);
  const last = (type: Mark["type"]) => marks.findLast((mark) => mark.type === type);
  return last("nil") ?? last("wan") ?? last("unknownAction") ?? last("unsupported");
}

/** Mends the member that a mark stands for, or does without it, and runs the transaction again. */
export async function repairTransaction(
  { type, position, text }: Mark,
  run: TransactionRun,
): Promise<unknown> {
  const member = /qos/i.test(text)
    ? run.members.find((member) => member.has?.("isQoSEnabled"))
    : run.members[position];
  if (!member) return undefined;
  if (type === "unknownAction" || type === "unsupported") {
    run.leaveOut(member);
    return run.repeat();
  }
  const event = `${type.toUpperCase()}Error: ${member.readAction} :VREX Error: ${text}`;
  const { mintReport } = services();
  mintReport?.logEvent(event);
  if (await run.repair(member)) mintReport?.logEvent(`${event}:CLEANED`);
  return run.repeat();
}
