import { vrex } from "../../corvex-lib/corvex-vrex";
import type { ActionPath } from "../../corvex-lib/corvex-vrex/actions";
import type { Answer, TransactionAnswer } from "../../corvex-lib/corvex-vrex/contract";
import { Emitter } from "../../runtime/emitter";
import { reportFailure } from "../../runtime/failures";
import { type Failure, failureOf, isFailure, malformed, malformedAnswer } from "../../vrex-js/failure";
import { ErrorHandler } from "../errorHandler/errorHandler";
import { isOwnRefusal } from "../errorHandler/reactions";
import type { RunMember, TransactionRun } from "../errorHandler/repair";
import { leaveBreadcrumb, tolerant } from "./requests";
import type { ReadStamp } from "./saveHistory";

/** A model or a collection, as a transaction needs it. */
export interface Member extends RunMember {
  readonly writeAction: string;
  /** Whether it was read from the current router in this run of the app. */
  readonly isRead: boolean;
  stampRead(): ReadStamp;
  receive(answer: Answer, stamp: ReadStamp): void;
  repair(): Promise<unknown>;
  deleteCache(): void;
}

/** Reads many models and collections with one request to the router, and hands each its part of the answer. */
export class Transaction extends Emitter {
  readonly type = "transaction";
  readonly vrex = vrex;
  /** The members, or a function that lists them for each run */
  modelArray: readonly Member[] | (() => readonly Member[]) = [];
  /** Members that the router answers only outside of a transaction */
  dontTransactArray: readonly Member[] = [];
  /** A run goes on without a member that the router refuses twice. */
  canDoWithout = false;
  readonly errorHandler = new ErrorHandler({ source: this });
  readonly #leftOut = new Set<Member>();
  /** A member is repaired once. */
  readonly #repairs = new Map<Member, Promise<Repair>>();
  #runs = 0;
  #asking = 0;

  protected constructor() {
    super();
  }

  initialize(options: { modelArray?: readonly Member[]; dontTransactArray?: readonly Member[] } = {}): void {
    Object.assign(this, options);
  }

  /** A run is under way. */
  get fetching(): boolean {
    return this.#asking > 0;
  }

  /** Reads all members. A member that makes the transaction fail is repaired or left out, and the run is repeated. */
  fetch(): Promise<TransactionAnswer> {
    return tolerant(this.#run());
  }

  /** The next read goes to the router. */
  deleteCache(): void {
    for (const member of this.#members()) member.deleteCache();
  }

  #members(): readonly Member[] {
    const { modelArray } = this;
    const members = typeof modelArray === "function" ? modelArray() : modelArray;
    return members.filter((member) => !this.#leftOut.has(member));
  }

  async #run(members = this.#members(), refusedBefore: readonly Member[] = []): Promise<TransactionAnswer> {
    const run = ++this.#runs;
    const alone = members.filter(({ readAction }) => this.#isSentAlone(readAction));
    const together = members.filter((member) => !alone.includes(member));
    const inOrder = [...together, ...alone];
    const stamps = inOrder.map((member) => member.stampRead());
    let answer: TransactionAnswer;
    try {
      answer = await this.#ask(together, alone);
    } catch (error) {
      // Repeat without the broken members. Their own screens read them again and report the failure.
      const refused = this.canDoWithout ? refusedMembers(failureOf(error), together) : [];
      const isRefusedAgain = (member: Member) => refused.includes(member) && refusedBefore.includes(member);
      const broken = [...malformedMembers(error, inOrder), ...refused.filter(isRefusedAgain)];
      if (broken.length + refused.length > 0) {
        const others = members.filter((member) => !broken.includes(member));
        return this.#run(others, [...refusedBefore, ...refused]);
      }
      return this.#recover(failureOf(error), { members: together, ...this.#remedies(run) });
    }
    for (const [index, part] of answer.responses.entries()) {
      const member = inOrder[index];
      const stamp = stamps[index];
      if (member && stamp !== undefined) receive(member, part, stamp);
    }
    this.emit("complete", this);
    this.emit("request", this, answer);
    this.emit("collectionSync", this, answer);
    return answer;
  }

  /** Passes a failure to the error handler, which may repair a member and repeat the run. */
  async #recover(failure: Failure, run: TransactionRun): Promise<TransactionAnswer> {
    const repeated = this.errorHandler.receive(failure, this, { source: "transaction", run });
    leaveBreadcrumb(failure);
    const answer = await repeated;
    if (answer) return answer as TransactionAnswer;
    this.emit("error", failure, this, "GET");
    throw failure;
  }

  async #ask(together: readonly Member[], alone: readonly Member[]): Promise<TransactionAnswer> {
    this.#asking++;
    this.emit("fetching", this);
    try {
      const { responses, fromCache } = await this.#askTogether(together);
      const all = responses.map((answer) => (fromCache ? { ...answer, fromCache } : answer));
      for (const { readAction } of alone) all.push(await askAlone(readAction as ActionPath, all));
      return { result: "OK", responses: all };
    } finally {
      this.#asking--;
    }
  }

