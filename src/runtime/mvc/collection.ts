/*
 * Keeps an ordered list of models and tells listeners when its membership or a member's attributes
 * change. Plain attributes become models on the way in, and each adopted model's `change` is
 * passed on until the model is released. Methods that alter the list hand a fresh array to one
 * private step, which sorts it, stores it and drops the id index. Events about membership go out
 * after that step, so listeners already see the new list.
 */
import { create } from "../create";
import { Emitter } from "../emitter";
import type { Container } from "../paths";
import { Model } from "./model";

// biome-ignore lint/suspicious/noExplicitAny: whatever its attributes are
type AnyModel = Model<any>;
type AttributesOf<M> = M extends Model<infer A> ? A : never;

/**
 * A list of models. It emits `add` and `remove` (model, collection), `reset` and `update` (collection), and
 * re-emits its models' events.
 */
export class Collection<M extends AnyModel = Model> extends Emitter {
  /** The class of the members. */
  model: { prototype: M } = Model as unknown as { prototype: M };
  /** Sorts the members when the list changes. */
  comparator?: (a: M, b: M) => number;
  models: readonly M[] = [];
  #byId: Map<string, M> | undefined;

  protected constructor() {
    super();
  }

  /**
   * Fields that a subclass declares, such as `model` and `comparator`, are set only after the base
   * constructor returns, so filling the list has to wait until here.
   */
  initialize(attributes: readonly AttributesOf<M>[] = []): void {
    if (attributes.length > 0) this.reset(attributes);
  }

  get length(): number {
    return this.models.length;
  }

  [Symbol.iterator](): IterableIterator<M> {
    return this.models[Symbol.iterator]();
  }

  at(index: number): M | undefined {
    return this.models.at(index);
  }

  get(id: string | undefined): M | undefined {
    if (id === undefined) return undefined;
    // Built on the first lookup after a change. Members without an id are left out, and of two
    // with the same id the later one is found.
    this.#byId ??= new Map(
      this.models.flatMap((model) => (model.id === undefined ? [] : [[model.id, model]])),
    );
    return this.#byId.get(id);
  }

  find(test: (model: M) => boolean): M | undefined {
    return this.models.find(test);
  }

  filter(test: (model: M) => boolean): M[] {
    return this.models.filter(test);
  }

  map<T>(change: (model: M, index: number) => T): T[] {
    return this.models.map(change);
  }

  /** Replaces the whole list, and emits only `reset`. */
  reset(members: readonly (M | AttributesOf<M>)[] = []): void {
    for (const model of this.models) this.#release(model);
    this.#keep(members.map((member) => this.#adopt(member)));
    this.emit("reset", this);
    this.emit("update", this);
  }

  add(member: M | AttributesOf<M>): M {
    const model = this.#adopt(member);
    if (this.models.includes(model)) return model;
    this.#keep([...this.models, model]);
    this.emit("add", model, this);
    this.emit("update", this);
    return model;
  }

  remove(member: M | string): void {
    const model = typeof member === "string" ? this.get(member) : member;
    if (!model || !this.models.includes(model)) return;
    this.#release(model);
    this.#keep(this.models.filter((kept) => kept !== model));
    this.emit("remove", model, this);
    this.emit("update", this);
  }

  /** Follows a new state of the list: known members are updated in place, new ones added, missing ones removed. */
  merge(list: readonly AttributesOf<M>[]): void {
    // With members 1 and 2 and a list of 2 and 3, member 2 is kept and set, 3 is added and 1
    // removed. The result follows the order of the given list unless a comparator sorts it.
    const next = list.map((attributes) => {
      // Built even for a known member, because the id is read through the model's own
      // `idAttribute`.
      const model = this.#construct(attributes);
      const known = this.get(model.id);
      known?.set(attributes as never);
      return known ?? model;
    });
    const added = next.filter((model) => !this.models.includes(model));
    const removed = this.models.filter((model) => !next.includes(model));
    for (const model of removed) this.#release(model);
    for (const model of added) this.#adopt(model);
    this.#keep(next);
    for (const model of removed) this.emit("remove", model, this);
    for (const model of added) this.emit("add", model, this);
    if (added.length > 0 || removed.length > 0) this.emit("update", this);
  }

  sort(): void {
    this.#keep([...this.models]);
    this.emit("sort", this);
  }

  toJSON(): unknown {
    return this.models.map((model) => model.toJSON());
  }

  /**
   * Sorts the array it is given in place, so callers must pass one of their own, never the current
   * `models`.
   */
  #keep(models: M[]): void {
    this.models = this.comparator ? models.sort(this.comparator) : models;
    this.#byId = undefined;
  }

  #construct(attributes: AttributesOf<M>): M {
    return create(this.model as { prototype: Model<Container> }, attributes as Container) as unknown as M;
  }

  #adopt(member: M | AttributesOf<M>): M {
    const model = member instanceof Model ? (member as M) : this.#construct(member as AttributesOf<M>);
    model.on("change", this.#passChange, this);
    return model;
  }

  #release(model: M): void {
    model.off("change", this.#passChange, this);
  }

  /**
   * An arrow field keeps one function identity per collection, which lets `off` find what `on`
   * registered. The index is dropped because the change may have touched an id.
   */
  readonly #passChange = (model: unknown, options: unknown): void => {
    this.#byId = undefined;
    this.emit("change", model, options);
  };
}
