import checkCircle from "icon:check_circle";
import errorIcon from "icon:error";
import { html, nothing } from "lit-html";
import { pressBack } from "../../libs/backButton";
import { editingControls } from "../../partials/editingControls";
import { header } from "../../partials/header";
import { icon } from "../../partials/icon";
import type { Emitter } from "../../runtime/emitter";
import { globalEvent } from "../../runtime/globalEvent";
import type { EventTable } from "../../runtime/mvc/gestures";
import { View } from "../../runtime/mvc/view";
import {
  type ColorStyle,
  type Direction,
  getActiveView,
  type NavigationOptions,
  type Page,
  type PageOptions,
  type ViewEntry,
} from "../../runtime/screens";
import { t } from "../../runtime/text/translate";

declare module "../../runtime/globalEvent" {
  interface GlobalEvents {
    /** Router data was read anew. */
    refreshCache: [];
    "page:reinitialize": [];
    "tab:changed": [id: string];
  }
}

/** The state machine that drives a screen: the screen answers with events. */
export interface PageMachine {
  service: { send(event: string): void };
}

/** What a form builder does for its page. */
export interface PageForm {
  /** What the success banner says after a save. */
  confirmation(): unknown;
  cleanAll(): void;
}

/** These screens go back in the history; every other top-level page goes home. */
const noBackButtonPaths = ["vantrel_homescreen", "vantrel_login", "vantrel_setup", "vantrel_login/login2"];

/**
 * The base of every screen. A screen is drawn once, then opened each time it is shown and closed each time it
 * is left. It supplies `headerText` and `content()`, and whichever hooks it needs.
 */
