import type { HttpRequest, HttpResponse } from "../../src/plugins/http-client/definitions";
import { Emitter } from "../../src/runtime/emitter";
import type { ShellDevice } from "../../src/runtime/globals";
import type { Clock } from "../clock";
import type { Cloud } from "../cloud/cloud";
import type { RequestLog } from "../log";
import type { NewNode } from "../nodes/newNode";
import type { Router } from "../router/router";
import { Connection, type FarEnd } from "./connection";
import { NativeHost } from "./nativeHost";
import type { Permission } from "./permission";
import { type Plugin, type PluginFault, Subscription } from "./plugin";
import { appPlugins } from "./plugins/app";
import { appleHome } from "./plugins/appleHome";
import { bluetoothLe } from "./plugins/bluetoothLe";
import { files } from "./plugins/files";
import { httpClient } from "./plugins/httpClient";
import { keyboard } from "./plugins/keyboard";
import { networkInformation } from "./plugins/networkInformation";
import { networkManager } from "./plugins/networkManager";
import { permissionDiagnostics } from "./plugins/permissionDiagnostics";
import { pushPlugins } from "./plugins/push";
import { secureStore } from "./plugins/secureStore";
import { serviceDiscovery } from "./plugins/serviceDiscovery";
import { sharingPlugins } from "./plugins/sharing";
import type { NetworkRecord, WifiNetwork } from "./wifi";

export type ReachedRouter = Pick<Router, "address" | "hostName" | "scheme" | "answer">;

/** What the phone needs of the world around it. */
export interface Surroundings {
  readonly internet: { up: boolean };
  readonly cloud: Cloud;
  /** The home's own */
  readonly router: Router;
  readonly clock: Clock;
  readonly log: RequestLog;
  readonly newNodes: readonly NewNode[];
  /** Every Wi-Fi network that is on the air here, whoever's it is. */
  networks(): readonly WifiNetwork[];
  /** The routers that the phone reaches on a Wi-Fi network. */
  routersOn(wifi: string | undefined): readonly ReachedRouter[];
  /** Whether the line behind a Wi-Fi network works. */
  hasInternet(wifi: string | undefined): boolean;
  /** Takes a request to where it goes; `via` is the Wi-Fi network by which it leaves, if any. */
  carry(request: HttpRequest, via?: string): Promise<HttpResponse>;
}

interface PhoneEvents {
  /** A document event of the shell, with the fields that it carries. */
  event: [name: string, fields: Record<string, unknown>];
  /** The same from the iPhone's native host. */
  hostEvent: [name: string, fields: Record<string, unknown>];
  /** The phone has joined or left a Wi-Fi network. */
  network: [record: NetworkRecord];
  /** The soft keyboard's height in pixels; 0 when it is down. */
  keyboard: [height: number];
  /** What lies over the app, such as a web page; empty when it is closed. */
  browser: [shown: string];
  /** The app shows the screen of this path. */
  screen: [path: string];
  /** The app has ended, and its session storage with it. */
  closed: [];
}

/**
 * Which way requests take while the phone is on a Wi-Fi network:
 * - `wifi`: all by Wi-Fi
 * - `both`: what the Wi-Fi does not reach goes by mobile data
 * - `one`: all by mobile data while the Wi-Fi has no internet, as many Android phones do; then no router is in reach
 * - `vpn`: all through a tunnel that leads past the home. A phone that denies the app the local network does the same.
 */
export type Routing = "wifi" | "both" | "one" | "vpn";

/** What the app can ask of the phone that it runs on. */
export type PhoneModel = Pick<ShellDevice, "platform" | "version" | "model" | "uuid">;

const shared = { model: "Simulated phone", shellVersion: "1.0.0", uuid: "c0ffee0020260001" };
export const androidPhone: PhoneModel = { platform: "Android", version: "14", ...shared };
export const iPhone: PhoneModel = { platform: "iOS", version: "17.5", ...shared };

/**
 * The phone on which the app runs: where it stands, what its plugins answer, and what it remembers while the
 * app's page comes and goes.
 */
