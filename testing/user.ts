import type { World } from "../simulator/world";

/**
 * A string matches any text that contains it. In the name of a control the case does not matter, and a control that
 * has exactly this name wins.
 */
export type Text = string | RegExp;

/**
 * What somebody does with the app: the same verbs in process (`startApp`) and in a browser (`person`). They reach
 * only what a finger can reach, and wait for it.
 */
export interface User {
  world: World;
  /** What the app has logged as errors */
  errors: string[];

  /** Taps a button, link, tab or radio button, found by the name that a screen reader gives it. */
  tap(name: Text): Promise<void>;
  /** Flips a switch or a checkbox. */
  toggle(name: Text): Promise<void>;
  /** Replaces the text of the field with this label or placeholder. A closed field is opened first. */
  type(label: Text, text: string): Promise<void>;
  /** Presses the phone's back key. */
  back(): Promise<void>;
  /** Goes to a view path without tapping the way there. */
  open(path: string, options?: object): Promise<void>;
  /** Loads the app anew. The home and what the phone has stored stay. */
  restart(): Promise<void>;

  /** For what follows a tap at once. What takes the home some time needs `until`. */
  sees(text: Text): Promise<void>;
  seesNo(text: Text): Promise<void>;
  isOn(name: Text): Promise<boolean>;
  /** The text in an open field */
  valueIn(label: Text): Promise<string>;

  /** Lets seconds pass, for the app and the home alike. */
  wait(seconds: number): Promise<void>;
  /** Lets time pass until the text is there or the condition holds. Fails after `seconds`, by default 120. */
  until(goal: Text | (() => unknown), seconds?: number): Promise<void>;
}

export const longestWait = 120;

/** What a missing value looks like on a screen */
export const brokenText = /\bundefined\b|\bNaN\b|\[object \w+\]|Invalid DateTime/;
