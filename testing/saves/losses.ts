/*
 * Drives the real app against a simulated router and cloud, and checks what the user is told when
 * a write fails or its answer is lost. Each row starts a Saver, which performs the edit, and from
 * then on a DOM observer collects the messages on the screen. Each attempt installs a fault,
 * saves, waits for the end and compares three things: the stored value, the shown value and the
 * words of the app. The collected messages belong to one attempt and are reset by the save, so
 * checks must follow the save they are about.
 */
import { describe, expect, onTestFinished, test, vi } from "vitest";
import { orders } from "../../simulator/orders";
import type { Staged } from "../../simulator/staging";
import { controls, describeScreen, findControl, isShown } from "../screen";
import { type App, startApp } from "../startApp";
import type { Save, Saves, Step } from "./row";

/**
 * Recognises writes by two forms of action: a path whose later part begins with a verb such as
 * Set, or an HTTP method followed by a path. "PUT /x" is a write and "GET /x" is not. A row can
 * replace this through its sends field.
 */
const usualWrites =
  /^\/.*\/(Set|Add|Remove|Delete)|^(PUT|PATCH|DELETE) |^POST .*\/(actions|run|passwordchanges|mfa-validate)$/;

/**
 * Kept apart from the wider pattern for failures because it says outright that the value was not
 * stored, which must not appear once it has been.
 */
const notSaved = /not (been )?saved|failed to save|cannot be turned/;
const cannotTell = /can't tell/;
/**
 * Joins the sources with a bar, so /a/ and /b/ become /a|b/. Flags are not carried over, so the
 * patterns passed in must work without them.
 */
const anyOf = (...messages: RegExp[]) => new RegExp(messages.map(({ source }) => source).join("|"));
const failed = anyOf(notSaved, /went wrong|unexpected error/);
const spinner = ":not(.puller) > .spinner:not(.finished), [aria-busy=true], [role=progressbar]";
const messages = "[role=alert], .error, dialog, .tile, .storageEntry, .problem, .errorHandlerMessage";
/** Seconds after which every save has ended */
const longestSave = 400;

/** The losses that leave the old value. Without a fault, router and cloud are silent. */
const failures: { name: string; fault?: Staged }[] = [
  { name: "a refusal", fault: { result: "_ErrorUnexpected", status: 409 } },
  { name: "a lost request", fault: { cut: "request" } },
  { name: "silence" },
];

/**
 * A promise that stays pending is what a request without an answer looks like to the app, so that
 * its own time limits have to act.
 */
const never = () => new Promise<never>(() => {});

/**
 * Takes each row through every loss. Starting the app costs more than a loss does, so the losses that leave the old
 * value follow each other in one test, and each attempt sends what was typed before the first.
 */
export function testEveryLoss(saves: Saves): void {
  describe.each(Object.entries(saves))("%s", (_, row) => {
    test("outlives a read, a pause, a refusal, a lost request and silence, and is saved without an answer", async () => {
      const user = await Saver.start(row);
      const { world } = user.app;

      // Rows without a parallel change get two empty objects, which makes the assignment and the
      // later comparison harmless.
      const [record, change] = row.meanwhile?.(world) ?? [{}, {}];
      Object.assign(record, change);
      await user.readsArrive();
      user.expectOld("a read");
      await user.putAway();
      user.expectOld("a pause");
      // Only an unsaved edit can be lost on the way to the connection screen and back, and a user
      // who is away has no home network to leave.
      if (row.edit && !row.start?.away) await user.loseConnection();
      user.expectOld("the screen about a lost connection");

      // A row that moves on cannot repeat its attempt in the same app, so its losses run below,
      // each with a fresh start.
      if (!row.movesOn) for (const loss of failures) await user.fail(loss);

      // The write takes effect and only its answer is lost, so this comes last: afterwards the old
      // value is gone.
      await user.saveWith({ cut: "answer" });
      if (row.noReadBack) await user.saveAgain();
      await user.expectSuccess("a lost answer");
      expect(row.meanwhile?.(world)[0] ?? {}).toMatchObject(change);
      // Checks the row's own claim about its screens, on which the test for completeness relies.
      expect([...user.visited]).toEqual(expect.arrayContaining(row.screens));
    });

    if (row.meanwhile) {
      test("keeps what another phone has changed since the last read", async () => {
        const user = await Saver.start(row);
        const [record = {}, change = {}] = row.meanwhile?.(user.app.world) ?? [];
        Object.assign(record, change);
        await user.saveWith({});
        await user.expectSuccess("a change on another phone");
        expect(row.meanwhile?.(user.app.world)[0]).toMatchObject(change);
      });
    }

    if (row.movesOn) {
      test.each(failures)("tells of $name", async (loss) => (await Saver.start(row)).fail(loss));
    }

    // The value is stored before the silence begins, so the app may express doubt but must not say
    // that nothing was saved.
    test("is not called unsaved when silence follows the write, with the app put away meanwhile", async () => {
      const user = await Saver.start(row);
      await user.saveIntoSilence("answer");
      user.expectNew("silence after the write");
    });
  });
}

