import { reportFailure } from "./failures";

/** Event names and the arguments their listeners get. */
export type EventMap = Record<string, unknown[]>;

type Listener = (...args: never[]) => unknown;

interface Registration {
  listener: Listener;
  context: unknown;
  once: boolean;
}

/**
 * The app's event emitter. Listeners are called in the order of their registration; one that throws is logged, and
 * the others still run.
 */
export class Emitter<Events = EventMap> {
  /** Type only: lets the compiler infer the events of a subclass. */
  declare protected readonly known: Events;
  readonly #registrations = new Map<PropertyKey, Registration[]>();

  /** The same function under the same context is registered once for a name. */
  on<Name extends keyof Events>(
    name: Name,
    listener: (...args: Extract<Events[Name], unknown[]>) => unknown,
    context?: unknown,
  ): () => void {
    this.#add(name, { listener: listener as Listener, context, once: false });
    return () => this.off(name, listener, context);
  }

  once<Name extends keyof Events>(
    name: Name,
    listener: (...args: Extract<Events[Name], unknown[]>) => unknown,
    context?: unknown,
  ): () => void {
    this.#add(name, { listener: listener as Listener, context, once: true });
    return () => this.off(name, listener, context);
  }

  /** Without a listener it removes all listeners of the event, or all those of the given context. */
  off<Name extends keyof Events>(
    name: Name,
    listener?: (...args: Extract<Events[Name], unknown[]>) => unknown,
    context?: unknown,
  ): void {
    const kept = (this.#registrations.get(name) ?? []).filter(
      (registration) =>
        (listener !== undefined && registration.listener !== (listener as Listener)) ||
        (context !== undefined && registration.context !== context),
    );
    if (kept.length > 0) this.#registrations.set(name, kept);
    else this.#registrations.delete(name);
  }

  emit<Name extends keyof Events>(name: Name, ...args: Extract<Events[Name], unknown[]>): void {
    for (const registration of [...(this.#registrations.get(name) ?? [])]) {
      if (registration.once) this.#remove(name, registration);
      try {
        registration.listener.apply(registration.context, args as never[]);
      } catch (error) {
        reportFailure(`listener of "${String(name)}" failed`, error);
      }
    }
  }

  listeners(name: keyof Events): ((...args: never[]) => unknown)[] {
    return (this.#registrations.get(name) ?? []).map((registration) => registration.listener);
  }

  #add(name: PropertyKey, added: Registration): void {
    const registrations = this.#registrations.get(name) ?? [];
    const known = registrations.some(
      ({ listener, context }) => listener === added.listener && context === added.context,
    );
    if (!known) this.#registrations.set(name, [...registrations, added]);
  }

  #remove(name: PropertyKey, removed: Registration): void {
    const kept = (this.#registrations.get(name) ?? []).filter((registration) => registration !== removed);
    if (kept.length > 0) this.#registrations.set(name, kept);
    else this.#registrations.delete(name);
  }
}