export class Phone {
  readonly world: Surroundings;
  readonly events = new Emitter<PhoneEvents>();
  readonly host = new NativeHost(this);
  /** Takes effect when the page loads next. */
  device: PhoneModel = androidPhone;
  /** The app as it was installed. */
  installed = { version: "1.0.0", build: "1" };
  /** The Wi-Fi network that the phone has joined. */
  wifi: string | undefined;
  wifiRadio = true;
  /** The phone reaches the internet without Wi-Fi. */
  mobileData = true;
  routing: Routing = "wifi";
  readonly connections: Readonly<Record<FarEnd, Connection>>;
  uses24Hour = false;
  /** Whether the app may know where the phone is; without that, networks have no names. */
  location: Permission = { isOn: true, status: "authorized" };
  /**
   * `staysOff`: the user says no when the app wants it switched on. `scanFails`: the next scan does. `isAway`: the
   * phone is in a room from which it reaches the Wi-Fi, but no new node over Bluetooth.
   */
  readonly bluetooth: Permission & { staysOff?: boolean; scanFails?: boolean; isAway?: boolean } = {
    isOn: true,
    status: "authorized",
  };
  locale = "en-US";
  /** Height in pixels of a notch in the display; 0 without one. */
  cutout = 0;
  /** Someone types on real keys: the soft keyboard stays away. */
  hardwareKeyboard = true;
  /** The soft keyboard makes the app's window lower, and lies below it. */
  keyboardResizes = false;
  readonly keyboardHeight = 300;
  /** The part of the screen that the soft keyboard covers now, in pixels. */
  keyboard = 0;
  /** What the phone shows over the app, such as a web page. */
  browser = "";
  /** Plugins that let the app down, by service name. */
  readonly faults = new Map<string, PluginFault>();
  /** What the secure store holds. */
  readonly secrets = new Map<string, string>();
  /** When the secure store begins to answer reads */
  secretsOpenAt = 0;
  /** Passphrases of the networks that the phone joins by itself. */
  readonly #known = new Map<string, string | undefined>();
  /** Taken off Wi-Fi by hand: the phone joins nothing by itself. */
  #isKeptOff = false;
  readonly #plugins: Readonly<Record<string, Plugin>>;

