import { Emitter } from "../emitter";
import {
  type Container,
  changedPaths,
  hasPath,
  type Path,
  type PathValue,
  readPath,
  shareUnchanged,
  withoutPath,
  withPath,
} from "../paths";

export interface SetOptions {
  /** Emit no events. */
  silent?: boolean;
  /** Handed on to the listeners of the change. */
  [option: string]: unknown;
}

/**
 * An observable record. Attributes are nested and addressed by dotted paths; a change of `settings.ssid` emits
 * `change:settings`, `change:settings.ssid` and `change`.
 *
 * Attributes are never changed in place, so any part of them can be compared by identity.
 */
export class Model<A extends object = Container> extends Emitter {
  /** The attributes of a fresh model. */
  defaults?: () => A;
  idAttribute = "id";

  attributes: A = {} as A;
  /** What the latest `set` changed: top-level names with their new values. */
  changed: Partial<A> = {};
  protected originalState: A | undefined;
  #previous: A = this.attributes;

  protected constructor() {
    super();
  }

  initialize(attributes: Partial<A> = {}): void {
    this.attributes = { ...this.defaults?.(), ...attributes } as A;
    this.#previous = this.attributes;
  }

  get id(): string | undefined {
    const id = readPath(this.attributes, this.idAttribute);
    return id === undefined || id === null ? undefined : String(id);
  }

  get<P extends Path<A>>(path: P): PathValue<A, P> {
    return readPath(this.attributes, path) as PathValue<A, P>;
  }

  /** Untyped `get`, for builders that hold paths as plain strings. */
  getAt(path: string): unknown {
    return readPath(this.attributes, path);
  }

  has(path: string): boolean {
    return hasPath(this.attributes, path);
  }

  /** Writes one path, or replaces the given top-level attributes. */
  set<P extends Path<A>>(path: P, value: PathValue<A, P>, options?: SetOptions): this;
  set(attributes: Partial<A>, options?: SetOptions): this;
  set(target: string | Partial<A>, second?: unknown, third?: SetOptions): this {
    return typeof target === "string"
      ? this.setAt(target, second, third)
      : this.setAll(target, second as SetOptions | undefined);
  }

  /** Replaces the given top-level attributes. */
  protected setAll(attributes: Partial<A>, options?: SetOptions): this {
    return this.#apply({ ...this.attributes, ...attributes }, options);
  }

  /** Replaces every attribute: those that are not given go. */
  protected replaceAll(attributes: A): this {
    return this.#apply(attributes);
  }

  setAt(path: string, value: unknown, options?: SetOptions): this {
    return this.#apply(withPath(this.attributes, path, value), options);
  }

  unset(path: string, options?: SetOptions): this {
    return this.#apply(withoutPath(this.attributes, path), options);
  }

  /** Back to the defaults, or to nothing. */
  clearAttributes(options?: SetOptions): this {
    return this.#apply((this.defaults?.() ?? {}) as A, options);
  }

  previous(path: string): unknown {
    return readPath(this.#previous, path);
  }

  hasChanged(path?: string): boolean {
    return path === undefined
      ? Object.keys(this.changed).length > 0
      : !Object.is(readPath(this.attributes, path), readPath(this.#previous, path));
  }

  /** Forgets what the latest `set` changed. */
  clearChanged(): void {
    this.changed = {};
    this.#previous = this.attributes;
  }

  toJSON(): unknown {
    return structuredClone(this.attributes);
  }

  /** Sets the undo point. No copy is needed, since attributes are never changed in place. */
  preserveState(): void {
    this.originalState = this.attributes;
  }

  /** Back to the undo point; `save` tells bound forms to show the restored values. */
  undo(): void {
    if (!this.originalState) return;
    this.#apply(this.originalState);
    this.preserveState();
    this.clearChanged();
    this.emit("save", this);
  }

  #apply(next: A, options: SetOptions = {}): this {
    const before = this.attributes;
    this.attributes = shareUnchanged(before, next);
    this.#previous = before;
    this.changed = {};
    if (Object.is(this.attributes, before)) return this;

    const now = this.attributes;
    const paths = changedPaths(before, now);
    for (const path of paths) {
      if (!path.includes(".")) this.changed[path as keyof A] = now[path as keyof A];
    }
    if (options.silent) return this;
    for (const path of paths) this.emit(`change:${path}`, this, this.getAt(path), options);
    this.emit("change", this, options);
    return this;
  }
}
