import { isEqual } from "../../runtime/paths";
import { local } from "../../runtime/store";
import type { DeviceInfo } from "./actions/core";
import { soundAnswers } from "./check";
import { type Answers, holdsSecrets, StoredAnswers } from "./secrets";
import * as vault from "./vault";

/** A cached answer, unchanged. */
export interface KeptAnswer<Output = unknown> {
  result: string;
  output?: Output;
  /** When it came, in milliseconds; an answer from an earlier run has none. */
  keptAt?: number;
}

const storageKey = "dataCache";
const deviceInfo = "/core/GetDeviceInfo";
/** Answers that are stale within seconds. They are stored along with other changes, but never trigger a write. */
const passing = /\/Get(LocalTime|TimeSettings|WANStatus|BackhaulInfo|\w*NetworkConnections)$/;

/**
 * The cached answers of one router, by action path. They are stored under its serial number, so that the next start
 * can show them at once.
 */
export class AnswerCache {
  data: Record<string, KeptAnswer> = {};
  /** Incremented whenever the answers to requests in flight may be stale. */
  generation = 0;
  #serialNumber: string | undefined;
  #timer: ReturnType<typeof setTimeout> | undefined;
  readonly #isStored: boolean;
  /** The answers at the last change, for comparison: a poll that changes nothing writes nothing to storage. */
  #noted = new Map<string, Noted>();
  /** The unsaved answers are too large to write while the app is in the foreground. */
  #isBehind = false;
  /** Pushes of the iPhone's host that are being taken in; it must not get them back. */
  #hostPushes = 0;

  constructor(isStored = true) {
    this.#isStored = isStored;
    // Save on pause: the system may end the app in the background.
    if (isStored) document.addEventListener("pause", () => void this.save(this.#serialNumber, false));
  }

  get deviceInfo(): DeviceInfo | undefined {
    return this.data[deviceInfo]?.output as DeviceInfo | undefined;
  }

  keep(action: string, answer: KeptAnswer): void {
    const { serialNumber } = (answer.output ?? {}) as Partial<DeviceInfo>;
    if (action === deviceInfo && serialNumber) this.belongTo(serialNumber);
    this.data[action] = { result: answer.result, output: answer.output, keptAt: Date.now() };
    this.#saveSoon();
  }

  /** `work` takes in what the iPhone's host has sent. */
  async takeFromHost(work: () => Promise<void>): Promise<void> {
    this.#hostPushes++;
    try {
      await work();
    } finally {
      await this.save();
      this.#hostPushes--;
    }
  }

  /** Writes fields into a cached answer, if there is one. */
  merge(action: string, fields: object): void {
    const kept = this.data[action];
    if (!kept) return;
    this.data[action] = { ...kept, output: { ...(kept.output as object), ...fields } };
    this.#saveSoon();
  }

  /** Forgets one answer, or all of them. The next request goes to the router. */
  clear(action?: string): void {
    this.generation++;
    if (action === undefined) {
      this.data = {};
      this.#forgetNoted();
      this.#serialNumber = undefined;
      clearTimeout(this.#timer);
      this.#timer = undefined;
    } else if (action in this.data) {
      delete this.data[action];
      this.#saveSoon();
    }
  }

  /**
   * Loads a router's stored answers, without replacing newer ones of this run. False if none are stored, or not the one
   * that says what kind of router it is: nothing is drawn right without it.
   */
  async load(serialNumber: string): Promise<boolean> {
    const before = this.data;
    const secret = await vault.read(serialNumber);
    const stored = await soundAnswers({ ...stores()[serialNumber], ...secret });
    // A log-out may have cleared the cache during the load.
    if (this.data !== before || !(deviceInfo in stored)) return false;
    this.belongTo(serialNumber);
    this.data = { ...stored, ...this.data };
    return true;
  }

  /** `isWatched`: the app is in the foreground, so a large write that would block the page is put off. */
  async save(serialNumber = this.#serialNumber, isWatched = true): Promise<void> {
    clearTimeout(this.#timer);
    this.#timer = undefined;
    const owner = this.deviceInfo?.serialNumber ?? this.#serialNumber ?? serialNumber;
    if (!this.#isStored || !serialNumber || owner !== serialNumber) return;
    if (this.#isBehind && isWatched) return;
    const before = this.#noted;
    const answers = Object.entries(this.data).map(([action, { result, output }]): Noted => {
      const last = before.get(action);
      if (last && isEqual(last.output, output)) return last;
      return { action, result, output, isSecret: holdsSecrets(output) };
    });
    const isNews = (answer: Noted) => answer !== before.get(answer.action) && !passing.test(answer.action);
    if (!this.#isBehind && answers.length === before.size && !answers.some(isNews)) return;
    this.#noted = new Map(answers.map((answer) => [answer.action, answer]));
    this.#isBehind = !storePlain(serialNumber, chosen(answers, false), isWatched, this.#hostPushes > 0);
    await vault.write(serialNumber, chosen(answers, true));
  }

  /** Removes one router's stored answers. Removes all without a serial number, or if that router has none. */
  async forget(serialNumber?: string): Promise<void> {
    this.#forgetNoted();
    const { [serialNumber ?? ""]: known, ...others } = stores();
    if (known && Object.keys(others).length > 0) local.set(storageKey, others);
    else local.remove(storageKey);
    await vault.remove(known && serialNumber);
  }

  /** Assigns the cache to a router, and clears it if it held another router's answers. */
  belongTo(serialNumber: string): void {
    if (this.#serialNumber !== undefined && this.#serialNumber !== serialNumber) this.clear();
    this.#serialNumber = serialNumber;
  }

  #forgetNoted(): void {
    this.#noted = new Map();
    this.#isBehind = false;
  }

  #saveSoon(): void {
    if (this.#isStored) this.#timer ??= setTimeout(() => void this.save(), 1000);
  }
}

interface Noted {
  action: string;
  result: string;
  output: unknown;
  isSecret: boolean;
}

const stores = () => local.read(storageKey, StoredAnswers) ?? {};

const chosen = (answers: readonly Noted[], secret: boolean): Answers =>
  Object.fromEntries(
    answers
      .filter(({ isSecret }) => isSecret === secret)
      .map(({ action, result, output }) => [action, { result, output }]),
  );

/** The most characters that are written in the foreground: a list of hundreds of devices blocks the page. */
const quick = 200_000;

/** Returns false if the text is too large and must wait until the app is in the background. */
function storePlain(
  serialNumber: string,
  answers: Answers,
  isWatched: boolean,
  fromBridge: boolean,
): boolean {
  const text = JSON.stringify({ ...stores(), [serialNumber]: answers });
  const isStored = text.length < quick || !isWatched;
  if (isStored) local.set(storageKey, text, { fromBridge });
  return isStored;
}
