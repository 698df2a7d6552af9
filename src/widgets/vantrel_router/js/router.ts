import { isHostInFront } from "../../../extensions/hostScreen";
import { create } from "../../../runtime/create";
import { host } from "../../../runtime/device";
import { reportFailure } from "../../../runtime/failures";
import { globalEvent } from "../../../runtime/globalEvent";
import { inTime } from "../../../runtime/inTime";
import type { Sandbox } from "../../../runtime/sandbox";
import {
  getActiveView,
  manager,
  type NavigationOptions,
  type Page,
  type PageOptions,
  shown,
  type ViewEntry,
} from "../../../runtime/screens";
import { settings } from "../../../runtime/settings";
import { local, session } from "../../../runtime/store";
import { t } from "../../../runtime/text/translate";
import type { WidgetLoader } from "../../../runtime/widgets";
import { block, Transitions } from "./transitions";

declare module "../../../runtime/globalEvent" {
  interface GlobalEvents {
    load: [path: string, options?: NavigationOptions | undefined];
    preloadViews: [paths: readonly string[], callback?: (view: Page) => void];
    preload: [widget?: string];
    firstScreenFailed: [error: unknown];
    "goTo:triggered": [entry: ViewEntry];
    pageChange: [path: string, entry: ViewEntry, last: ViewEntry];
  }
}

/** How long a widget may take to load before the user is told that it did not. */
const loadLimit = 30_000;
/** A widget that loads sooner needs no spinner. */
const patience = 300;
/** How long after a back command its navigation still counts as going back. */
const backGrace = 400;
/** A host that takes longer to answer shows a screen of its own. */
const answerTime = 1000;

interface Route {
  path: string;
  widget: string;
  method?: string | undefined;
  properties?: string | undefined;
}