export class PageBaseView<Options extends object = object, M extends Emitter | undefined = undefined>
  extends View<Options & PageOptions>
  implements Page
{
  /** Class of the screen's element. */
  viewName = "";
  /** US English; translated when drawn. */
  headerText = "";
  model!: M;
  entry!: ViewEntry;
  machine: PageMachine | undefined;
  formBuilder: PageForm | undefined;
  /** What the success banner says instead of "Saved". */
  confirmationMessage: string | undefined;
  /** Says which section the help opens. */
  helpOptions: NavigationOptions = {};
  /** The help page of another widget, in place of the screen's own. */
  outSideHelpInfo: string | undefined;
  /** Where the next back key leads. */
  backButtonPath: string | undefined;

  restart = false;
  shouldReinitialize: Page["shouldReinitialize"];
  eraseFromHistory = false;
  pageTransition = false;
  transitionDirection: Direction | undefined;
  transitionTime: number | undefined;
  bypassResumeLogic = false;
  fromBackButton = false;
  callable: Page["callable"];

  /** The tab that the user chose last. */
  currentTab: string | undefined;
  /** The header holds a Save, and Cancel while there is something to save. */
  isEditable = false;
  isEditing = false;
  isOpen = false;

  #confirmation: { message: unknown; kind: string } | undefined;
  #failure: string | undefined;
  #openedAt = "";
  #refetchWaits = false;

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
    this.#confirmation = undefined;
    this.#failure = undefined;
    this.isEditing = false;
    this.beforeRender?.();
    super.render();
    this.afterRender?.();
  }

  override template(): unknown {
    return html`
      ${header({
        title: this.title(),
        dark: this.colorStyle === "dark",
        back: this.hasBackButton(),
        start: this.headerStart(),
        ...(this.isEditable ? editingControls(this.isEditing) : { action: this.headerAction() }),
      })}
      ${this.banners()}
      <section class="content">${this.content()}</section>
      ${this.footer()}
    `;
  }

  title(): unknown {
    return this.headerText === "" ? nothing : t(this.headerText);
  }

  content(): unknown {
    return nothing;
  }

  /** What stands in place of the back arrow. */
  headerStart(): unknown {
    return undefined;
  }

  headerAction(): unknown {
    return nothing;
  }

  footer(): unknown {
    return nothing;
  }

  hasBackButton(): boolean {
    return true;
  }

  /** The success and the failure banner, which stand between the header and the content. */
  banners(): unknown {
    return html`
      <div role="status">
        ${
          this.#confirmation === undefined
            ? nothing
            : html`
                <p class="confirmationMsg herald ${this.#confirmation.kind}">
                  ${icon(checkCircle)} <span>${this.#confirmation.message}</span>
                </p>
              `
        }
      </div>
      <div role="alert">
        ${this.#failure === undefined ? nothing : html`<p class="failMsg herald">${icon(errorIcon)} ${this.#failure}</p>`}
      </div>
    `;
  }

  override delegateEvents(): void {
    const own = this.events;
    this.events = { ...own, ...this.#standardEvents() };
    super.delegateEvents();
    this.events = own;
  }

  open(): void {
    this.isOpen = true;
    this.follow(true);
    this.#openedAt = getActiveView()?.path ?? "";
    this.afterOpen?.();
    this.stopListening();
    this.listen?.();
    if (this.#refetchWaits) this.#refetch();
    this.setBackButton();
    this.finishOpen?.();
    this.sandbox.mintReport?.leaveBreadcrumb(`Open view: ${this.#openedAt}`);
  }

  close(): void {
    this.isOpen = false;
    this.follow(false);
    this.hideFailMsg();
    this.hideConfirmationMsg();
    this.stopListening();
    this.afterClose?.();
    this.removeBackButtonCommand(this.#backKey);
    if (this.restart) this.formBuilder?.cleanAll();
    this.sandbox.mintReport?.leaveBreadcrumb(`Close view: ${this.#openedAt}`);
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
    const { machine, model, backButtonPath } = options as {
      machine?: PageMachine;
      model?: M;
      backButtonPath?: string;
    };
    this.machine = machine;
    if (model) this.model = model;
    if (backButtonPath !== undefined) this.backButtonPath = backButtonPath;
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
    const home = this.sandbox.authentication?.loggedIn ? "vantrel_homescreen" : "vantrel_login";
    const goHome = () => {
      this.beforeBackButtonClose?.();
      globalEvent.emit("navigate", home);
    };
    const command = callback ?? (isTopLevel ? goHome : () => this.backButtonCallback());
    this.addBackButtonCommand(this.#backKey, command, () => this.isOpen && getActiveView()?.view === this);
  }

  backButtonCallback(): void {
    const path = this.backButtonPath;
    this.backButtonPath = undefined;
    this.sandbox.history.back(path);
  }

  // What every screen answers

  #standardEvents(): EventTable {
    return {
      "tap .backButton": () => {
        this.hideKeyboard();
        pressBack();
        this.hideConfirmationMsg();
      },
      "tap .navigate": (_, element) => this.navigate(element.dataset["view"]),
      "tap .helpContain": (_, link) => this.goToHelp(link),
      "tap .callUs": () => this.callUs(),
      "tap .tabs [data-id]": (_, element) => this.selectTab(element.dataset["id"] ?? ""),
      "focus input, button": () => this.#dismissConfirmation(),
    };
  }

  /**
   * To a view of this widget by its key, or to any screen by its whole path. A screen that a machine drives
   * sends the machine the view's name instead.
   */
  navigate(view: string | undefined, options: NavigationOptions = {}): void {
    this.hideKeyboard();
    if (this.machine) {
      if (view !== undefined) this.machine.service.send(view);
      return;
    }
    const isWholePath = view?.startsWith("vantrel_");
    const path = isWholePath ? view : view ? `${this.sandbox.name}/${view}` : this.sandbox.name;
    globalEvent.emit("navigate", path ?? "", { ...(this.model ? { model: this.model } : {}), ...options });
  }

  goToHelp(link?: HTMLElement): void {
    if (link?.closest(".noAction")) return;
    if (this.outSideHelpInfo) globalEvent.emit("navigate", this.outSideHelpInfo, this.helpOptions);
    else this.navigate("helpInfo", this.helpOptions);
  }

  callUs(): void {
    if (this.machine) this.machine.service.send("HELP");
    else globalEvent.emit("navigate", "vantrel_router_admin/chooseRegion");
  }

  hideKeyboard(): void {
    (this.sandbox as { util?: { keyboard?: { hide(): void } } }).util?.keyboard?.hide();
  }

  selectTab(id: string): void {
    this.currentTab = id;
    this.update();
    globalEvent.emit("tab:changed", id);
  }

  // Banners and header controls

  /** A text, already translated, or a template with a link in it. */
  showConfirmationMsg(message?: unknown, kind = ""): void {
    const standard = () => this.formBuilder?.confirmation() ?? t(this.confirmationMessage ?? "Saved");
    this.#say({ confirmation: { message: message ?? standard(), kind } });
  }

  hideConfirmationMsg(): void {
    this.#say({ confirmation: undefined });
  }

  showFailMsg(message: string = t("Your data has not been saved. Please try again.")): void {
    this.#say({ failure: message });
  }

  hideFailMsg(): void {
    this.#say({ failure: undefined });
  }

  showHeaderButtons(isEditing: boolean): void {
    this.isEditing = isEditing;
    this.update();
  }

  /** A screen with its own message takes it away as soon as the user goes on. */
  #dismissConfirmation(): void {
    if (this.confirmationMessage !== undefined) this.hideConfirmationMsg();
  }

  #say(banners: {
    confirmation?: { message: unknown; kind: string } | undefined;
    failure?: string | undefined;
  }): void {
    const before = [this.#confirmation, this.#failure];
    if ("confirmation" in banners) this.#confirmation = banners.confirmation;
    if ("failure" in banners) this.#failure = banners.failure;
    if (before[0] !== this.#confirmation || before[1] !== this.#failure) this.update();
  }
}
