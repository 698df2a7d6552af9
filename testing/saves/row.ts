import type { World } from "../../simulator/world";
import type { ScreenPath } from "../../src/runtime/screenPaths";
import type { StartOptions } from "../arrange";
import { controls, findControl, isShown, textOf } from "../screen";
import type { App } from "../startApp";
import type { Text } from "../user";

/** Something that the user does. A text is a tap on it. */
export type Step = Text | ((app: App) => Promise<unknown>);

/** One way to save something. */
export interface Save {
  /** Signed in with the router's password unless it says otherwise */
  start?: StartOptions;
  /** The screen on which the row begins, then any other that it stands for. The test checks that each is shown. */
  screens: [ScreenPath, ...ScreenPath[]];
  /**
   * The form belongs to setup or the sign-in. `reach` leads there from the first screen; the reads of the dashboard and
   * its offline screen do not exist yet.
   */
  isBeforeDashboard?: boolean;
  /** The way to the control */
  reach?: Step[];
  /** What is entered once, and has to outlive every loss. A switch that saves at once has none. */
  edit?: Step[];
  /** What sends the write, at every attempt; by default a tap on Save */
  save?: Step[];
  /** The write, by the simulator's name for it, if it is of an unusual kind or other writes go with it */
  sends?: RegExp;
  /** Whether the router or the cloud holds the new value */
  isSaved(world: World): unknown;
  /** Whether the screen shows the new value */
  shows(app: App): boolean;
  /** The text that confirms the save, if the screen has one */
  confirms?: Text;
  /** The form's own words for a failure */
  fails?: RegExp;
  /** The way back to the form, where a loss has led to another screen */
  wayBack?: Step[];
  /** Why the form cannot meet one failure after the other. Each then gets a start of its own. */
  movesOn?: string;
  /** Why the app cannot learn what became of a write without an answer. It then only has to offer another try. */
  noReadBack?: string;
  /** A record of the router and what another phone changes in it during the edit. The save must keep that. */
  meanwhile?(world: World): [record: object, change: object];
}

export type Saves = Record<string, Save>;

export const type = (label: Text, text: string) => (app: App) => app.type(label, text);
export const toggle = (name: Text) => (app: App) => app.toggle(name);
export const until = (text: Text) => (app: App) => app.until(text, 200);
/** For a control that has no name of its own */
export const click = (selector: string) => async (app: App) => {
  app.all(selector)[0]?.click();
  await app.wait(0.5);
};

/** As text, or in an open field */
export const showing = (text: string) => (app: App) =>
  isShown(text) || app.all<HTMLInputElement>(controls.field).some(({ value }) => value === text);
export const switched = (name: Text, isOn: boolean) => () =>
  findControl(controls.switch, name)?.matches(":checked, [aria-checked=true]") === isOn;
export const chosen = (text: string) => (app: App) =>
  app.all('[aria-checked="true"]').some((choice) => textOf(choice).includes(text));

/**
 * A field hides its password, so Cancel stands for the edit. A phone that could not learn whether the password has
 * changed asks for it at the sign-in.
 */
export const changesPassword = (label: Text, password: string, confirms: string) => ({
  edit: [type(label, password)],
  shows: (app: App) => isShown("Cancel") || isShown(confirms) || app.path.startsWith("vantrel_login"),
  confirms,
});
/** The row's part for a switch that saves at once, after the taps that answer its questions */
export const flips = (name: Text, isOn: boolean, ...answers: Step[]) => ({
  save: [toggle(name), ...answers],
  shows: switched(name, isOn),
});
/** The row's part for a text that is typed into a field */
export const enters = (label: Text, text: string) => ({ edit: [type(label, text)], shows: showing(text) });
