import type { Emitter } from "../../runtime/emitter";
import { globalEvent } from "../../runtime/globalEvent";
import { View } from "../../runtime/mvc/view";
import { navigate } from "../../runtime/navigate";
import type { CommonOptions } from "../../runtime/screenPaths";
import {
  type ColorStyle,
  type Direction,
  getActiveView,
  type KeyboardOptions,
  type NavigationOptions,
  type Page,
  type PageOptions,
  type ViewEntry,
} from "../../runtime/screens";
import { type StatusBarSettings, startVideoListeners, updateIOSStatusBar } from "./statusBarAndVideo";

declare module "../../runtime/globalEvent" {
  interface GlobalEvents {
    /** Router data was read anew. */
    refreshCache: [];
    "page:reinitialize": [];
  }
}

/** The state machine that drives a screen; the screen sends it events. */
export interface PageMachine {
  service: { send(event: string): void };
}

/** What a form builder does for its page. */
export interface PageForm {
  cleanAll(): void;
}

/** These screens go back in the history; every other top-level page goes home. */
const noBackButtonPaths = ["vantrel_homescreen", "vantrel_login", "vantrel_setup", "vantrel_login/login2"];

/** A screen's lifecycle: drawn once, opened each time it is shown, closed each time it is left. */
export abstract class PageLife<Options extends object, M extends Emitter | undefined>
  extends View<Options & PageOptions>
  implements Page
{
  /** Class of the screen's element. */
  viewName = "";
  model!: M;
  entry!: ViewEntry;
  machine: PageMachine | undefined;
  formBuilder: PageForm | undefined;
  /** Where the next back key leads. */
  backButtonPath: CommonOptions["backButtonPath"];

  restart = false;
  shouldReinitialize: Page["shouldReinitialize"];
  eraseFromHistory = false;
  pageTransition = false;
  transitionDirection: Direction | undefined;
  transitionTime: number | undefined;
  bypassResumeLogic = false;
  fromBackButton = false;
  callable: Page["callable"];
  keyboardOpts: KeyboardOptions | undefined;
  /** Overrides the status bar style that follows from the header's colour. */
  statusBarSettings: StatusBarSettings | undefined;

  /** The device list is not polled while the screen is shown. */
  holdsPolling = false;

  isOpen = false;
  readonly #cleanUps: (() => void)[] = [];
  #openedAt = "";
  #refetchWaits = false;
  #stopVideo: (() => void) | undefined;

  get colorStyle(): ColorStyle {
    return this.entry.colorStyle ?? "light";
  }

  // Hooks
  beforeRender?(): void;
  afterRender?(): void;
  afterOpen?(): void;
  /** The place to subscribe with `listenTo`: subscriptions end each time the screen is left. */
  listen?(): void;
  finishOpen?(): void;
  afterFinishOpen?(): void;
  afterTransition?(): void;
  afterClose?(): void;
  beforeBackButtonClose?(): void;
  /** Reads the screen's data again. A screen that is not shown does so when it is opened next. */
  fetch?(): unknown;
  onReload?(options: NavigationOptions): void;
  onResume?(): void;
  onEnterKey?(): void;
  /** After the error handler put a message on the screen. */
  onError?(): void;

  override initialize(options: Options & PageOptions): void {
    this.entry = options.entry;
    this.#takeOptions(options);
    this.el.classList.add("page", options.sandbox.name, this.entry.viewType);
    if (this.viewName) this.el.classList.add(this.viewName);
    if (this.entry.cutoutBackground === "none") this.el.classList.add("underCutout");
    if (this.fetch) globalEvent.on("refreshCache", this.#refetch, this);
    super.initialize(options);
  }

  override render(): void {
    this.beforeRender?.();
    super.render();
    this.afterRender?.();
  }

  open(): void {
    this.isOpen = true;
    this.follow(true);
    this.#openedAt = getActiveView()?.path ?? "";
    updateIOSStatusBar(this);
    const release = this.holdsPolling && this.sandbox.sharedModels.devicelist?.holdPolling();
    if (release) this.whenClosed(release);
    this.afterOpen?.();
    this.stopListening();
    this.listen?.();
    if (this.#refetchWaits) this.#refetch();
    this.setBackButton();
    this.#stopVideo?.();
    const video = this.$<HTMLVideoElement>("video");
    this.#stopVideo = video ? startVideoListeners(video) : undefined;
    this.finishOpen?.();
    this.sandbox.mintReport?.leaveBreadcrumb(`Open view: ${this.#openedAt}`);
  }

  close(): void {
    this.isOpen = false;
    this.follow(false);
    this.stopListening();
    this.afterClose?.();
    this.#cleanUp();
    this.removeBackButtonCommand(this.#backKey);
    if (this.restart) this.formBuilder?.cleanAll();
    this.#stopVideo?.();
    this.#stopVideo = undefined;
    this.sandbox.mintReport?.leaveBreadcrumb(`Close view: ${this.#openedAt}`);
  }

  override remove(): void {
    this.#cleanUp();
    super.remove();
  }

  /** Ends a timer, poll or hold with this showing of the screen; at once if the screen has been left already. */
  whenClosed(cleanUp: () => void): void {
    if (this.isOpen) this.#cleanUps.push(cleanUp);
    else cleanUp();
  }

  #cleanUp(): void {
    for (const cleanUp of this.#cleanUps.splice(0)) cleanUp();
  }

  /** Draws the screen afresh. A forward navigation brings its own options; without any, the last ones stay. */
  reinitialize(options?: NavigationOptions): void {
    if (options) this.#takeOptions(options);
    this.render();
    globalEvent.emit("page:reinitialize");
  }

  #takeOptions(options: NavigationOptions): void {
    this.options = { ...options, sandbox: options["sandbox"] ?? this.sandbox, entry: this.entry } as Options &
      PageOptions;
    const { machine, model, backButtonPath } = options as CommonOptions & {
      machine?: PageMachine;
      model?: M;
    };
    this.machine = machine;
    if (model) this.takeModel(model);
    if (backButtonPath !== undefined) this.backButtonPath = backButtonPath;
  }

  /** The `model` that a navigation brings */
  protected takeModel(model: M): void {
    this.model = model;
  }

  readonly #refetch = (): void => {
    this.#refetchWaits = !this.isOpen;
    if (this.isOpen) this.fetch?.();
  };

  // The back key

  get #backKey(): string {
    return `back-${this.viewName}`;
  }

  /** A screen that a machine drives leaves the back key to the machine. */
  setBackButton(callback?: () => void): void {
    if (this.machine) return;
    const isTopLevel = this.entry.viewType === "page" && !["", ...noBackButtonPaths].includes(this.#openedAt);
    const goHome = () => {
      this.beforeBackButtonClose?.();
      // The dashboard of the last run is shown before the stored sign-in has ended.
      const { loggedIn, fromCache } = this.sandbox.authentication ?? {};
      navigate(loggedIn || fromCache ? "vantrel_homescreen" : "vantrel_login");
    };
    const command = callback ?? (isTopLevel ? goHome : () => this.backButtonCallback());
    this.addBackButtonCommand(this.#backKey, command, () => this.isOpen && getActiveView()?.view === this);
  }

  backButtonCallback(): void {
    const path = this.backButtonPath;
    this.backButtonPath = undefined;
    this.sandbox.history.back(path);
  }
}
