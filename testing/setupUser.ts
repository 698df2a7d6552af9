import { vi } from "vitest";
import { orders } from "../simulator/orders";
import type { World } from "../simulator/world";
import type { MachineTransition } from "../src/runtime/machine";
import type { SetupContext } from "../src/shared/machines/setup/context";
import type { SetupEvent } from "../src/shared/machines/setup/events";
import type { StartOptions } from "./arrange";
import { type App, startApp } from "./startApp";

type Transition = MachineTransition<SetupContext>;

/** The screens that the machines have asked for */
const opened = vi.hoisted(() => [] as { name: string; machine: Transition }[]);

// A machine's screen is noted in place of being drawn.
vi.mock("../src/runtime/navigate", () => {
  const navigate = (path: string, options?: { machine?: Transition }) => {
    const name = path.replace("vantrel_nodes_setup/", "");
    const machine = path.startsWith("vantrel_connectivity") ? undefined : options?.machine;
    if (machine) opened.push({ name, machine });
    else window.sandbox?.globalEvent.emit("navigate", path, options);
  };
  return { navigate, navigateUnchecked: navigate };
});

export const typed = {
  ssid: "Anchor & Chain",
  passphrase: "eight-bells-1805",
  adminPassword: "Bosun-whistle-7!",
  names: ["Hall", "Attic", "Shed"],
};

/** The event that a screen sends, and what the screen or the household does first */
type Answer = string | [event: string, before: (user: SetupUser) => unknown];

const joinSetupWifi: Answer = ["NEXT", ({ world }) => orders.phoneJoinsSetupWifi(world)];
const joinNewWifi: Answer = ["NEXT", ({ world, parent }) => world.phone.joinAsUser(parent.networkName)];

/** The straight road, with the owner's account */
const usualAnswers: Record<string, Answer> = {
  startSetup: "START",
  resumeSetup: "YES",
  grantPermissions: "NEXT",
  termsAndConditions: "ACCEPT",
  plugNode: "NEXT",
  connectModem: "NEXT",
  moreNodes: "NEXT",
  doneBooting: "NEXT",
  checkCloudFail: "NEXT",
  cloudUnavailable: "NEXT",
  tmpWifiSetup: joinSetupWifi,
  signUp: "LOGIN",
  login: ["DONE", (user) => user.signIn()],
  routerPassword: ["setRouterPassword", (user) => user.setRouterPassword()],
  askToReplace: "NO",
  wifiSettings: ["SAVE", (user) => user.typeWifi()],
  "wifiSettings/transferError": ["SAVE", (user) => user.typeWifi()],
  connectToNewWifi: joinNewWifi,
  "connectToNewWifi/showError": joinNewWifi,
  nodeLocation: ["SAVE", (user) => user.typeName()],
  addNode: "DONE",
  placementTip: "PLUGIN",
  successSetup: "NEXT",
  moveNodesBack: "FINISHED",
  disconnectOld: "NEXT",
  customizePowerTable: "DECLINE",
  diagnostics: "NEXT",
  personalize: "DASHBOARD",
};

/** Somebody who goes through setup without its screens: answers each as the real one would. */
export class SetupUser {
  readonly app: App;
  readonly answers: Record<string, Answer | undefined>;

  constructor(app: App, answers: Record<string, Answer | undefined>) {
    this.app = app;
    this.answers = { ...usualAnswers, ...answers };
  }

  get world(): World {
    return this.app.world;
  }

  /** The router of the first new node */
  get parent() {
    return (this.world.newNodes[0] as World["newNodes"][number]).router;
  }

  get screens(): string[] {
    return opened.map(({ name }) => name);
  }

  get screen(): string {
    return opened.at(-1)?.name ?? "";
  }

  /** The record that the present screen has */
  get machine(): Transition {
    return (opened.at(-1) as (typeof opened)[number]).machine;
  }

  async start(event: SetupEvent, fields: Partial<SetupContext> = {}): Promise<void> {
    const { setupMachine } = await import("../src/shared/machines/setupMachine");
    Object.assign(setupMachine.context, fields);
    setupMachine.send(event);
    await this.app.wait(1);
  }

  async send(event: string): Promise<void> {
    this.machine.service.send(event);
    await this.app.wait(0.5);
  }

  /** Closes the app and opens it again. */
  async reopen(): Promise<void> {
    opened.length = 0;
    sessionStorage.clear();
    await this.app.restart();
  }

  /** Answers screens until the goal is reached: a screen's name, or a condition. */
  async goTo(goal: string | (() => unknown)): Promise<void> {
    const isThere = typeof goal === "string" ? () => this.screen === goal : goal;
    for (let steps = 0; steps < 80; steps++) {
      await this.app
        .until(() => isThere() || this.#due(), 900)
        .catch((cause) => {
          throw new Error(`Setup stands still on ${this.screen}: ${this.#history()}`, { cause });
        });
      if (isThere()) return;
      const [event, before] = [this.#due()].flat() as Extract<Answer, unknown[]>;
      await this.app.finish(Promise.resolve(before?.(this)));
      await this.app.wait(3);
      if (event === "setRouterPassword") this.machine.event.emit(event, typed.adminPassword);
      else this.machine.service.send(event);
    }
    throw new Error(`Setup goes in circles: ${this.#history()}`);
  }

  /** To the restart at the end of setup, and on to the dashboard. */
  async finish(): Promise<void> {
    const { restarts } = this.app;
    await this.goTo(() => this.app.restarts > restarts);
    opened.length = 0;
    await this.app.until(() => document.querySelector(".homescreen.live"));
  }

  signIn(): Promise<void> {
    const [{ username, password } = { username: "", password: "" }] = this.world.cloud.accounts.values();
    return this.app.sandbox.authentication.cloud({ username, password });
  }

  async setRouterPassword(): Promise<void> {
    const { vrex } = await import("../src/corvex-lib/corvex-vrex");
    await vrex.send("/core/SetAdminPassword", { adminPassword: typed.adminPassword, passwordHint: "" });
  }

  async typeWifi(): Promise<void> {
    const { nodeSettings } = await import("../src/extensions/models/wireless/nodeSettings");
    const { ssid, passphrase } = typed;
    nodeSettings.set({ ssid, passphrase });
    Object.assign(this.machine.context.device, { ssid, passphrase });
    this.app.sandbox.globalEvent.emit("radioInfo", nodeSettings.getRadios());
  }

  typeName(): void {
    const { device } = this.machine.context;
    const index = this.world.newNodes.findIndex(({ macAddress, serialNumber }) =>
      device.serialNumber ? device.serialNumber === serialNumber : device.macAddress === macAddress,
    );
    device.deviceLocation = typed.names[index];
  }

  #due(): Answer | undefined {
    const answer = this.answers[this.screen];
    return answer && this.machine.service.can([answer].flat()[0] as string) ? answer : undefined;
  }

  #history(): string {
    const states = this.app.log.flatMap(
      (line) => /^(?:loading view:|no view for )(.*)/.exec(line)?.[1] ?? [],
    );
    return [...states.slice(-25), ...this.app.errors].join("\n");
  }
}

export async function startSetup({
  answers = {},
  ...options
}: StartOptions & { answers?: Record<string, Answer | undefined> } = {}): Promise<SetupUser> {
  opened.length = 0;
  return new SetupUser(await startApp({ scene: "newHomePluggedIn", ...options }), answers);
}
