import { local } from "../../runtime/store";
import type { DeviceInfo } from "./actions/core";
import { type Answers, holdsSecrets } from "./secrets";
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
  /** The answers as they were stored last. After a quiet poll there is nothing to store. */
  #written = new Map<string, Written>();

  constructor(isStored = true) {
    this.#isStored = isStored;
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
      this.#written = new Map();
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
    const stored: Answers = { ...stores()[serialNumber], ...secret };
    // Cleared in the meantime: someone logged out.
    if (this.data !== before || Object.keys(stored).length === 0) return false;
    this.belongTo(serialNumber);
    this.data = { ...stored, ...this.data };
    return true;
  }

  async save(serialNumber = this.#serialNumber): Promise<void> {
    clearTimeout(this.#timer);
    this.#timer = undefined;
    const owner = this.deviceInfo?.serialNumber ?? this.#serialNumber ?? serialNumber;
    if (!this.#isStored || !serialNumber || owner !== serialNumber) return;
    const before = this.#written;
    const answers = Object.entries(this.data).map(([action, answer]) =>
      writtenOut(action, answer, before.get(action)),
    );
    const isNews = ({ action, text }: Written) => text !== before.get(action)?.text && !passing.test(action);
    if (answers.length === before.size && !answers.some(isNews)) return;
    const written = new Map(answers.map((answer) => [answer.action, answer]));
    this.#written = written;
    // With hundreds of devices both halves of the work take their time, and a finger may be on the screen.
    await new Promise((resolve) => setTimeout(resolve));
    if (this.#written !== written) return;
    const [plain, secret] = [false, true].map((isSecret) => {
      const chosen = answers.filter((answer) => answer.isSecret === isSecret);
      return `{${chosen.map(({ action, text }) => member(action, text))}}`;
    }) as [string, string];
    storePlain(serialNumber, plain);
    await vault.write(serialNumber, secret);
  }

  /** Removes what is stored of one router; of all without a serial number, or when that one has nothing. */
  async forget(serialNumber?: string): Promise<void> {
    this.#written = new Map();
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

  #saveSoon(): void {
    if (this.#isStored) this.#timer ??= setTimeout(() => void this.save(), 1000);
  }
}

interface Written {
  action: string;
  output: unknown;
  text: string;
  isSecret: boolean;
}

function writtenOut(action: string, { result, output }: KeptAnswer, last: Written | undefined): Written {
  if (last && last.output === output) return last;
  const text = JSON.stringify({ result, output });
  const isSecret = last?.text === text ? last.isSecret : holdsSecrets(output);
  return { action, output, text, isSecret };
}

const stores = () => local.read<Record<string, Answers>>(storageKey) ?? {};

const member = (name: string, text: string): string => `${JSON.stringify(name)}:${text}`;

/** What was stored last, and the part of it that belongs to other routers */
let last = { serialNumber: "", text: "", others: [] as string[] };

function storePlain(serialNumber: string, answers: string): void {
  const isLast = last.serialNumber === serialNumber && last.text === local.get(storageKey);
  const others = isLast
    ? last.others
    : Object.entries(stores())
        .filter(([other]) => other !== serialNumber)
        .map(([other, theirs]) => member(other, JSON.stringify(theirs)));
  const text = `{${[...others, member(serialNumber, answers)]}}`;
  last = { serialNumber, text, others };
  local.set(storageKey, text);
}
