/** An action that goes on answering until the app or the end of its page stops it. */
export class Subscription {
  readonly start: (answer: (value: unknown) => void, ...args: never[]) => () => void;

  constructor(start: Subscription["start"]) {
    this.start = start;
  }
}

/** A plugin's actions by name. What an action throws, the app gets as the plugin's error. */
export type Plugin = Readonly<Record<string, Subscription | ((...args: never[]) => unknown)>>;

/** How a plugin can let the app down. */
export type PluginFault = "missing" | "failing" | "silent";