  async #askTogether(members: readonly Member[]): Promise<TransactionAnswer> {
    if (members.length === 0) return { result: "OK", responses: [] };
    const transaction = vrex.transaction();
    for (const { readAction } of members) transaction.add(readAction as ActionPath);
    return transaction.send();
  }

  #isSentAlone(readAction: string): boolean {
    return this.dontTransactArray.some((member) => member.readAction === readAction);
  }

  /** What the error handler can do about a member that failed in a run. */
  #remedies(run: number): Omit<TransactionRun, "members"> {
    return {
      repair: async (broken) => {
        const member = broken as Member;
        const repair = this.#repairs.get(member) ?? this.#repair(member);
        const { isRepaired, lastRunBefore } = await repair;
        // A run that overlapped the repair has seen the old fault. A later one shows that the repair did not help.
        const isMended = isRepaired && run <= lastRunBefore;
        if (!isMended) this.#leftOut.add(member);
        return isMended;
      },
      leaveOut: (member) => this.#leftOut.add(member as Member),
      repeat: () => this.#run(),
    };
  }

  #repair(member: Member): Promise<Repair> {
    const isRepairable = member.isRead && member.writeAction !== "";
    const ended = (isRepaired: boolean) => () => ({ isRepaired, lastRunBefore: this.#runs });
    const repair = (isRepairable ? member.repair() : Promise.reject()).then(ended(true), ended(false));
    this.#repairs.set(member, repair);
    return repair;
  }
}

interface Repair {
  isRepaired: boolean;
  /** Number of the last run that began before the repair ended */
  lastRunBefore: number;
}

/** A malformed answer fails as it would inside the transaction, after the answers before it. */
async function askAlone(action: ActionPath, before: readonly Answer[]): Promise<Answer> {
  try {
    return await vrex.send(action);
  } catch (error) {
    if (!isFailure(error) || error.result !== malformedAnswer) throw error;
    throw malformed({
      responses: [...before.map(({ result }) => ({ result })), { result: malformedAnswer }],
    });
  }
}

/** The members whose answers had the wrong shape */
const malformedMembers = (error: unknown, members: readonly Member[]): Member[] =>
  members.filter((_, index) => isFailure(error) && error.responses?.[index]?.result === malformedAnswer);

const refusedMembers = (failure: Failure, members: readonly Member[]): Member[] =>
  isOwnRefusal(failure)
    ? members.filter((_, index) => (failure.responses?.[index]?.result ?? "OK") !== "OK")
    : [];

/** A member that throws on its answer must not keep the others from getting theirs. */
function receive(member: Member, answer: Answer, stamp: ReadStamp): void {
  try {
    member.receive(answer, stamp);
  } catch (error) {
    reportFailure(`the answer of ${member.readAction} could not be taken`, error);
  }
}
