import { vrex } from "../../corvex-lib/corvex-vrex";
import type { Answer } from "../../corvex-lib/corvex-vrex/contract";
import { create } from "../../runtime/create";
import { Collection } from "../../runtime/mvc/collection";
import { type Container, isEqual, isRecord, readPath, shareUnchanged } from "../../runtime/paths";
import type { Schema } from "../../runtime/schema";
import { failureOf } from "../../vrex-js/failure";
import { ErrorHandler } from "../errorHandler/errorHandler";
import type { ErrorTable } from "../errorHandler/errorTable";
import { storeList } from "./cloudCache";
import { withEdits } from "./draft";
import { DraftList, recordOf } from "./draftList";
import {
  type Command,
  currentRouter,
  declared,
  isCutOff,
  isOfThisRun,
  isUnanswered,
  leaveBreadcrumb,
  leaveField,
  type Outgoing,
  refuseSave,
  send,
  tolerant,
} from "./requests";
import { type ReadStamp, SaveHistory } from "./saveHistory";
import type { VantrelModel } from "./vantrelModel";
import { outputOf } from "./wireTypes";

// biome-ignore lint/suspicious/noExplicitAny: whatever its members hold
export type AnyModel = VantrelModel<any, any>;

export interface CollectionOptions {
  /** False: a cloud answer is not stored. */
  cache?: boolean;
  success?: (collection: unknown, answer: unknown, options: CollectionOptions) => void;
  /** The caller handles a failure; no message is shown. */
  isQuiet?: boolean;
}

export interface CollectionSaveOptions extends CollectionOptions {
  /** Writes every member: needed where a write replaces the router's whole list. */
  forceSave?: boolean;
}

/**
 * A list that the router or the cloud gives as one answer. `Rest` is what the answer holds beside the list.
 */
export class VantrelCollection<
  M extends AnyModel = VantrelModel,
  Rest extends object = Container,
