import { vrex } from "../../corvex-lib/corvex-vrex";
import type { Answer, RequestOptions, SendSettings } from "../../corvex-lib/corvex-vrex/contract";
import type { SetOptions } from "../../runtime/mvc/model";
import { type Container, isRecord } from "../../runtime/paths";
import type { Schema } from "../../runtime/schema";
import type { CloudSettings } from "../../vrex-js/cloud-rest/client";
import { type Failure, failureOf } from "../../vrex-js/failure";
import { ErrorHandler } from "../errorHandler/errorHandler";
import type { ErrorTable } from "../errorHandler/errorTable";
import { storeModel } from "./cloudCache";
import { DraftModel } from "./draftModel";
import {
  type Command,
  currentRouter,
  declared,
  isOfThisRun,
  leaveBreadcrumb,
  type Outgoing,
  send,
  tolerant,
} from "./requests";
import { type ReadStamp, SaveHistory } from "./saveHistory";
import { fixDataType, outputOf } from "./wireTypes";

export interface FetchOptions {
  /** Options for the router client, for this request */
  vrex?: RequestOptions;
  /** False: a cloud answer is not stored. */
  cache?: boolean;
  success?: (model: unknown, answer: unknown, options: FetchOptions) => void;
  /** The caller handles a failure; no message is shown. */
  isQuiet?: boolean;
}

export type Request = Pick<Outgoing, "command" | "method" | "body">;

/** A model that is read from the router or from the cloud. */
export class RemoteModel<
  Form extends object = Container,
  Wire extends object = Form,
