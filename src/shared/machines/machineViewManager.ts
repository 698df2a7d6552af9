import { uiInterface } from "../../extensions/uiInterface";
import { setupHistory } from "../../libs/log";
import { addBackButtonCommand, removeBackButtonCommand } from "../../runtime/backButton";
import { globalEvent } from "../../runtime/globalEvent";
import type { MachineTransition } from "../../runtime/machine";
import { navigateUnchecked } from "../../runtime/navigate";
import type { ScreenPath, Screens } from "../../runtime/screenPaths";
import { t } from "../../runtime/text/translate";
import { ignoreConnectionErrors } from "./routerDisconnected";
import { setupMachine } from "./setupMachine";

const channels = ["setupTransition", "permissionTransition", "firmwareUpdateTransition"] as const;
export type TransitionChannel = (typeof channels)[number];

declare module "../../runtime/globalEvent" {
  interface GlobalEvents extends Record<TransitionChannel, [MachineTransition]> {}
}

type ViewKey<Path = keyof Screens> = Path extends `vantrel_nodes_setup/${infer Key}` ? Key : never;
/** A view key of the setup widget, perhaps with a method after a slash, or another widget's whole path */
export type ScreenName = ViewKey | `${ViewKey}/${string}` | ScreenPath;

/** What the user sees of a state. An empty row only gives the back key to the state's machine. */
export interface View<Context> {
  screen?: ScreenName | ((context: Context) => ScreenName | undefined);
  /** What the screen gets besides `machine` */
  options?: Record<string, unknown>;
  /** Opens the screen even when it was the last one asked for. */
  reopens?: true;
  /** Lasts as long as the state. The texts are US English, marked with `text()`. */
  spinner?: { title?: string; message?: string };
  /** Nobody else opens a spinner while the state lasts. */
  blocksSpinner?: true;
  /** Turns the popup "Router Disconnected" off or on, until another row says otherwise. */
  ignoresConnectionErrors?: boolean;
  /** Runs before the screen opens. */
  run?(transition: MachineTransition<Context>): void;
}

export type Views<Context, State extends string> = { readonly [Name in State]?: View<Context> };

const longestHistory = 300;

/** By machine id */
const views = new Map<string, Views<unknown, string>>();
/** The last path that a row asked for */
let currentPath = "";
/** The key of the newest row's back command */
let backKey = "";
/** The spinner of a state, with the id of its machine */
let spinner: { id: string; end(): void } | undefined;
/** The id of the machine whose state blocks the spinner */
let blocker: string | undefined;

export function addViews<Context>(id: string, rows: Views<Context, string>): void {
  views.set(id, rows as Views<unknown, string>);
}

/** Shows the state that a machine of setup has entered. */
function machineViewManager(transition: MachineTransition): void {
  const { id, currentState, isEntered, service } = transition;
  if (!isEntered) return;
  const key = `${id}:${currentState}`;
  if (setupHistory.push(key) > longestHistory) setupHistory.shift();

  const view = views.get(id)?.[currentState];
  if (blocker === id) setBlocker(undefined);
  // A sub-machine's screen must not lie under its parent's spinner.
  if (spinner?.id === id || view?.screen || view?.spinner) endSpinner();
  console.log(view ? `loading view:${key}` : `no view for ${key}`);
  if (!view) return;

  if (view.ignoresConnectionErrors !== undefined) ignoreConnectionErrors(view.ignoresConnectionErrors);
  view.run?.(transition);
  if (view.spinner) showSpinner(id, view.spinner);
  if (view.blocksSpinner) setBlocker(id);
  navigate(view, transition);

  releaseBackKey();
  backKey = key;
  addBackButtonCommand(
    key,
    () => service.send("BACK"),
    () => backKey === key,
  );
}

function navigate({ screen, options, reopens }: View<unknown>, machine: MachineTransition): void {
  const name = typeof screen === "function" ? screen(machine.context) : screen;
  if (name === undefined) return;
  const path = name.startsWith("vantrel_") ? name : `vantrel_nodes_setup/${name}`;
  const isNew = reopens || path !== currentPath;
  currentPath = path;
  if (isNew) navigateUnchecked(path, { ...options, machine });
}

function showSpinner(id: string, { title, message }: NonNullable<View<unknown>["spinner"]>): void {
  const texts = {
    title: title ? t(title) : "",
    message: message ? t(message) : "",
    classes: { main: "SetUpSpinner" },
  };
  void uiInterface.during(texts, () => new Promise<void>((end) => (spinner = { id, end })));
}

function endSpinner(): void {
  spinner?.end();
  spinner = undefined;
}

function setBlocker(id: string | undefined): void {
  if (id) uiInterface.blockSpinner(views);
  else uiInterface.unblockSpinner(views);
  blocker = id;
}

function releaseBackKey(): void {
  if (backKey) removeBackButtonCommand(backKey);
  backKey = "";
}

for (const channel of channels) globalEvent.on(channel, machineViewManager);

setupMachine.event.on("enterSetup", () => {
  currentPath = "";
  ignoreConnectionErrors(false);
});

setupMachine.event.on("exitSetup", () => {
  currentPath = "";
  endSpinner();
  setBlocker(undefined);
  releaseBackKey();
});
