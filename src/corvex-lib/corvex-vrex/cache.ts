import { isEqual } from "../../runtime/paths";
import { local } from "../../runtime/store";
import type { DeviceInfo } from "./actions/core";
import { soundAnswers } from "./check";
import { type Answers, holdsSecrets, StoredAnswers } from "./secrets";
import * as vault from "./vault";

/** An answer that was kept, as it came. */
export interface KeptAnswer<Output = unknown> {
  result: string;
  output?: Output;
  /** When it came, in milliseconds; an answer from an earlier run has none. */
  keptAt?: number;
}

const storageKey = "dataCache";
const deviceInfo = "/core/GetDeviceInfo";
/** What they tell is old within seconds: it is stored along with other news, never for itself. */
const passing = /\/Get(LocalTime|TimeSettings|WANStatus|BackhaulInfo|\w*NetworkConnections)$/;

/**
 * The last answers of one router, by action path. They are stored under its serial number, so that the next start
 * can paint them at once.
 */
export class AnswerCache {
  data: Record<string, KeptAnswer> = {};
  /** Grows whenever answers that are still on their way may no longer be true. */
  generation = 0;
  #serialNumber: string | undefined;
  #timer: ReturnType<typeof setTimeout> | undefined;
  readonly #isStored: boolean;
  /** The answers as they were when there was news last. After a quiet poll there is nothing to store. */
  #noted = new Map<string, Noted>();
  /** There is more news than can be written while somebody looks. */
  #isBehind = false;

  constructor(isStored = true) {
    this.#isStored = isStored;
    // The phone is put away, and the app may not come back.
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

  /** Writes fields into a kept answer. Nothing happens where none is kept. */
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

  /** Takes the stored answers of a router; false where there are none. Newer ones of this run stay. */
  async load(serialNumber: string): Promise<boolean> {
    const before = this.data;
    const secret = await vault.read(serialNumber);
    const stored = await soundAnswers({ ...stores()[serialNumber], ...secret });
    // Cleared in the meantime: someone logged out.
    if (this.data !== before || Object.keys(stored).length === 0) return false;
    this.belongTo(serialNumber);
    this.data = { ...stored, ...this.data };
    return true;
  }

  /** `isWatched`: somebody looks at the page, so it must not stand still. */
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
    this.#isBehind = !storePlain(serialNumber, chosen(answers, false), isWatched);
    await vault.write(serialNumber, chosen(answers, true));
  }

  /** Removes what is stored of one router; of all without a serial number, or when that one has nothing. */
  async forget(serialNumber?: string): Promise<void> {
    this.#forgetNoted();
    const { [serialNumber ?? ""]: known, ...others } = stores();
    if (known && Object.keys(others).length > 0) local.set(storageKey, others);
    else local.remove(storageKey);
    await vault.remove(known && serialNumber);
  }

  /** Answers of two routers never stand side by side. */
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

/** Characters that are written without anybody noticing. Hundreds of devices stop the page for a moment. */
const quick = 200_000;

/** False: it is so much that it has to wait until nobody looks. */
function storePlain(serialNumber: string, answers: Answers, isWatched: boolean): boolean {
  const text = JSON.stringify({ ...stores(), [serialNumber]: answers });
  const isStored = text.length < quick || !isWatched;
  if (isStored) local.set(storageKey, text);
  return isStored;
}
