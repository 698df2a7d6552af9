import { onTestFinished } from "vitest";
import { reportsOf } from "../../simulator/cloud/reports";
import { sharingOf } from "../../simulator/phone/plugins/sharing";
import { strayedSecrets } from "../../simulator/router/secretWatch";
import { UNFINISHED_OPTIN } from "../../src/extensions/notifications/notificationStrings";
import { maskText } from "../../src/libs/log/mask";
import { controls, namesOf, textOf, visible, withinReach } from "../screen";
import type { App } from "../startApp";
import { brokenText } from "../user";
import { nameOf, writesOf } from "./requests";
import { secrets } from "./typing";

/** Seconds; a firmware update is the longest thing that the app waits for. */
const longestWork = 20 * 60;
const longestBlank = 5;
/** Seconds after a tap, or after its spinner, within which a write belongs to it */
const afterglow = 3;

const programError = /\b(Type|Range|Reference|Syntax)Error\b|^Mint Log Error|^listener of|could not be shown/;
const leak = new RegExp(
  [...secrets, ...secrets.map((secret) => btoa(`admin:${secret}`).replace(/=+$/, ""))]
    .map((secret) => secret.replaceAll("+", "\\+"))
    .concat("\\b(access|refresh)-\\d+")
    .join("|"),
);

