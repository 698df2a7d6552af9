import { html, nothing } from "lit-html";
import { editingControls } from "../../partials/editingControls";
import { header } from "../../partials/header";
import { pressBack } from "../../runtime/backButton";
import type { Emitter } from "../../runtime/emitter";
import { globalEvent } from "../../runtime/globalEvent";
import { afterTap } from "../../runtime/idle";
import type { EventTable } from "../../runtime/mvc/gestures";
import { navigate, navigateUnchecked } from "../../runtime/navigate";
import type { OptionsArgument, ScreenPath } from "../../runtime/screenPaths";
import type { NavigationOptions } from "../../runtime/screens";
import { t } from "../../runtime/text/translate";
import { Banners } from "./banners";
import { fieldHasFocus } from "./fields";
import { PageLife } from "./pageLife";

declare module "../../runtime/globalEvent" {
  interface GlobalEvents {
    "tab:changed": [id: string];
  }
}

/**
 * The base of every screen: its layout and its standard event handlers. A screen supplies `headerText` and
 * `content()`, and whichever hooks it needs.
 */
export class PageBaseView<
  Options extends object = object,
  M extends Emitter | undefined = undefined,
> extends PageLife<Options, M> {
  /** US English; translated when drawn. */
  headerText = "";
  /** What the success banner says instead of "Saved". */
  confirmationMessage: string | undefined;
  /** Says which section the help opens. */
  helpOptions: NavigationOptions = {};
  /** The help page of another widget, in place of the screen's own. */
  outSideHelpInfo: ScreenPath | undefined;

  /** The tab that the user chose last. */
  currentTab: string | undefined;
  /** The header holds a Save, and Cancel while there is something to save. */
  isEditable = false;
  isEditing = false;

  readonly #banners = new Banners(() => this.update());
  #fittedWords: string | undefined;

  override render(): void {
    this.#banners.clear();
    this.isEditing = false;
    super.render();
  }

  override open(): void {
    super.open();
    this.fixHeaderFontSizes();
    const fitAnew = () => this.fixHeaderFontSizes();
    window.addEventListener("resize", fitAnew);
    this.whenClosed(() => window.removeEventListener("resize", fitAnew));
    this.#letKeyboardScroll();
  }

  override updateNow(): void {
    super.updateNow();
    // A new title needs fitting, and so does the old one when Cancel takes the arrow's place.
    if (this.isOpen && this.#headerWords !== this.#fittedWords) this.fixHeaderFontSizes();
    this.#letKeyboardScroll();
  }

  override close(): void {
    this.hideFailMsg();
    this.hideConfirmationMsg();
    super.close();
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
      <section class="content">${this.body()}</section>
      ${this.footer()}
    `;
  }

  title(): unknown {
    return this.headerText === "" ? nothing : t(this.headerText);
  }

  content(): unknown {
    return nothing;
  }

  /** The content, or what a base class shows in its place. */
  protected body(): unknown {
    return this.content();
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

  banners(): unknown {
    return this.#banners.template();
  }

  override delegateEvents(): void {
    const own = this.events;
    this.events = { ...own, ...this.#standardEvents() };
    super.delegateEvents();
    this.events = own;
  }

  // Standard event handlers

  #standardEvents(): EventTable {
    return {
      "tap .backButton": () => {
        this.hideKeyboard();
        pressBack();
        this.hideConfirmationMsg();
      },
      "tap .navigate": (event, element) => {
        // On iOS a button does not take the focus, so the first tap only closes the keyboard.
        if (fieldHasFocus() && !element.matches(".navigateAnyWay")) this.sandbox.util.blurActiveInput();
        else afterTap(event, () => this.followLink(element.dataset["view"]));
      },
      // iOS keeps the keyboard up after a tap beside the fields.
      "tap .content": ({ target }) =>
        (target as Element).closest("input, textarea, label, button, a") ??
        this.sandbox.util.blurActiveInput(),
      "tap .helpContain": (_, link) => this.goToHelp(link),
      "tap .callUs": () => this.callUs(),
      "tap .tabs [data-id]": (_, element) => this.selectTab(element.dataset["id"] ?? ""),
      "focus input": () => this.#dismissConfirmation(),
      // iOS fires no focus event on buttons.
      "mousedown button": () => this.#dismissConfirmation(),
    };
  }

  /** Opens a screen, which also gets this screen's model unless the options name another. */
  navigate<Path extends ScreenPath>(path: Path, ...[options]: OptionsArgument<Path>): void {
    this.followLink(path, options as NavigationOptions | undefined);
  }

  /**
   * Follows an element's `data-view`: a whole path, or the key of a view of this widget. A screen that a machine
   * drives sends it to the machine as an event instead.
   */
  protected followLink(view: string | undefined, options: NavigationOptions = {}): void {
    this.hideKeyboard();
    if (this.machine) {
      if (view !== undefined) this.machine.service.send(view);
      return;
    }
    const isWholePath = view?.startsWith("vantrel_");
    const path = isWholePath ? view : view ? `${this.sandbox.name}/${view}` : this.sandbox.name;
    navigateUnchecked(path ?? "", { ...(this.model ? { model: this.model } : {}), ...options });
  }

  goToHelp(link?: HTMLElement): void {
    if (link?.closest(".noAction")) return;
    if (this.outSideHelpInfo) navigateUnchecked(this.outSideHelpInfo, this.helpOptions);
    else this.followLink("helpInfo", this.helpOptions);
  }

  callUs(): void {
    if (this.machine) this.machine.service.send("HELP");
    else navigate("vantrel_router_admin/chooseRegion");
  }

  hideKeyboard(): void {
    this.sandbox.util.keyboard.hide();
  }

  selectTab(id: string): void {
    console.log("Tab changed for view:", this.viewName, "tab id:", id);
    this.currentTab = id;
    this.update();
    globalEvent.emit("tab:changed", id);
  }

  // Banners and header controls

  /** A text, already translated, or a template with a link in it. */
  showConfirmationMsg(message?: unknown, kind = ""): void {
    const { confirmationMessage = "Saved" } = (this.model ?? {}) as { confirmationMessage?: string };
    this.#banners.showSuccess(message ?? t(this.confirmationMessage ?? confirmationMessage), kind);
  }

  hideConfirmationMsg(): void {
    this.#banners.hideSuccess();
  }

  showFailMsg(message: string = t("Your data has not been saved. Please try again.")): void {
    this.#banners.showFailure(message);
  }

  hideFailMsg(): void {
    this.#banners.hideFailure();
  }

  showHeaderButtons(isEditing: boolean): void {
    this.isEditing = isEditing;
    this.update();
  }

  /** Hides a screen's custom success banner at the user's next action. */
  #dismissConfirmation(): void {
    if (this.confirmationMessage !== undefined) this.#banners.dismissSuccess();
  }

  /** Content without a usable control takes the focus itself, or no keyboard could scroll it. */
  #letKeyboardScroll(): void {
    const content = this.$(".content");
    if (content?.querySelector(":enabled:not(fieldset), a, summary")) content.removeAttribute("tabindex");
    else content?.setAttribute("tabindex", "0");
  }

  // Texts that must fit into one line

  get #headerWords(): string | undefined {
    return this.$(".pageHeader")?.textContent;
  }

  fixHeaderFontSizes(): void {
    this.#fittedWords = this.#headerWords;
    // Measuring after the frame is drawn forces no extra layout.
    requestAnimationFrame(() => setTimeout(() => this.#fitTitle()));
  }

  #fitTitle(): void {
    const title = this.$(".hdTxt");
    if (!title) return;
    const words = document.createRange();
    words.selectNodeContents(title);
    // A fraction of a pixel too little, which `scrollWidth` does not tell, costs the last letters.
    const isCut = words.getBoundingClientRect?.().width > title.getBoundingClientRect().width + 0.1;
    if (!isCut && !title.style.fontSize) return;
    void import("../utils/textFitting").then(({ fitTitle }) => fitTitle(title));
  }

  /** Shrinks the marked texts to fit. Called when the transition has ended. */
  fixTextFontSizes(): void {
    const marked = this.$$(".autoShrink");
    const inputs = this.$$<HTMLInputElement>("input[placeholder]");
    if (marked.length + inputs.length === 0) return;
    void import("../utils/textFitting").then(({ autoShrink, fixPlaceHolderFontSize }) => {
      autoShrink(marked, { minFontSize: 8, maxFontSize: 16, widthOnly: true });
      for (const input of inputs) fixPlaceHolderFontSize(input);
    });
  }
}