> extends Collection<M> {
  readonly type = "collection";
  readonly vrex = vrex;
  getCommand?: Command;
  getUrl?: Command;
  setUrl?: Command;
  /** Path of the list in the answer, and its name in a write */
  outputKey = "";
  isCloud = false;
  /** Checks the answer to a cloud read. A router's answers are checked by the schemas of their actions. */
  schema?: Schema;
  /** Cloud requests do not concern the current network. */
  omitNetworkId = false;
  /** A read updates known members and adds new ones, but removes none. */
  shouldUpdateInPlace = false;
  cache?: { id: string };
  errorHandlerConfig: ErrorTable = {};
  /** What the latest answer holds beside the list */
  defaults: Partial<Rest> = {};
  /** The collection's whole answer in the latest transaction */
  response?: Answer;
  /** Set on a draft: the collection that it was made from */
  source: this | undefined;

  readonly #history = new SaveHistory();
  readonly #drafts = new DraftList<M>();
  #isKnown = false;
  /** The list as the router sent it last */
  #known: readonly object[] = [];
  /** The members as they were after the last answer */
  #taken: readonly M[] = this.models;
  /** The member made from each record */
  readonly #members = new WeakMap<object, M>();
  #readFrom: string | undefined;
  #originalDefaults: Partial<Rest> | undefined;
  #errorHandler: ErrorHandler | undefined;

  get errorHandler(): ErrorHandler {
    this.#errorHandler ??= new ErrorHandler({ source: this });
    return this.#errorHandler;
  }

  get readAction(): string {
    const command = this.getCommand ?? this.getUrl;
    return typeof command === "string" ? command : "";
  }

  get writeAction(): string {
    return typeof this.setUrl === "string" ? this.setUrl : "";
  }

  /** Whether the list was read from the current router in this run of the app. */
  get isRead(): boolean {
    return this.source?.isRead ?? this.#readFrom === currentRouter();
  }

  get canFetch(): boolean {
    return (this.getCommand ?? this.getUrl) !== undefined;
  }

  /** There is something to show, perhaps from an earlier run. */
  get isKnown(): boolean {
    return this.#isKnown;
  }

  isServiceSupported(service: string): boolean {
    return vrex.isServiceSupported(service);
  }

  isValid(): boolean {
    return this.models.every((model) => model.isValid());
  }

  deleteCache(action = this.readAction): void {
    if (action && !this.isCloud) vrex.cache.clear(action);
  }

  /** The undo point of the answer's fields other than the list. */
  preserveState(): void {
    this.#originalDefaults = this.defaults;
  }

  undo(): void {
    this.defaults = this.#originalDefaults ?? this.defaults;
    if (!this.source) return;
    for (const member of this.#drafts.drafts) member.undo();
    this.#show(this.#drafts.drafts);
    this.rebase();
  }

  /** A second collection of the same class, whose members are drafts. Edit, add and remove members there. */
  draft(): this {
    const draft = create(this.constructor as { prototype: VantrelCollection<M, Rest> }) as this;
    draft.source = this;
    draft.preserveState();
    draft.rebase();
    return draft;
  }

  get hasEdits(): boolean {
    return (
      !isSameList(this.models, this.#drafts.drafts) ||
      this.models.some((member) => member.hasEdits) ||
      !isEqual(this.defaults, this.#originalDefaults)
    );
  }

  rebase(): void {
    const { source } = this;
    if (!source) return;
    this.defaults = withEdits(this.#originalDefaults, this.defaults, source.defaults);
    this.#originalDefaults = source.defaults;
    this.#show(this.#drafts.rebase(this.models, source.models));
  }

  commit(): void {
    const { source } = this;
    if (!source) return;
    this.rebase();
    for (const member of this.models) member.commit();
    source.defaults = this.defaults;
    source.#show(this.models.map((member) => member.source ?? source.#made(recordOf(member))));
    source.#known = source.models.map(recordOf);
    source.#taken = source.models;
    this.undo();
  }

  /** Whether the router holds this draft's edits. If so, the save that lost its answer ends here. */
  async readBack(): Promise<boolean> {
    const shared = this.source ?? this;
    await shared.reread();
    this.rebase();
    if (!isEqual(this.written(), shared.written())) return false;
    this.undo();
    shared.emit("saveComplete", shared);
    return true;
  }

  /** What a write carries, to compare a draft with its source */
  protected written(): unknown {
    return this.models.map((member) => JSON.stringify(recordOf(member))).sort();
  }

  #show(members: readonly M[]): void {
    if (!isSameList(members, this.models)) this.reset(members);
  }

  /** A draft has its source read. */
  fetch(options: CollectionOptions = {}): Promise<Answer> {
    return this.source?.fetch(options) ?? tolerant(this.#fetch(options));
  }

  /** Reads past the cache. The caller deals with a failure. */
  async reread(): Promise<void> {
    this.deleteCache();
    await this.fetch({ isQuiet: true });
  }

  async #fetch(options: CollectionOptions): Promise<Answer> {
    const stamp = this.stampRead();
    const answer = await this.#ask(options);
    if (this.#history.isCurrent(stamp)) this.#take(answer);
    if (!this.shouldUpdateInPlace) options.success?.(this, answer, options);
    this.#finish(answer, options);
    return answer;
  }

  /** Call when a transaction with this member is sent; `receive` takes the stamp. */
  stampRead(): ReadStamp {
    return this.#history.stampRead();
  }

  /** Applies this collection's part of a transaction's answer, unless a save has made it stale. */
  receive(answer: Answer, stamp: ReadStamp): void {
    if (this.#history.isCurrent(stamp)) this.#take(answer);
    if (this.outputKey) this.response = answer;
    this.emit("complete", this);
  }

  /** The members' records in an answer. The answer's other fields go to `defaults`. */
  parse(answer: Answer): readonly object[] {
    const output = this.isCloud ? answer : outputOf(answer);
    if (!isRecord(output)) return [];
    if (!this.outputKey) return [output];
    const { [this.outputKey]: _list, ...rest } = output;
    this.defaults = { ...this.defaults, ...(rest as Partial<Rest>) };
    return Object.values(readPath(output, this.outputKey) ?? {});
  }

  /** Writes the changed members, or all of them. A draft writes all. */
  save(options: CollectionSaveOptions = {}): Promise<Answer> {
    return tolerant(this.#save(options));
  }

  /** Writes the values last read back to the router, unchanged. */
  repair(): Promise<Answer> {
    if (!this.#isUntouched()) this.#restore();
    return this.save({ forceSave: true, isQuiet: true });
  }

  #restore(): void {
    if (this.shouldUpdateInPlace) this.#update(this.#known);
    else this.#replace(this.#known);
  }

  async #save(options: CollectionSaveOptions): Promise<Answer> {
    const command = declared(this.setUrl, "setDeviceState");
    const { source } = this;
    const shared = source ?? this;
    const needsRead = !this.isRead && !this.isCloud && this.readAction !== "";
    if (source && needsRead) await source.reread().catch(refuseSave);
    this.rebase();
    const answer = await shared.#history
      .during(async () => {
        if (!source && needsRead) await this.#readFirst();
        const members = this.models.filter((model) => source || options.forceSave || model.hasChanged());
        const body = { [this.outputKey]: members.map(recordOf) };
        return this.#sync({ command, method: "POST", body }, options);
      })
      .catch((failure: unknown) => {
        if (isCutOff(failure)) this.commit();
        if (isCutOff(failure) || isUnanswered(failure)) shared.#readFrom = undefined;
        throw failure;
      });
    this.commit();
    if (!options.isQuiet) leaveField();
    shared.emit("saveComplete", shared);
    options.success?.(shared, answer, options);
    shared.#finish(answer, options);
    return answer;
  }

  #finish(answer: Answer, options: CollectionOptions): void {
    if (this.isCloud && this.cache && options.cache !== false) {
      void storeList(this.cache.id, this.outputKey, this.toJSON() as unknown[]);
    }
    this.emit("collectionSync", this, answer, options);
    this.emit("sync", this, answer, options);
  }

  /** An unchanged list emits no event, so a poll without changes causes no redraw. */
  #take(answer: Answer): void {
    const known = this.#known;
    const records = this.#recognised(this.parse(answer));
    const isSame =
      records.length === known.length &&
      records.every((record, index) => record === known[index]) &&
      this.#isUntouched();
    this.#known = records;
    this.#isKnown = true;
    if (!isSame) this.#restore();
    this.#readFrom = isOfThisRun(this.readAction, answer) ? currentRouter() : undefined;
  }

  /** Reuses the known object for each unchanged record, even if its position has changed. */
  #recognised(records: readonly object[]): readonly object[] {
    const known = new Map(this.#known.map((record, index) => [this.#idOf(record) ?? index, record]));
    return records.map((record, index) => {
      const id = this.#idOf(record) ?? index;
      const before = known.get(id);
      known.delete(id);
      return shareUnchanged(before, record);
    });
  }

  /** Undefined while the list is empty: the name of the id attribute comes from a member. */
  #idOf(record: object): string | undefined {
    const id = readPath(record, this.at(0)?.idAttribute ?? "");
    return id === undefined ? undefined : String(id);
  }

  #isUntouched(): boolean {
    return this.models === this.#taken && this.models.every((model) => model.isUntouched);
  }

  #replace(records: readonly object[]): void {
    const members = records.map((record) => {
      const member = this.#members.get(record);
      return member?.isUntouched ? member : this.#made(record);
    });
    this.reset(members);
    this.#taken = this.models;
  }

  #update(records: readonly object[]): void {
    for (const record of records) {
      const known = this.get(this.#idOf(record));
      if (known) known.load(record);
      else this.add(this.#made(record));
    }
    this.#taken = this.models;
  }

  #made(record: object): M {
    const model = create(this.model as { prototype: AnyModel }) as M;
    model.load(record);
    this.#members.set(record, model);
    return model;
  }

  /** Reads the router's current list, and applies the local additions and removals to it. */
  async #readFirst(): Promise<void> {
    const before = this.#known;
    const mine = this.models.map(recordOf);
    this.#take(await this.#ask({}, true));
    const now = this.#known;
    const kept = now.filter((record) => !isIn(before, record) || isIn(mine, record));
    const added = mine.filter((record) => !isIn(before, record) && !isIn(now, record));
    this.#replace([...kept, ...added]);
  }

  #ask(options: CollectionOptions, noCaching = false): Promise<Answer> {
    const command = declared(this.getUrl ?? this.getCommand, "getDeviceState");
    return this.#sync({ command, method: "GET", body: {}, options: { noCaching } }, options);
  }

  /** Every request of the collection goes through here. */
  async #sync(outgoing: Outgoing, options: CollectionOptions): Promise<Answer> {
    this.errorHandler.clear();
    try {
      return (await send(this, { ...outgoing, settings: { omitNetworkId: this.omitNetworkId } })) as Answer;
    } catch (error) {
      const failure = failureOf(error);
      const shared = this.source ?? this;
      shared.emit("error", failure, shared);
      leaveBreadcrumb(failure);
      const { command, method } = outgoing;
      const url = typeof command === "string" ? command : "";
      if (!options.isQuiet) this.errorHandler.receive(failure, this, { url, method });
      throw failure;
    }
  }
}

const isIn = (list: readonly object[], record: object): boolean =>
  list.some((other) => shareUnchanged(other, record) === other);

const isSameList = (a: readonly unknown[], b: readonly unknown[]): boolean =>
  a.length === b.length && a.every((member, index) => member === b[index]);
