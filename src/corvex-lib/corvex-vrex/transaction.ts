/*
 * Gathers actions under their full names and hands them to a client as one request. `add` returns
 * the transaction itself, so calls can be chained up to `send`.
 */
import { type ActionPath, baseUrl, type RequestOf, type TransactionMember, transactionPath } from "./actions";
import type { RequestOptions, SendSettings, TransactionAnswer } from "./contract";

interface Sender {
  send(action: string, request: unknown, options?: RequestOptions, settings?: SendSettings): Promise<unknown>;
}

/** Several actions that the router carries out in one request, in the order in which they were added. */
export class Transaction {
  readonly members: TransactionMember[] = [];
  readonly #client: Sender;

  constructor(client: Sender) {
    this.#client = client;
  }

  add<Path extends ActionPath>(action: Path, ...[request]: [request?: RequestOf<Path>]): this {
    // An action without a request is sent with an empty record.
    this.members.push({ action: baseUrl + action, request: request ?? {} });
    return this;
  }

  send(options?: RequestOptions, settings?: SendSettings): Promise<TransactionAnswer> {
    // `members` is not emptied, so a second `send` carries every action again.
    const answer = this.#client.send(transactionPath, this.members, options, settings);
    return answer as Promise<TransactionAnswer>;
  }
}