/** Buttons whose name asks for a change */
const asking =
  /^(save|apply|yes|ok|okay|done|continue|next|add|create|delete|remove|clear|restart|reset|update|start|send|submit|turn|enable|disable|pause|resume|block|unblock|allow|eject|renew|release|try again|retry|log in|verify|resend|change|confirm|connect|scan|check|run|use|set up|reserve|i don't have|parental controls off)\b/i;

/** Lists in which choosing a row is the request */
const pickers = /parental_controls\/(deviceList|selectOtherDeviceRules)$/;

const asksForWrite = (control: HTMLElement, path: string): boolean =>
  control.matches(`${controls.switch}, input[type=radio], input[type=range], [role=radio]`) ||
  (!control.matches(".menuItem") && asking.test(namesOf(control)[0] ?? "")) ||
  (pickers.test(path) && control.matches(".row"));

const spinners = () =>
  visible(".spinner:not(.finished), [aria-busy=true], dialog [role=progressbar]").filter(
    (spinner) => !spinner.closest(".puller"),
  );

/** An iPhone's host covers the first screen with its own sign-in. */
export const isWithHost = ({ world, path }: App): boolean => world.phone.hasHost && path === "vantrel_login";

/** What must hold whatever the user does. Each check throws what it has found. */
export class Checks {
  readonly #app: App;
  readonly #findings: string[] = [];
  /** What went to the usage reports and to the iPhone's host, before the simulator masks it */
  readonly #reported: string[] = [];
  #linesRead = 0;
  #requestsUnderWay = 0;
  #mayWriteUntil = 0;
  #lastSpeedCheck = 0;

  constructor(app: App) {
    this.#app = app;
    this.#watchErrors();
    this.#watchWrites();
    this.#watchReports();
  }

  noteTap(control: HTMLElement): void {
    if (asksForWrite(control, this.#app.path)) this.allowWrites();
  }

  allowWrites(): void {
    this.#mayWriteUntil = Date.now() + afterglow * 1000;
  }

  /** Lets time pass, until `isDone` at the latest. The work that a tap has begun keeps its right to write. */
  async wait(seconds: number, isDone: () => unknown = () => false): Promise<void> {
    const end = Date.now() + seconds * 1000;
    while (Date.now() < end && !isDone()) {
      const mayWrite = Date.now() <= this.#mayWriteUntil;
      if (mayWrite && (this.#requestsUnderWay > 0 || spinners().length > 0)) this.allowWrites();
      await this.#app.wait(Math.min((end - Date.now()) / 1000, mayWrite ? 1 : 5));
    }
  }

  async afterStep(): Promise<void> {
    const text = textOf(document.body);
    const isDrawn = () => textOf(document.body) !== "" || spinners().length > 0;
    if (text === "") await this.wait(longestBlank, isDrawn);
    if (text === "" && !isDrawn()) this.#findings.push("The screen is blank");
    const broken = brokenText.exec(text);
    if (broken) this.#findings.push(`The screen shows "${broken[0]}"`);

    this.#findings.push(...strayedSecrets.splice(0));

    const lines = this.#app.log.slice(this.#linesRead);
    this.#linesRead += lines.length;
    const error = lines.find((line) => programError.test(line));
    if (error) this.#findings.push(`Uncaught error: ${error}`);

    const { cloud, phone } = this.#app.world;
    // The app's own log, which a development build leaves off, masks each line so.
    this.#findSecret("the log", lines.map(maskText));
    // Sharing the Wi-Fi is meant to send its password.
    const emails = sharingOf(phone).emails.filter(({ subject }) => !subject?.startsWith("Connect to"));
    this.#findSecret("a report", [this.#reported.splice(0), reportsOf(cloud).uploads, emails]);
    this.#findSecret("plain storage", [{ ...localStorage }, { ...sessionStorage }]);
    if (this.#findings.length > 0) throw new Error(this.#findings.join("\n"));
  }

  /** In a home without trouble every spinner ends, and leaves something to tap. */
  async comesToRest(): Promise<void> {
    const isAtRest = () =>
      isWithHost(this.#app) || (spinners().length === 0 && withinReach(controls.button).length > 0);
    await this.wait(longestWork, isAtRest);
    if (!isAtRest()) throw new Error(`The screen is stuck: it still waits after ${longestWork} s`);
  }

  #findSecret(place: string, content: unknown): void {
    const text = JSON.stringify(content);
    const found = leak.exec(text);
    if (!found) return;
    this.#findings.push(
      `A secret is in ${place}: ${text.slice(Math.max(0, found.index - 200), found.index + 60)}`,
    );
  }

  #watchErrors(): void {
    const note = (error: unknown) =>
      this.#findings.push(`Uncaught error: ${error instanceof Error ? error.stack : JSON.stringify(error)}`);
    // Vitest hands the window's errors on to Node.
    for (const event of ["uncaughtException", "unhandledRejection"]) {
      process.on(event, note);
      onTestFinished(() => void process.off(event, note));
    }
  }

  #watchWrites(): void {
    const { world } = this.#app;
    const carry = world.carry.bind(world);
    world.carry = (request, via) => {
      if (nameOf(request).endsWith("HealthCheckProgress")) this.#lastSpeedCheck = Date.now();
      // The speed check of prioritization outlives its screen, and then stores what it has measured. One that an
      // outage has ended turns priority off after the outage.
      const isMeasured = Date.now() - this.#lastSpeedCheck < 600_000;
      // A yes to notifications that was cut short is finished by the next start.
      const isOptingIn = localStorage.getItem(UNFINISHED_OPTIN) !== null;
      const writes = writesOf(request).filter(
        (write) =>
          !(isMeasured && write === "/qos/SetQoSSettings") &&
          !(isOptingIn && /eventsubscriptions|self\/preferences$/.test(write)),
      );
      // Setup is one long request of the user's.
      const isAskedFor = Date.now() <= this.#mayWriteUntil || this.#app.sandbox?.connectivity?.isSetup;
      if (writes.length > 0 && !isAskedFor)
        this.#findings.push(`A write without a tap: ${writes.join(", ")}`);
      // A save may wait its turn behind a read that gets no answer.
      this.#requestsUnderWay++;
      const answer = carry(request, via);
      void Promise.race([answer.catch(() => {}), world.clock.sleep(60_000)]).then(
        () => this.#requestsUnderWay--,
      );
      return answer;
    };
  }

  #watchReports(): void {
    const { phone } = this.#app.world;
    const exec = phone.exec.bind(phone);
    phone.exec = (service, action, args) => {
      if (service === "MintPlugin") this.#reported.push(JSON.stringify(args));
      return exec(service, action, args);
    };
  }
}