/** Somebody who saves one row, and remembers what the app has said since the last attempt. */
class Saver {
  readonly app: App;
  /**
   * Grows over the whole life of the Saver, unlike the messages, which each save clears.
   */
  readonly visited = new Set<string>();
  readonly #row: Save;
  readonly #failed: RegExp;
  readonly #either: RegExp;
  /**
   * Keeps messages after they have left the screen, so a banner that fades before the check still
   * counts.
   */
  readonly #said = new Set<string>();
  #isConfirmed = false;
  /** The doubt stood in a dialog until the user closed it. */
  #hasClosedDoubt = false;

  static async start(row: Save): Promise<Saver> {
    // The row's own start is spread last and wins: a cloud row turns "local" into "cloud", while
    // the first screen stays as the default.
    const usual = row.isBeforeDashboard ? {} : ({ signedIn: "local", screen: row.screens[0] } as const);
    const app = await startApp({ ...usual, ...row.start });
    const saver = new Saver(app, row);
    await app.wait(3);
    await saver.#take([...(row.reach ?? []), ...(row.edit ?? [])]);
    // Makes sure that reaching and editing have written nothing yet, without which the later
    // checks would prove little.
    saver.expectOld("the edit");
    return saver;
  }

  constructor(app: App, row: Save) {
    this.app = app;
    this.#row = row;
    this.#failed = row.fails ? anyOf(failed, row.fails) : failed;
    this.#either = anyOf(this.#failed, cannotTell);
    let timer: ReturnType<typeof setTimeout>;
    // Not in the middle of a task, where nothing is painted
    const observer = new MutationObserver(() => {
      // Each change restarts a timer of zero length, so a burst of changes within one task leads
      // to a single read after it.
      clearTimeout(timer);
      timer = setTimeout(() => this.#read());
    });
    observer.observe(document.body, { subtree: true, childList: true, characterData: true });
    // The observer watches the body of the document, which outlasts the app of one test, so it has
    // to be stopped.
    onTestFinished(() => observer.disconnect());
    // The observer reports only later changes, so what is on the screen already is read once here.
    this.#read();
  }

  /** The reads of the start-up, and those that follow a lost connection */
  async readsArrive(): Promise<void> {
    if (this.#row.isBeforeDashboard) {
      await this.app.finish(this.app.sandbox.discoveredRouters.search({ useCache: false }));
      return;
    }
    const { readRouterData } = await import("../../src/widgets/vantrel_router/js/routerData");
    // A new device makes the answer differ from the last one, so the read brings the screen
    // something to update.
    orders.deviceJoins(this.app.world, { name: "New watch" });
    await this.app.finish(readRouterData());
    this.app.sandbox.globalEvent.emit("connectivity:clear");
    await this.app.wait(3);
  }

  /** Long enough for the app to refresh its screen on the return */
  async putAway(): Promise<void> {
    orders.phonePauses(this.app.world);
    await this.app.wait(130);
    orders.phoneResumes(this.app.world);
    await this.app.wait(10);
  }

  async loseConnection(): Promise<void> {
    const { world, path } = this.app;
    // The network is remembered before the phone leaves it, so that the same one can be joined
    // again.
    const { wifi } = world.phone;
    world.phone.mobileData = false;
    world.phone.leave();
    if (this.#row.isBeforeDashboard) await this.app.wait(20);
    else await this.app.until(() => this.app.path !== path);
    world.phone.mobileData = true;
    if (wifi) world.phone.joinAsUser(wifi);
    await this.app.until(() => this.app.path === path);
    await this.app.wait(this.#row.isBeforeDashboard ? 20 : 3);
  }

  /**
   * Makes one failed attempt and leaves the app ready for the next: dialogs are closed and the
   * row's way back is taken if the path has changed. After a refusal or a lost request the app
   * must tell a failure, while after silence a doubt is accepted too.
   */
  async fail({ name, fault }: (typeof failures)[number]): Promise<void> {
    const { path } = this.app;
    await (fault ? this.saveWith(fault) : this.saveIntoSilence("request"));
    await this.#closeDialogs();
    if (this.app.path !== path) await this.#take(this.#row.wayBack ?? []);
    this.#check(name, "the failure is told", this.#hasSaid(fault ? this.#failed : this.#either));
    this.#check(name, "nothing is confirmed", !this.#isConfirmed);
    this.expectOld(name);
  }

  async saveAgain(): Promise<void> {
    await this.#closeDialogs();
    await this.#save();
  }

  /** Every write meets the fault, also one that is repeated. */
  async saveWith(fault: Staged): Promise<void> {
    const take = vi.spyOn(this.app.world.staging, "take");
    // Returning undefined for an action that is not a write lets reads go on undisturbed.
    take.mockImplementation((action) => (this.#isWrite(action) ? fault : undefined));
    await this.#save();
    await this.#end();
    // Without this check a row whose save sends nothing recognisable would meet no fault and could
    // pass by accident.
    this.#check(JSON.stringify(fault), "a write was sent", take.mock.calls.flat().some(this.#isWrite));
    take.mockRestore();
  }

  /** Router and cloud answer nothing from the write on, until the save has ended. */
  async saveIntoSilence(from: "request" | "answer"): Promise<void> {
    const { world } = this.app;
    const { transport } = world;
    const take = vi.spyOn(world.staging, "take");
    // Decides when the silence begins: with "request" once a write has been attempted, with
    // "answer" once the value has been stored.
    const isSilent = () =>
      from === "request" ? take.mock.calls.flat().some(this.#isWrite) : this.#row.isSaved(world);
    take.mockImplementation((action) =>
      from === "request" && this.#isWrite(action) ? { silent: true } : undefined,
    );
    world.transport = async (target, request) => {
      // The question is asked twice. Here it stops requests that begin during the silence; after
      // the transport it also holds back the answer to the very write that started it.
      if (isSilent()) return never();
      const answer = await transport(target, request);
      return isSilent() ? never() : answer;
    };
    await this.#save();
    await this.app.until(isSilent);
    if (from === "answer") await this.putAway();
    await this.#end();
    // A request that the app is still repeating ends in the silence too.
    await this.app.wait(60);
    // Only now do the simulated servers answer again, after the wait has let repeated requests run
    // out; earlier, a repeat could still reach them.
    take.mockRestore();
    world.transport = transport;
    await this.#closeDialogs();
    await this.app.wait(70);
    await this.#closeDialogs();
    // A screen that offers another try is brought back to normal, so that the checks and the next
    // attempt find the usual page.
    if (findControl(controls.button, /^Try again$/)) await this.app.tap("Try again");
  }

  /**
   * What must be on the screen depends on the row. With an edit, the typed value must still be
   * there although it is not stored, so shows has to be true; a row that acts only through its
   * save steps must show the old state, so shows has to be false.
   */
  expectOld(loss: string): void {
    const { isSaved, shows, edit } = this.#row;
    this.#check(loss, "the old value is held", !isSaved(this.app.world));
    this.#check(loss, edit ? "the edit is there" : "the old value is shown", shows(this.app) === !!edit);
    this.#check(loss, "nothing spins", !this.#spins);
  }

  /**
   * Three outcomes are accepted for the screen: the new value, a doubt that is still visible, or
   * one that stood in a dialog already closed.
   */
  expectNew(loss: string): void {
    const { isSaved, shows } = this.#row;
    this.#check(loss, "the new value is held", isSaved(this.app.world));
    this.#check(loss, "no failure is told", !this.#hasSaid(notSaved));
    this.#check(
      loss,
      "the new value is shown, or the doubt",
      shows(this.app) || isShown(cannotTell) || this.#hasClosedDoubt,
    );
    this.#check(loss, "nothing spins", !this.#spins);
  }

  async expectSuccess(loss: string): Promise<void> {
    await this.app.wait(20);
    this.expectNew(loss);
    this.#check(loss, "no doubt is told", !this.#hasSaid(cannotTell));
    if (this.#row.isBeforeDashboard) this.#check(loss, "no failure is told", !this.#hasSaid(this.#failed));
    // Compares in both directions, so a row that names no confirmation fails if one appears.
    this.#check(loss, "it is confirmed as the row says", this.#isConfirmed === !!this.#row.confirms);
  }

  /**
   * An arrow function held in a field keeps its Saver when it is passed on by itself, as the calls
   * to some do.
   */
  readonly #isWrite = (action: string): boolean => (this.#row.sends ?? usualWrites).test(action);

  get #spins(): boolean {
    return this.app.all(spinner).length > 0;
  }

  #hasSaid(message: RegExp): boolean {
    return [...this.#said].some((said) => message.test(said));
  }

  #check(loss: string, claim: string, holds: unknown): void {
    if (holds) return;
    // Narrows the report to failures and doubts, so that the other texts collected do not bury
    // them.
    const said = JSON.stringify([...this.#said].filter((message) => this.#either.test(message)));
    expect.fail(`Expected after ${loss}: ${claim}. Said on ${this.app.path}: ${said}\n${describeScreen()}`);
  }

  #read(): void {
    const { confirms } = this.#row;
    // Recorded before the return below, so a screen that is seen only while something spins counts
    // as visited.
    this.visited.add(this.app.path);
    // A banner beneath a spinner is not the outcome.
    if (this.#spins) return;
    for (const message of this.app.texts(messages)) this.#said.add(message);
    // Once true it stays true until the next save, since a confirmation may vanish before the
    // check.
    this.#isConfirmed ||= confirms ? isShown(confirms) : this.app.all(".confirmationMsg").length > 0;
  }

  /**
   * Runs the steps one after another, as each may depend on the screen that the one before has
   * opened.
   */
  async #take(steps: Step[]): Promise<void> {
    for (const step of steps) await (typeof step === "function" ? step(this.app) : this.app.tap(step));
  }

  async #save(): Promise<void> {
    await this.#take(this.#row.save ?? ["Save"]);
    // A banner of the attempt before that is still there counts as said again.
    this.#said.clear();
    this.#hasClosedDoubt = false;
    this.#isConfirmed = false;
    this.#read();
  }

  /** Waits until nothing spins, and the app has told a failure or a lost connection, or the value has arrived. */
  async #end(): Promise<void> {
    const isCovered = () => /^vantrel_connectivity|connectToNewWifi/.test(this.app.path);
    // A spinner outweighs every other sign: a stored value or a told failure does not end the wait
    // while something still spins.
    const hasEnded = () =>
      (this.#hasSaid(this.#either) || isCovered() || this.#row.isSaved(this.app.world)) && !this.#spins;
    await this.app.until(hasEnded, longestSave);
    await this.app.wait(1);
  }

  async #closeDialogs(): Promise<void> {
    // The doubt has to be noted before the dialog goes, because expectNew can no longer see it on
    // the screen.
    this.#hasClosedDoubt ||= this.app.texts("dialog").some((said) => cannotTell.test(said));
    // Dialogs can lie over one another, so closing goes on until none is left. Those that show a
    // wait have no button for it and are passed over.
    while (this.app.all("dialog:not(.waitDialog)").length > 0) await this.app.tap(/^(Close|OK)$/i);
  }
}
