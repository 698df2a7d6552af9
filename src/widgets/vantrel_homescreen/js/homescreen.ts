import menuIcon from "icon:menu";
import { html } from "lit-html";
import { vrex } from "../../../corvex-lib/corvex-vrex";
import { showKept } from "../../../extensions/authentication/showKept";
import { PageBaseView } from "../../../extensions/views/pageBaseView";
import { icon } from "../../../partials/icon";
import { globalEvent } from "../../../runtime/globalEvent";
import { afterTap, holdIdleWork, releaseIdleWork } from "../../../runtime/idle";
import { Lazy } from "../../../runtime/lazy";
import { navigateUnchecked } from "../../../runtime/navigate";
import type { OptionsOf } from "../../../runtime/screenPaths";
import { local, session } from "../../../runtime/store";
import { t } from "../../../runtime/text/translate";
import type { DashboardTile } from "../../../shared/tile";
import { type Glance, glance, nameless } from "./glance";
import { hero } from "./hero";
import { makeTiles, tileList } from "./tiles";

declare module "../../../runtime/globalEvent" {
  interface GlobalEvents {
    /** The dashboard is shown: its tiles read anew. */
    "navigate:dashboard": [];
    /** What the router can do, and who is there, may have changed. */
    slaveDevicesFetched: [];
    /** The first read of the router's main settings has ended, well or not. */
    afterTransactionFinish: [];
  }
}

/** An interruption this short is not worth a word. */
const offlineDelay = 2000;
/** For so long the router's first answers go before whatever loads ahead of its use. */
const headStart = 2000;

/** The home screen: one instance for the app's run. */
export class Homescreen extends PageBaseView<OptionsOf<"vantrel_homescreen">> {
  override viewName = "homescreen";
  override headerText = "Dashboard";
  /** The iPhone's host draws a dashboard of its own; this one works behind it. */
  hasNativeDashboard = false;
  isOnline = true;
  /** The sign-in that led here has just read the router. */
  notCached = false;
  /** What is shown came from the router in this run. */
  updatedFromRouter = false;
  readonly repeatsReads = true;
  #home!: Glance;
  #tiles: ReadonlyMap<string, DashboardTile> = new Map();
  readonly #live = new Lazy(() => import("./live"));
  #goingOffline: ReturnType<typeof setTimeout> | undefined;
  #isResuming = false;

  override events = {
    "tap .devices": (event: Event) => afterTap(event, () => this.navigate("vantrel_devicelist")),
    "tap .menu--hamburger": () => this.#toggleMenu(),
  };