  constructor(world: Surroundings) {
    this.world = world;
    this.connections = { router: new Connection(world.clock), cloud: new Connection(world.clock) };
    this.#plugins = {
      AppleHomePlugin: appleHome(this),
      BluetoothLePlugin: bluetoothLe(this),
      FilesPlugin: files(this),
      HttpClientPlugin: httpClient(this),
      NetworkInformationPlugin: networkInformation(this),
      NetworkManagerPlugin: networkManager(this),
      PermissionDiagnosticsPlugin: permissionDiagnostics(this),
      SecureStorePlugin: secureStore(this),
      ServiceDiscoveryPlugin: serviceDiscovery(this),
      KeyboardPlugin: keyboard(this),
      ...appPlugins(this),
      ...pushPlugins(this),
      ...sharingPlugins(this),
    };
    const [home] = world.networks();
    if (home) this.joinAsUser(home.ssid);
  }

  get hasHost(): boolean {
    return this.device.platform === "iOS";
  }

  /** The plugins that this phone has. */
  get services(): string[] {
    return Object.keys(this.#plugins).filter(
      (service) =>
        this.faults.get(service) !== "missing" && !(this.hasHost && service === "StatusBarManagerPlugin"),
    );
  }

  /** The one answer of the app-version plugin, which comes with the page. */
  get appVersion(): { version: string; build: string } | undefined {
    return this.services.includes("AppVersionPlugin") ? this.installed : undefined;
  }

  /** The network that the phone is on, as long as it is on the air. */
  get network(): WifiNetwork | undefined {
    return this.world.networks().find(({ ssid }) => ssid === this.wifi);
  }

  get isOnline(): boolean {
    return this.usesMobileData ? this.mobileData : this.world.internet.up;
  }

  /** Requests to the internet leave by mobile data, if the phone has any. */
  get usesMobileData(): boolean {
    if (!this.network) return true;
    return ["both", "one"].includes(this.routing) && this.mobileData && !this.world.hasInternet(this.wifi);
  }

  /** The routers that the app reaches. */
  get routers(): readonly ReachedRouter[] {
    const isPastHome = this.routing === "vpn" || (this.routing === "one" && this.usesMobileData);
    return isPastHome ? [] : this.world.routersOn(this.wifi);
  }

  /** One plugin call of the app. */
  async exec(service: string, action: string, args: readonly unknown[]): Promise<unknown> {
    // Requests and reports stand in the log under the name of whoever gets them.
    const isCarrier =
      service === "HttpClientPlugin" ||
      service === "MintPlugin" ||
      service === "FilesPlugin" ||
      (service === "BluetoothLePlugin" && action === "write");
    if (!isCarrier) this.world.log.add("phone", `${service}.${action}`);
    const call = await this.#find(service, action);
    if (call instanceof Subscription) throw new Error(`${service}.${action} is a subscription: follow it`);
    return call(...(args as never[]));
  }

  /** Whether the call is one to `follow`. A plugin that lets the app down fails as any other call. */
  isSubscription(service: string, action: string): boolean {
    return !this.faults.has(service) && this.#plugins[service]?.[action] instanceof Subscription;
  }

  /** A call that goes on answering until it is stopped. */
  follow(
    service: string,
    action: string,
    args: readonly unknown[],
    onAnswer: (answer: unknown) => void,
  ): () => void {
    const call = this.#plugins[service]?.[action];
    this.world.log.add("phone", `${service}.${action}`);
    if (!(call instanceof Subscription)) throw new Error(`${service}.${action} answers once`);
    return call.start(onAnswer, ...(args as never[]));
  }

  /** Joins a network on the air; a known one needs no passphrase. False when the passphrase is wrong. */
  join(ssid: string, passphrase = this.#known.get(ssid)): boolean {
    const network = this.world.networks().find((candidate) => candidate.ssid === ssid);
    if (!network || !this.wifiRadio || (network.passphrase ?? "") !== (passphrase ?? "")) return false;
    this.#known.set(ssid, passphrase);
    this.#isKeptOff = false;
    if (this.wifi !== ssid) this.#move(ssid);
    return true;
  }

  /** The user types the right passphrase, whatever it is. */
  joinAsUser(ssid: string): boolean {
    return this.join(ssid, this.world.networks().find((network) => network.ssid === ssid)?.passphrase ?? "");
  }

  /** From now on it joins this network by itself, when it has no other. */
  learn({ ssid, passphrase }: WifiNetwork): void {
    this.#known.set(ssid, passphrase);
  }

  /** Stays off until it is told to join again. */
  leave(): void {
    this.#isKeptOff = true;
    if (this.wifi !== undefined) this.#move(undefined);
  }

  forget(ssid: string): void {
    this.#known.delete(ssid);
    this.look();
  }

  switchRadio(on: boolean): void {
    this.wifiRadio = on;
    this.#isKeptOff = false;
    this.look();
  }

  /**
   * To be called when networks have come, gone or changed their passphrase: the phone drops off a network
   * that is gone, and joins one that it knows.
   */
  look(): void {
    const fits = ({ ssid, passphrase }: WifiNetwork) =>
      this.#known.has(ssid) && (this.#known.get(ssid) ?? "") === (passphrase ?? "");
    const usable = this.wifiRadio && !this.#isKeptOff ? this.world.networks().filter(fits) : [];
    if (usable.some(({ ssid }) => ssid === this.wifi)) return;
    const next = usable[0]?.ssid;
    if (next !== this.wifi) this.#move(next);
  }

  /** A text field of the app has got the focus, or lost it. */
  focus(isText: boolean): void {
    this.moveKeyboard(isText && !this.hardwareKeyboard ? this.keyboardHeight : 0);
  }

  moveKeyboard(height: number): void {
    if (this.keyboard === height) return;
    this.keyboard = height;
    this.events.emit("keyboard", height);
  }

  /** What the system tells the app about the network. */
  get networkRecord(): NetworkRecord {
    const { network } = this;
    if (network) {
      return { ssid: network.ssid, ipAddress: network.phoneAddress, networkType: "WIFI", connected: true };
    }
    const networkType = this.mobileData ? "MOBILE" : "NONE";
    return { ssid: "", ipAddress: "", networkType, connected: this.mobileData };
  }

  /** The app goes to the background. */
  pause(): void {
    this.events.emit("event", "pause", {});
  }

  resume(): void {
    this.events.emit("event", "resume", {});
    if (this.hasHost) this.host.renewToken();
  }

  pressBack(): void {
    if (this.browser) this.closeBrowser();
    else this.events.emit("event", "backbutton", {});
  }

  showBrowser(shown: string): void {
    this.browser = shown;
    this.events.emit("browser", shown);
  }

  /** Another app of the phone: ours is in the background until the user comes back. */
  visit(shown: string): Promise<void> {
    this.showBrowser(shown);
    this.pause();
    return new Promise((done) => {
      this.events.once("browser", () => {
        this.resume();
        done();
      });
    });
  }

  closeBrowser(): void {
    if (this.browser) this.showBrowser("");
  }

  #move(ssid: string | undefined): void {
    this.wifi = ssid;
    this.events.emit("network", this.networkRecord);
    if (this.hasHost) this.host.send("connectionStatus", { ...this.networkRecord });
  }

  async #find(service: string, action: string) {
    const fault = this.faults.get(service);
    const call = this.#plugins[service]?.[action];
    if (fault === "silent") return new Promise<never>(() => {});
    if (!call || fault === "missing") throw new Error(`the phone has no ${service}.${action}`);
    if (fault === "failing") throw new Error(`${service} failed`);
    return call;
  }
}