/** `page/widget/view/method/properties`; the prefix may be missing. */
function parseRoute(fragment: string): Route {
  const [widget = "", view, method, properties] = fragment.replace(/^page\//, "").split("/");
  const path = view ? `${widget}/${view}` : widget;
  // A widget's default view has two names.
  return { widget, path: manager.get(path)?.path ?? path, method, properties };
}

/** A navigation on its way to its screen. */
interface Navigation {
  options: NavigationOptions;
  /** The screen that it leaves went into the history. */
  isRecorded: boolean;
  isBack: boolean;
}

/** The one place where screens change. */
export class VantrelRouter {
  readonly #sandbox: Sandbox;
  readonly #widgets: WidgetLoader;
  readonly #container: HTMLElement;
  readonly #transitions = new Transitions();

  /** Off while the setup machine drives the screens. */
  tracksHistory = true;
  #isBack = false;
  #backTimer: ReturnType<typeof setTimeout> | undefined;
  /** The navigation that waits for its widget. It ends when the next one begins. */
  #pending: { abandon(): void } | undefined;
  /** What the host was asked for last, until it answers */
  #asked: (Navigation & Pick<HostNavigation, "path">) | undefined;
  /** What it was asked for before. The answers may still come, but the user has gone on. */
  #overtaken: string[] = [];

  constructor(sandbox: Sandbox, widgets: WidgetLoader, container: HTMLElement) {
    this.#sandbox = sandbox;
    this.#widgets = widgets;
    this.#container = container;
  }

  listen(): void {
    globalEvent.on("navigate", this.navigate, this);
    globalEvent.on("load", this.navigate, this);
    globalEvent.on("preloadViews", this.preloadViews, this);
    globalEvent.on("backButton", () => this.#markBack(backGrace));
    document.addEventListener("backbutton", () => this.#markBack());
    document.addEventListener("backbutton:finished", ({ detail }) =>
      this.#markBack(detail.answered ? backGrace : 0),
    );
    document.addEventListener("navigateFromNative", (event) => this.#followHost(event as HostNavigation));
    // A tap leads on, however soon after a step back it comes.
    this.#container.addEventListener("click", () => this.#markBack(0), true);
    for (const type of ["click", "keydown"]) this.#container.addEventListener(type, this.#hold, true);
  }

  /** While a screen loads, the one before takes neither taps nor keys. */
  readonly #hold = (event: Event): void => {
    if (!this.#pending) return;
    event.stopPropagation();
    event.preventDefault();
  };

  get isBack(): boolean {
    return this.#isBack;
  }

  /** Shows the screen of a view path. The path that is shown already is only reloaded. */
  navigate(fragment: string, { replace = false, ...options }: NavigationOptions = {}): void {
    const route = parseRoute(fragment);
    this.#sandbox.util.keyboard.forceHide();
    this.#pending?.abandon();
    const isShown = route.path === shown.path;
    // Behind a screen of the host's own, only the host can bring this one back.
    if (isShown && !isHostInFront()) {
      if (this.#asked?.isRecorded) this.#sandbox.history.remove(route.path);
      this.#overtake();
      const view = getActiveView()?.view;
      view?.onReload?.(options);
      if (view) callMethod(view, route.method, route.properties);
      return;
    }
    const isRecorded = !replace && this.#record(route);
    const navigation = { options, isRecorded, isBack: this.#isBack };
    const bridge = host();
    if (bridge) {
      const path = `page/${fragment.replace(/^page\//, "")}`;
      this.#overtake();
      this.#asked = { ...navigation, path };
      block(answerTime);
      bridge.navigateNativeView({ path, fromBackButton: this.#isBack, options: {} });
    } else {
      void this.#show(route, navigation);
    }
  }

  /** Notes where the step back from a screen is to lead. Gives whether it leads anywhere. */
  #record({ path }: Route): boolean {
    const isRecorded = ![path, ""].includes(shown.path) && !this.#isBack && this.tracksHistory;
    if (isRecorded) this.#sandbox.history.push(shown.path);
    return isRecorded;
  }

  /** Makes screens ahead of their use, and redraws those that exist. */
  async preloadViews(paths: readonly string[], callback?: (view: Page) => void): Promise<void> {
    for (const path of paths) {
      try {
        await this.#widgets.loadScreen(parseRoute(path).widget, path);
        const entry = manager.get(path);
        entry?.view?.update();
        if (!entry || entry.view) continue;
        const view = this.#make(entry, {});
        Object.assign(view.el, { hidden: true, inert: true });
        callback?.(view);
      } catch (error) {
        reportFailure(`${path} could not be made ahead of use`, error);
      }
    }
  }

  /** The host answers with the path to show, perhaps another one. */
  #followHost({ path, navigateOptions }: HostNavigation): void {
    const asked = this.#asked;
    const place = this.#overtaken.indexOf(path);
    // Without a question of the app's, a host in front has been asked by the user.
    const isLate = place >= 0 && (asked ? asked.path !== path : !isHostInFront());
    this.#overtaken = place < 0 ? [] : this.#overtaken.slice(place + 1);
    session.set("isNativeView", "false");
    if (isLate) return;
    this.#asked = undefined;
    block(0);
    // The answer to the first of two equal questions serves both.
    if (place >= 0 && asked) this.#overtaken.push(path);
    const [, address] = /^externalPage\/(.+)$/.exec(path) ?? [];
    if (address) {
      openExternalPage(decodeURIComponent(address));
      return;
    }
    const isDashboard = /homescreen/i.test(path);
    const move = navigateOptions
      ? { ...navigateOptions, removeTransition: true, delayTransition: false }
      : { removeTransition: isDashboard, delayTransition: isDashboard };
    const route = parseRoute(path);
    void this.#show(route, {
      options: { ...asked?.options, ...move },
      // The user may have opened it from the host's dashboard.
      isRecorded: asked?.isRecorded ?? this.#record(route),
      // A slow answer to a step back is still one.
      isBack: this.#isBack || (asked?.isBack === true && asked.path === path),
    });
  }

  #overtake(): void {
    if (this.#asked) this.#overtaken.push(this.#asked.path);
    this.#asked = undefined;
  }

  async #show(route: Route, navigation: Navigation): Promise<void> {
    this.#pending?.abandon();
    const outcome = manager.has(route.path) ? "loaded" : await this.#waitForWidget(route, navigation);
    if (outcome === "abandoned") return;
    this.#spinner?.hideSpinner();
    if (outcome === "loaded") {
      const isFirst = shown.path === "";
      try {
        this.#goTo(manager.get(route.path) as ViewEntry, route, navigation.options, navigation.isBack);
      } catch (error) {
        if (!isFirst) throw error;
        globalEvent.emit("firstScreenFailed", error);
      }
      return;
    }
    if (navigation.isRecorded) this.#sandbox.history.pop();
    await this.#sandbox.dialog.alert({
      title: t("This screen could not be opened"),
      message: t("Please try again. If it happens again, close the app and open it once more."),
      buttonLabels: { cancel: t("OK") },
    });
    // Without a screen beneath there is nothing else to do.
    if (shown.path === "" && !this.#pending) void this.#show(route, navigation);
  }

  /** While a setup goes on without the internet, it minds the spinner itself. */
  get #spinner() {
    return local.get("setup:offline") === null ? this.#sandbox.uiInterface : undefined;
  }

  /**
   * Under the spinner if it takes long, or if that is up already: the screen before does not show again. An abandoned
   * navigation leaves neither spinner nor history entry behind.
   */
  async #waitForWidget(route: Route, { isRecorded }: Navigation): Promise<"loaded" | "failed" | "abandoned"> {
    const from = shown.path;
    const pending = { abandon() {} };
    const wait = new Promise<boolean>((resolve) => {
      pending.abandon = () => {
        this.#pending = undefined;
        if (isRecorded) this.#sandbox.history.remove(from);
        resolve(false);
      };
      void this.#load(route).then(resolve);
    });
    this.#pending = pending;
    const texts = this.#spinner?.texts;
    const cover = () => void this.#spinner?.during(texts ?? "", () => wait);
    if (texts) cover();
    const slow = texts ? undefined : setTimeout(cover, patience);
    const isLoaded = await wait;
    clearTimeout(slow);
    if (this.#pending !== pending) return "abandoned";
    this.#pending = undefined;
    return isLoaded ? "loaded" : "failed";
  }

  /** Loads the screen's widget, for a limited time. */
  async #load({ widget, path }: Route): Promise<boolean> {
    try {
      await inTime(this.#widgets.loadScreen(widget, path), loadLimit);
      if (!manager.has(path)) throw new Error("there is no such screen");
      return true;
    } catch (error) {
      reportFailure(`${path} could not be shown`, error);
      return false;
    }
  }

  #goTo(entry: ViewEntry, route: Route, options: NavigationOptions, isBack: boolean): void {
    const last = getActiveView();
    // The user has left it for a screen of the host's own, which the app does not hear of.
    if (last === entry) entry.view?.close();
    if (entry.view) this.#revisit(entry.view, options, isBack);
    const view = entry.view ?? this.#make(entry, options);
    globalEvent.emit("goTo:triggered", entry);

    if (last !== entry) Object.assign(shown, { path: entry.path, last: shown.path });
    local.set("currentPath", entry.path);
    this.#colourSafeArea(entry);
    if (last?.view && last !== entry) {
      if (last.view.eraseFromHistory) this.#sandbox.history.remove(last.path);
      globalEvent.emit("pageChange", entry.path, entry, last);
      this.#transitions.run(entry, last, options, isBack);
    } else {
      Object.assign(view.el, { hidden: false, inert: false });
      view.open();
      // The dashboard's work begins after its slide-in, and the first screen does not slide.
      if (entry.path === "vantrel_homescreen") view.afterTransition?.();
    }
    view.afterFinishOpen?.();
    callMethod(view, route.method ?? options.methodToCall, route.properties);
  }

  #make(entry: ViewEntry, options: NavigationOptions): Page {
    const pageOptions: PageOptions = {
      ...options,
      entry,
      sandbox: entry.sandbox,
      parentElement: this.#container,
    };
    const view = create(entry.View, pageOptions as never);
    entry.view = view;
    return view;
  }

  /** A forward step brings its own options; a step back without any finds the screen as it was. */
  #revisit(view: Page, options: NavigationOptions, isBack: boolean): void {
    const { restart, shouldReinitialize: when } = view;
    // Under the iOS host every navigation has the two options for its transition.
    const { removeTransition, delayTransition, ...own } = options;
    const isFresh = !isBack || Object.keys(own).length > 0;
    if (restart || when === "always" || when === (isBack ? "back" : "forward")) {
      view.reinitialize(isFresh ? options : view.options);
    } else if (isFresh) {
      view.options = { ...options, sandbox: view.options["sandbox"], entry: view.options["entry"] };
    }
  }

  #colourSafeArea({ colorStyle, cutoutBackground }: ViewEntry): void {
    const colour = cutoutBackground ?? (colorStyle === "dark" ? "#ffffff" : "#000000");
    this.#container.style.setProperty("--safe-area", colour === "none" ? "transparent" : colour);
  }

  /** For the given time, or until the back command has run. */
  #markBack(time?: number): void {
    clearTimeout(this.#backTimer);
    this.#isBack = time !== 0;
    if (time) {
      this.#backTimer = setTimeout(() => {
        this.#isBack = false;
      }, time);
    }
  }
}

function callMethod({ callable = {} }: Page, method: string | undefined, properties?: string): void {
  if (method !== undefined && Object.hasOwn(callable, method)) callable[method]?.(properties);
}

/** The maker's own pages may take the app's place. Any other page would get the phone's plugins too. */
function openExternalPage(address: string): void {
  const { origin, href } = new URL(address);
  const isOwn = [settings.website, settings.supportPage].some((page) => new URL(page).origin === origin);
  if (isOwn) window.location.replace(href);
  else reportFailure("an address of somebody else was not opened", origin);
}

interface HostNavigation extends Event {
  path: string;
  navigateOptions?: NavigationOptions;
}
