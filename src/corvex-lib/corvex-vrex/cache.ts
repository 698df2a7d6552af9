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
    const answers = Object.entries(this.data).map(([action, answer]) => ({ action, ...writtenOut(answer) }));
    const plain = answers.filter(({ isSecret }) => !isSecret);
    const secret = answers.filter(({ isSecret }) => isSecret);
    storePlain(serialNumber, `{${plain.map(({ action, text }) => member(action, text))}}`);
    await vault.write(
      serialNumber,
      Object.fromEntries(secret.map(({ action, text }) => [action, JSON.parse(text)])),
    );
  }

  /** Removes what is stored of one router; of all without a serial number, or when that one has nothing. */
  async forget(serialNumber?: string): Promise<void> {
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

const stores = () => local.read<Record<string, Answers>>(storageKey) ?? {};

interface Written {
  text: string;
  isSecret: boolean;
}

/** A kept answer never changes, so it is looked through and written out once: a crowded home has large ones. */
const written = new WeakMap<KeptAnswer, Written>();

function writtenOut(answer: KeptAnswer): Written {
  const { result, output } = answer;
  const known = written.get(answer) ?? {
    text: JSON.stringify({ result, output }),
    isSecret: holdsSecrets(output),
  };
  written.set(answer, known);
  return known;
}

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
