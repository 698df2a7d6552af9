import * as v from "valibot";
import type { VrexAnswer } from "../../corvex-lib/corvex-vrex/actions";
import { accepted } from "../../corvex-lib/corvex-vrex/answer";
import { files } from "../../plugins/files";
import { device } from "../../runtime/device";
import { messageOf } from "../../runtime/failures";
import { local } from "../../runtime/store";
import { Failure } from "../../vrex-js/failure";
import { type Args, masked, recordingName } from "./recordings";

/** What a developer puts in the web view's storage under `mockData` */
const Settings = v.object({
  record: v.optional(v.boolean()),
  /** Everything, or the recordings of these names */
  replay: v.optional(v.union([v.boolean(), v.array(v.string())])),
  noPolling: v.optional(v.boolean()),
});

const customRoot = "mocks/";

/**
 * Records answers in files on an Android phone, and replays such files from the app's own folder. A file holds the
 * answers to one request in the order in which they came, or a single answer for every time.
 */
export class MockData {
  readonly shouldUseMock: boolean;
  readonly shouldWriteResponses: boolean;
  readonly useAll: boolean;
  readonly noPolling: boolean;
  readonly #allowed: readonly string[];
  /** By recording: how many answers were replayed in this run, and of how many */
  readonly #tracker = new Map<string, { reads: number; length: number }>();
  readonly #written = new Map<string, unknown[]>();

  constructor() {
    const settings = device.os === "ios" ? {} : (local.read("mockData", Settings) ?? {});
    const { record = false, replay = false, noPolling = false } = settings;
    this.shouldUseMock = replay !== false;
    this.shouldWriteResponses = record && device.os === "android";
    this.useAll = replay === true;
    this.noPolling = noPolling;
    this.#allowed = Array.isArray(replay) ? replay : [];
  }

  /** Whether a request is answered from its recording. */
  checkConfig(args: Args): boolean {
    return this.useAll || this.#allowed.includes(recordingName(args));
  }

  /** Fails with a recorded refusal, as the router's client would. */
  async getVrex(args: Args): Promise<VrexAnswer> {
    return accepted(((await this.readResponses(args)) ?? { result: "OK", output: {} }) as VrexAnswer);
  }

  /** The next recorded answer; the last one is repeated. Without a readable recording the request is `lost`. */
  async readResponses(args: Args): Promise<unknown> {
    const name = recordingName(args);
    const recorded = await read(`${name}.json`);
    if (!Array.isArray(recorded)) return recorded;
    const reads = this.#tracker.get(name)?.reads ?? 0;
    this.#tracker.set(name, { reads: reads + 1, length: recorded.length });
    return recorded[Math.min(reads, recorded.length - 1)];
  }

  /** Whether a recording that is being replayed has further answers. */
  hasMore(args: Args): boolean {
    const { reads = 0, length = 0 } = this.#tracker.get(recordingName(args)) ?? {};
    return reads < length;
  }

  /** The first answer of a run replaces what earlier runs have left. Nobody waits for the file. */
  writeResponses(answer: unknown, args: Args, { replaces = false } = {}): void {
    if (!this.shouldWriteResponses) return;
    const name = recordingName(args);
    const earlier = replaces ? [] : (this.#written.get(name) ?? []);
    const answers = [...earlier, masked(answer)];
    this.#written.set(name, answers);
    files
      .write(`${name}.json`, JSON.stringify(answers))
      .catch((error: unknown) => console.warn("Failed file write:", name, messageOf(error)));
  }

  /** Puts the log beside the recordings and packs them all, as an e-mail's attachment. Undefined if that fails. */
  async packWith(log: string): Promise<string | undefined> {
    try {
      await files.write("log.txt", log);
      return `base64:bugAssets.zip//${await files.zip()}`;
    } catch (error) {
      console.warn("FILE ERROR:", messageOf(error));
      return undefined;
    }
  }
}

async function read(file: string): Promise<unknown> {
  console.log(`MOCKDATA - read file - ${file}`);
  try {
    const response = await fetch(customRoot + encodeURI(file));
    if (!response.ok) throw new Error(`status ${response.status}`);
    return await response.json();
  } catch (error) {
    const warning = "MOCKDATA - something went wrong. Probably malformed json. Please check the mock file";
    console.warn(warning, file, messageOf(error));
    throw new Failure("lost", { error: `no recording ${file}` });
  }
}
