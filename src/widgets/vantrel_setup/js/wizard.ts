import * as v from "valibot";
import { type BrowserHandle, inAppBrowserPlugin as browser } from "../../../plugins/in-app-browser";
import { keyboardPlugin } from "../../../plugins/keyboard";
import { device } from "../../../runtime/device";
import type { Sandbox } from "../../../runtime/sandbox";
import { settings } from "../../../runtime/settings";
import { joinNewWifi } from "./newWifi";
import { cookies, scripts, wizardStyles } from "./scripts";

/** What the user has done in the wizard */
export interface Outcome {
  loginWithCredentials: boolean;
  createAccount: boolean;
  /** The settings were not skipped. */
  checkRouterSettings: boolean;
  /** Known from the wizard's last page on */
  adminPassword?: string;
}

const outsideWizard = /\/$|login\.html|home\.html|mobile-browser-unsupported\.html|generic_error\.html/;
const wifiPage = "change_radio_settings.html";
/** The wizard's server refuses a browser without cookies. */
const windowOptions = "location=no,toolbar=no,clearcache=no,clearsessioncache=no";
const cookiePause = 1000;

const WifiCookie = v.pipe(v.string(), v.parseJson(), v.strictTuple([v.string(), v.string()]));

/** A script fails when its page has gone meanwhile; the next page or the window's end then carries on. */
const run = (script: string) => browser.executeScript(script).catch(() => undefined);

export function isSignedInToCloud({ connectivity }: Sandbox): boolean {
  const { loginType, token } = connectivity.getCredentials();
  return loginType === "cloud" && Boolean(token);
}

/** One run of the router's web wizard in the in-app browser */
export class Wizard {
  readonly #sandbox: Sandbox;
  readonly #address: string;
  readonly #outcome: Outcome = {
    loginWithCredentials: false,
    createAccount: false,
    checkRouterSettings: false,
  };
  #page = "";
  #cookieTimer: ReturnType<typeof setInterval> | undefined;
  #passwordRead: Promise<void> | undefined;
  #end = () => {};
  #hasEnded = false;

  constructor(sandbox: Sandbox, address: string) {
    this.#sandbox = sandbox;
    this.#address = address;
  }

  /** Resolves once the wizard has ended; at once, with nothing, where the app cannot follow it. */
  async run(): Promise<Outcome | undefined> {
    await this.#deleteCookies();
    const handle = this.#sandbox.util.inAppBrowser.open(this.#address, "_blank", windowOptions);
    if (!handle) return undefined;
    // The bar's "Done" is the only way to close the wizard's drop-down lists.
    if (device.os === "ios") void keyboardPlugin.hideAccessoryBar(false);
    await this.#follow(handle);

    this.#hasEnded = true;
    clearInterval(this.#cookieTimer);
    await this.#passwordRead;
    await browser.close().catch(() => {});
    await this.#deleteCookies();
    void keyboardPlugin.hideAccessoryBar(true);
    return this.#outcome;
  }

  #follow(handle: BrowserHandle): Promise<void> {
    handle.on("loadstart", (url) => this.#onLoadStart(url));
    handle.on("loadstop", (url) => this.#onLoadStop(url));
    return new Promise((end) => {
      this.#end = end;
      handle.on("loaderror", () => end());
      handle.on("exit", end);
    });
  }

  #onLoadStart(url: string): void {
    if (this.#hasEnded) return;
    const outcome = this.#outcome;
    this.#page = url;
    outcome.loginWithCredentials ||= url.includes("login-simple.html");
    outcome.createAccount ||= url.includes("create-account");
    outcome.checkRouterSettings ||= url.includes("check_router_settings.html");
    if (outsideWizard.test(url) || outcome.loginWithCredentials || outcome.createAccount) this.#end();
  }

  #onLoadStop(url: string): void {
    if (this.#hasEnded) return;
    const isApple = device.os === "ios";
    browser.insertCSS(wizardStyles).catch(() => {});
    if (isApple) void run(scripts.openLikeLinks);
    void run(scripts.allowLeaving);

    if (outsideWizard.test(url)) this.#end();
    if (url.includes(wifiPage)) this.#watchWifi();
    if (url.includes("change_router_password.html")) {
      clearInterval(this.#cookieTimer);
      this.#sandbox.connectivity.endReconnect();
      void run(scripts.watchAdminPassword);
    }
    if (url.includes("congratulations.html")) this.#passwordRead = this.#takeAdminPassword();
    if (url.includes("account_intro.html") && isSignedInToCloud(this.#sandbox)) this.#end();
    if (url.includes("/eula/") && isApple) void run(scripts.addCloseControl);
  }

  #watchWifi(): void {
    void run(scripts.watchWifi);
    clearInterval(this.#cookieTimer);
    this.#cookieTimer = setInterval(() => void this.#takeWifi(), cookiePause);
  }

  async #takeWifi(): Promise<void> {
    const cookie = v.safeParse(WifiCookie, await run(scripts.read(cookies.wifi)));
    if (!cookie.success || this.#hasEnded) return;
    clearInterval(this.#cookieTimer);
    void run(scripts.delete(cookies.wifi));
    const hasJoined = await joinNewWifi(this.#sandbox, ...cookie.output);
    if (hasJoined && !this.#hasEnded && this.#page.includes(wifiPage)) void run(scripts.goToRouterPassword);
  }

  async #takeAdminPassword(): Promise<void> {
    const typed = await run(scripts.read(cookies.admin));
    const adminPassword =
      (typeof typed === "string" && typed) || (this.#outcome.adminPassword ?? settings.factoryAdminPassword);
    this.#outcome.adminPassword = adminPassword;
    void run(scripts.delete(cookies.admin));
    this.#sandbox.nativeCommunicationsManager.sendInfoToNative({ type: "adminPassword", adminPassword });
  }

  #deleteCookies(): Promise<void> {
    return browser.deleteCookies(this.#address, Object.values(cookies)).catch(() => {});
  }
}
