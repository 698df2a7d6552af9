import type { Answer, RequestOptions } from "../../corvex-lib/corvex-vrex/contract";
import { type Container, isEqual, isRecord, type Path, type PathValue, withPath } from "../../runtime/paths";
import { Failure } from "../../vrex-js/failure";
import { type FetchOptions, RemoteModel } from "./remoteModel";
import { type Command, declared, isCutOff, isUnanswered, leaveField, refuseSave, tolerant } from "./requests";

export interface SaveOptions extends FetchOptions {
  /** False: skip the validation. */
  validate?: boolean;
  /** The model shows the given values once they are saved. */
  wait?: boolean;
  /** Sends the given values alone. */
  patch?: boolean;
  /** Takes the values and checks them, and sends nothing. */
  preSave?: boolean;
}

/**
 * A model whose attributes live on the router or in the cloud. A subclass declares where, and how the values are
 * checked and shown. `Form` is what a form holds, `Wire` what the router answers: numbers in fields are texts.
 */
export class VantrelModel<Form extends object = Container, Wire extends object = Form> extends RemoteModel<
  Form,
  Wire
> {
  setCommand?: Command;
  setUrl?: Command;
  updateViaPut = false;
  isDeleteAction = false;
  /** The write holds only values that the user chose, so no read is needed first. */
  writesUnread = false;
  /** The write replaces a list that grows elsewhere too, so a draft is laid over a new read at each save. */
  readsBeforeSave = false;
  overrideVrexResult?: RequestOptions["overrideVrexResult"];

  /** The action or path that writes the model; empty when a function does. */
  get writeAction(): string {
    const command = this.setCommand ?? this.setUrl;
    return typeof command === "string" ? command : "";
  }

  /**
   * Takes the given values and writes the model, or only the named attributes. Rejects with the messages when a
   * value is not valid, else with the failure; the model then keeps what was typed.
   */
  save(names: readonly (keyof Form & string)[], options?: SaveOptions): Promise<Answer>;
  save(attributes?: Partial<Form> | null, options?: SaveOptions): Promise<Answer>;
  save<P extends Path<Form>>(path: P, value: PathValue<Form, P>, options?: SaveOptions): Promise<Answer>;
  save(target?: unknown, second?: unknown, third: SaveOptions = {}): Promise<Answer> {
    if (typeof target === "string") return tolerant(this.#save({ [target]: second }, third));
    const options = (second ?? {}) as SaveOptions;
    if (!Array.isArray(target)) return tolerant(this.#save((target ?? {}) as Container, options));
    return tolerant(this.#save({}, options, target));
  }

  preSave(attributes?: Partial<Form> | null, options?: SaveOptions): Promise<Answer> {
    return this.save(attributes, { ...options, preSave: true });
  }

  /** Writes the values last read back to the router, unchanged. */
  repair(): Promise<Answer> {
    if (!this.isUntouched) this.undo();
    return this.save(null, { isQuiet: true });
  }

  /** Some models are told their action or path after they are made. */
  override draft(): this {
    const draft = super.draft();
    for (const name of ["getCommand", "getUrl", "setCommand", "setUrl"] as const) {
      const command = this[name];
      if (typeof command === "string") draft[name] = command;
    }
    return draft;
  }

  /** Whether the router holds this draft's edits. If so, the save that lost its answer ends here. */
  async readBack(): Promise<boolean> {
    const { shared } = this;
    await shared.reread();
    this.rebase();
    if (!isEqual(this.#bodyOf(), shared.#bodyOf())) return false;
    this.undo();
    shared.emit("save", shared, { result: "OK", output: {} });
    return true;
  }

  async #save(given: Container, options: SaveOptions, names?: readonly string[]): Promise<Answer> {
    const { shared, source } = this;
    if (!options.wait) this.#give(given);
    const readsFirst = source && (this.#needsRead || this.readsBeforeSave) && !options.preSave;
    if (readsFirst) await source.reread().catch(refuseSave);
    this.rebase();
    if (options.validate !== false) this.#seenWith(given, () => this.#refuseInvalid());
    if (options.preSave) return { result: "OK", output: {} };
    const command = declared(this.setCommand ?? this.setUrl, "setDeviceState");

    let sent = this.attributes;
    const answer = await shared.history
      .during(async () => {
        if (!source && this.#holdsUnread(names)) await this.#readFirst();
        sent = this.attributes;
        const body = this.#seenWith(given, () => this.#bodyOf(options.patch ? Object.keys(given) : names));
        const method = this.isDeleteAction ? "DELETE" : this.updateViaPut ? "PUT" : "POST";
        return this.sync({ command, method, body }, this.#withOverride(options));
      })
      .catch((failure: unknown) => {
        if (isCutOff(failure)) this.commit(sent);
        if (isCutOff(failure) || isUnanswered(failure)) shared.forgetRead();
        throw failure;
      });

    this.commit(sent);
    if (options.wait) shared.#give(given);
    shared.preserveState();
    const attributes = shared.parse(answer);
    if (isRecord(attributes)) shared.set(attributes as Partial<Form>);
    shared.emit("save", shared, answer);
    if (!options.isQuiet) leaveField();
    options.success?.(shared, answer, options);
    shared.emit("sync", shared, answer, options);
    this.rebase();
    return answer;
  }

  /** Takes a copy of other settings that the rules look at. That is no change of the model. */
  protected keepCopy(name: keyof Form & string, copy: object): void {
    if (isEqual(this.attributes[name], copy)) return;
    const { isUntouched, originalState } = this;
    this.attributes = withPath(this.attributes, name, copy);
    this.originalState = isUntouched ? this.attributes : originalState && withPath(originalState, name, copy);
  }

  #give(given: Container): void {
    for (const [path, value] of Object.entries(given)) this.setAt(path, value);
  }

  /** Calls `look` with the given values temporarily in the model. */
  #seenWith<T>(given: Container, look: () => T): T {
    const shown = this.attributes;
    this.attributes = Object.entries(given).reduce((all, [path, value]) => withPath(all, path, value), shown);
    try {
      return look();
    } finally {
      this.attributes = shown;
    }
  }

  #refuseInvalid(): void {
    const messages = this.validate();
    if (!messages) return;
    this.emit("invalid", this, messages);
    throw new Failure("invalid", { messages });
  }

  /** The request body: the named attributes, or all of them if the wire form uses other names. */
  #bodyOf(names?: readonly string[]): object {
    const whole = this.toJSON() as Container;
    const isPart = names?.every((name) => name in whole);
    const body = isPart ? Object.fromEntries(names!.map((name) => [name, whole[name]])) : whole;
    return this.fixDataType(body, "integer");
  }

  #withOverride(options: SaveOptions): SaveOptions {
    const { overrideVrexResult } = this;
    return overrideVrexResult ? { ...options, vrex: { overrideVrexResult, ...options.vrex } } : options;
  }

  /** Defaults, or values from an earlier run, must not overwrite what the router holds. */
  get #needsRead(): boolean {
    return !(this.isRead || this.isCloud || this.writesUnread || this.readAction === "");
  }

  #holdsUnread(names: readonly string[] | undefined): boolean {
    if (!this.#needsRead) return false;
    return !(names ?? Object.keys(this.toJSON() as object)).every((name) => this.chosen.has(name));
  }

  /** Reads the router's current values, and applies the local changes to them. */
  async #readFirst(): Promise<void> {
    const chosen = [...this.chosen].filter((path) => this.has(path));
    const values = chosen.map((path) => [path, this.getAt(path)] as const);
    this.take(await this.ask({ vrex: { noCaching: true } }));
    this.preserveState();
    this.#give(Object.fromEntries(values));
  }
}