  override beforeRender(): void {
    const { connectivity, nativeCommunicationsManager, HeraldsManager } = this.sandbox;
    this.#home = glance(this.sandbox);
    this.notCached = this.options.notCached === true;
    this.hasNativeDashboard = nativeCommunicationsManager.getVersion() !== false;
    this.el.classList.toggle("behindHost", this.hasNativeDashboard);
    const { isNodesRouter } = connectivity;
    const isCloud = connectivity.getCredentials().loginType === "cloud";
    const { hasNativeDashboard } = this;
    this.#tiles = makeTiles(tileList({ isNodesRouter, isCloud, hasNativeDashboard }), this.sandbox);
    showKept();
    if (!hasNativeDashboard) holdIdleWork(headStart);

    new HeraldsManager(this).init();
    // These count also while another screen is shown.
    globalEvent.on("connectivity:offline", this.#expectOffline);
    globalEvent.on("connectivity:online", this.#goOnline);
    // The rest of the code loads while this is laid out, and begins its work when all of it is on the screen.
    requestAnimationFrame(() => {
      this.#live.run(() => {});
      if (isCloud) this.sandbox.authentication.preloadCloud();
    });
    setTimeout(() => void this.#goLive());
  }

  override hasBackButton(): boolean {
    return false;
  }

  override headerStart() {
    return html`
      <button id="hamburgerIcon" class="menu--hamburger" aria-label=${t("Menu")}>
        ${icon(menuIcon)}
      </button>
    `;
  }

  override content() {
    const { isInBridgeMode } = this.#home;
    const hidden = isInBridgeMode ? "vantrel_parental_controls" : "vantrel_bridgemode";
    const tiles = [...this.#tiles].filter(([widget]) => widget !== hidden);
    return html`
      ${hero({ ...this.#home, isOnline: this.isOnline })}
      <div class="tiles">${tiles.map(([, { el }]) => el)}</div>
    `;
  }

  override afterOpen(): void {
    this.#followRestartPath();
    local.remove("setup:started");
    if (this.sandbox.device.os === "ios") session.set("dashboardLoaded", true);
    for (const tile of this.#tiles.values()) tile.open();
    this.afterSync();
  }

  override listen(): void {
    for (const event of ["bridgeModeEnabled", "bridgeModeDisabled"] as const) {
      this.listenTo(globalEvent, event, () => this.afterSync());
    }
  }

  override afterTransition(): void {
    this.sandbox.uiInterface.hideSpinner();
    if (!this.#isResuming) globalEvent.emit("navigate:dashboard");
    this.#isResuming = false;
    // Behind the host's dashboard the data come from the host, never from the router.
    if (this.updatedFromRouter || this.hasNativeDashboard) {
      this.$(".content")?.scrollTo?.(0, 0);
      this.refresh();
    }
    globalEvent.emit("menu:on");
  }

  override onResume(): void {
    this.#isResuming = true;
    this.sandbox.homeKit.resetHomeKitPairedFlags();
    this.afterOpen();
  }

  override afterClose(): void {
    for (const tile of this.#tiles.values()) tile.close();
    globalEvent.emit("heralds:clear");
  }

  override backButtonCallback(): void {
    this.sandbox.util.appNavigator.exitApp();
  }

  /** Lets the tiles read what they show, while they are shown. */
  override fetch(): void {
    if (!this.isOpen) return;
    for (const tile of this.#tiles.values()) this.#live.run(({ readTile }) => readTile(this, tile));
  }

  /** Draws the home as it is known now. */
  readonly afterSync = (): void => {
    const now = glance(this.sandbox);
    // An answer that was dropped is about to come anew.
    const { routerName = this.#home.routerName, devices = this.#home.devices } = now;
    this.#home = { ...now, routerName, devices };
    const { device, otherNetwork } = this.sandbox.connectivity.iceMachine?.context ?? {};
    // The offline screens may be about another home.
    const own = otherNetwork?.ownDevice ?? device;
    if (own) own.routerName = routerName ?? nameless();
    const isMotionRouter = vrex.isServiceSupported("/motionsensing/MotionSensing");
    document.documentElement.classList.toggle("isMotionRouter", isMotionRouter);
    this.el.classList.toggle("live", this.updatedFromRouter);
    if (this.updatedFromRouter) releaseIdleWork();
    this.update();
    globalEvent.emit("slaveDevicesFetched");
  };

  /** The check raises the herald by itself. */
  startFWUpdate(): void {
    new Lazy(() => import("../../../shared/firmwareUpdate/check")).run(({ fwCheck }) =>
      fwCheck(this.sandbox),
    );
  }

  async #goLive(): Promise<void> {
    await this.#live.use(({ goLive }) => goLive(this));
  }

  /** Everything on the dashboard is read anew, or is fresh. */
  refresh(): void {
    this.fetch();
    this.#live.loaded?.keepFollowing(this.sandbox);
  }

  /** Where a restart was to lead. A sign-in screen is found by the landing screen, which forgets the path itself. */
  #followRestartPath(): void {
    const path = session.get("restartPath");
    if (path === null) return;
    // The iPhone's host has asked already, on a sign-in of its own.
    const isDone = ["/", ""].includes(path) || (this.hasNativeDashboard && path.startsWith("vantrel_login/"));
    const isSignIn = !isDone && /cloudlogin|adminlogin/i.test(path);
    if (!isSignIn) session.remove("restartPath");
    if (isDone) return;
    if (!isSignIn) this.sandbox.nativeCommunicationsManager.showWebview();
    navigateUnchecked(isSignIn ? "vantrel_login/nodesLogin" : path, {});
  }

  /** The menu comes right after the dashboard. A tap that was quicker opens it as soon as it is there. */
  #toggleMenu(): void {
    if (globalEvent.listeners("menu:toggle").length > 0) globalEvent.emit("menu:toggle");
    else {
      globalEvent.once("router:loaded", this.#toggleMenu, this);
      releaseIdleWork();
      globalEvent.emit("preload", "vantrel_menu");
    }
  }

  readonly #expectOffline = (): void => {
    clearTimeout(this.#goingOffline);
    this.#goingOffline = setTimeout(() => this.#setOnline(false), offlineDelay);
  };

  /** The phone is on another network, or a check has ended. Whether the line is up, the connection's machine knows. */
  readonly #goOnline = (): void => {
    clearTimeout(this.#goingOffline);
    const { isOffline, hasSeenOffline } = this.sandbox.connectivity.iceMachine?.context ?? {};
    this.#setOnline(!isOffline && !hasSeenOffline);
  };

  #setOnline(isOnline: boolean): void {
    this.isOnline = isOnline;
    // Without the internet there is no update to get.
    this.el.classList.toggle("offline", !isOnline);
    this.afterSync();
  }
}