> extends DraftModel<Form> {
  readonly type = "model";
  readonly vrex = vrex;
  getCommand?: Command;
  getUrl?: Command;
  isCloud = false;
  /** Checks the answer to a cloud read. A router's answers are checked by the schemas of their actions. */
  schema?: Schema;
  sendSettings: SendSettings & CloudSettings = {};
  /** Paths of numbers that the model holds as texts */
  toInteger: readonly string[] = [];
  /** The id under which a cloud answer is stored in the database */
  cache?: { id: string } | false;
  errorHandlerConfig: ErrorTable = {};
  /** The screen tells the user of a failure. */
  hasCustomErrorHandler = false;
  /** Returning false rejects the answer. */
  validateResponse?: (answer: unknown) => boolean;

  protected readonly history = new SaveHistory();
  /** What was set since the last read, save or undo, by path */
  protected readonly chosen = new Set<string>();
  #readFrom: string | undefined;
  /** Names of the attributes that the last answer brought */
  #answered: (keyof Form & string)[] = [];
  #errorHandler: ErrorHandler | undefined;

  get errorHandler(): ErrorHandler {
    this.#errorHandler ??= new ErrorHandler({ source: this });
    return this.#errorHandler;
  }

  /** The model that holds what the router said: this one, or a draft's source. */
  protected get shared(): this {
    return this.source ?? this;
  }

  /** The action or path that reads the model; empty when a function does. */
  get readAction(): string {
    const command = this.getCommand ?? this.getUrl;
    return typeof command === "string" ? command : "";
  }

  /** Whether the attributes were read from the current router in this run of the app. */
  get isRead(): boolean {
    return this.source?.isRead ?? this.#readFrom === currentRouter();
  }

  get canFetch(): boolean {
    return (this.getCommand ?? this.getUrl) !== undefined;
  }

  /** There is something to show, perhaps from an earlier run. */
  get isKnown(): boolean {
    return this.originalState !== undefined;
  }

  /** Nothing was changed since the undo point. */
  get isUntouched(): boolean {
    return this.attributes === this.originalState;
  }

  /** Marks the attributes as stale, so that the next save reads first. */
  protected forgetRead(): void {
    this.#readFrom = undefined;
  }

  isServiceSupported(service: string): boolean {
    return vrex.isServiceSupported(service);
  }

  /** The next read goes to the router. */
  deleteCache(action = this.readAction): void {
    if (action && !this.isCloud) vrex.cache.clear(action);
  }

  override setAt(path: string, value: unknown, options?: SetOptions): this {
    this.chosen.add(path);
    return super.setAt(path, value, options);
  }

  protected override setAll(attributes: Partial<Form>, options?: SetOptions): this {
    for (const name of Object.keys(attributes)) this.chosen.add(name);
    return super.setAll(attributes, options);
  }

  override preserveState(): void {
    super.preserveState();
    this.chosen.clear();
  }

  /** A draft has its source read. */
  fetch(options: FetchOptions = {}): Promise<Answer<Wire>> {
    return this.source?.fetch(options) ?? tolerant(this.#fetch(options));
  }

  /** The plain read, past any `fetch` that a subclass defines. */
  getStatus(options: FetchOptions = {}): Promise<Answer<Wire>> {
    return tolerant(this.shared.#fetch(options));
  }

  /** Reads past the cache. The caller deals with a failure. */
  async reread(): Promise<void> {
    this.deleteCache();
    await this.fetch({ isQuiet: true });
  }

  async #fetch(options: FetchOptions): Promise<Answer<Wire>> {
    const stamp = this.history.stampRead();
    const answer = await this.ask(options);
    const isCurrent = this.history.isCurrent(stamp);
    if (isCurrent) this.take(answer);
    if (this.validateResponse?.(answer) ?? true) {
      options.success?.(this, answer, options);
      if (isCurrent) this.preserveState();
      this.emit("sync", this, answer, options);
    } else this.emit("syncError", this, answer, options);
    if (this.isCloud && this.cache && options.cache !== false) void storeModel(this.cache.id, answer);
    return answer;
  }

  protected async ask(options: FetchOptions): Promise<Answer<Wire>> {
    const command = declared(this.getCommand ?? this.getUrl, "getDeviceState");
    return this.sync({ command, method: "GET", body: {} }, options);
  }

  /** Call when a transaction with this member is sent; `receive` takes the stamp. */
  stampRead(): ReadStamp {
    return this.history.stampRead();
  }

  /** Applies this model's part of a transaction's answer, unless a save has made it stale. */
  receive(answer: Answer, stamp: ReadStamp): void {
    if (this.history.isCurrent(stamp)) {
      this.take(answer);
      this.preserveState();
    }
    this.emit("complete", this);
  }

  /** Applies a record of a collection's answer, and counts as unchanged afterwards. */
  load(record: object): void {
    this.#apply(this.parse({ result: "OK", output: record as Wire }) ?? {});
    this.preserveState();
    this.clearChanged();
  }

  protected take(answer: unknown): void {
    const attributes = this.parse(answer as Answer<Wire>);
    if (!isRecord(attributes)) return;
    this.#apply(attributes as Partial<Form>);
    this.#readFrom = isOfThisRun(this.readAction, answer) ? currentRouter() : undefined;
  }

  /** Attributes that the previous answer had and this one lacks are removed. */
  #apply(attributes: Partial<Form>): void {
    const defaults: Partial<Form> = this.defaults?.() ?? {};
    const gone = this.#answered.filter((name) => !(name in attributes));
    const old = gone.filter((name) => name in defaults).map((name) => [name, defaults[name]]);
    this.setAll({ ...Object.fromEntries(old), ...attributes });
    for (const name of gone) if (!(name in defaults)) this.unset(name);
    this.#answered = Object.keys(attributes) as (keyof Form & string)[];
    this.chosen.clear();
  }

  /** The attributes that an answer brings; nothing when it brings none. */
  parse(answer: Answer<Wire>): Partial<Form> | undefined {
    const output = outputOf(answer);
    return isRecord(output) ? (this.fixDataType(output, "string") as Partial<Form>) : undefined;
  }

  /** "integer" for the wire, "string" for the form. */
  fixDataType<T>(record: T, type: "integer" | "string"): T {
    return fixDataType(record, this.toInteger, type);
  }

  /** Every request of the model goes through here. */
  protected async sync(request: Request, options: FetchOptions): Promise<Answer<Wire>> {
    const outgoing: Outgoing = { ...request, options: options.vrex, settings: this.sendSettings };
    this.#errorHandler?.clear();
    this.shared.emit("request", this.shared, undefined, options);
    try {
      return (await send(this, outgoing)) as Answer<Wire>;
    } catch (failure) {
      this.#fail(failureOf(failure), request, options);
      throw failure;
    }
  }

  #fail(failure: Failure, { command, method }: Request, options: FetchOptions): void {
    this.shared.emit("error", failure, this.shared, method, options);
    leaveBreadcrumb(failure);
    if (this.hasCustomErrorHandler || options.isQuiet) return;
    const url = typeof command === "string" ? command : "";
    this.errorHandler.receive(failure, this, { url, method });
  }
}
