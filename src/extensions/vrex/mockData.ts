import * as v from "valibot";
import { vrex } from "../../corvex-lib/corvex-vrex";
import {
  type TransactionMember,
  transactionPath,
  type VrexAnswer,
} from "../../corvex-lib/corvex-vrex/actions";
import { pathOf } from "../../corvex-lib/corvex-vrex/reads";
import { secretName } from "../../corvex-lib/corvex-vrex/secrets";
import { bluetoothLe } from "../../plugins/bluetooth-le";
import { files } from "../../plugins/files";
import { device } from "../../runtime/device";
import { messageOf } from "../../runtime/failures";
import { local } from "../../runtime/store";
import { cloud } from "../../vrex-js/cloud-rest";
import { Failure } from "../../vrex-js/failure";

declare global {
  interface Window {
    /** Stops the polling of the device list, so that changes made by hand stay. */
    noPolling?: boolean;
  }
}

/** What a debug build finds in the web view's storage under `mockData` */
const Settings = v.object({
  record: v.optional(v.boolean()),
  /** Everything, or the recordings of these names */
  replay: v.optional(v.union([v.boolean(), v.array(v.string())])),
});

/** What a request was sent with */
type Args = readonly unknown[];

const customRoot = "mocks/";
const personalName = /^(firstName|lastName|alias|username|adminPW)$/;

/** For `JSON.stringify` */
const masked = (name: string, value: unknown): unknown =>
  typeof value === "string" && (secretName.test(name) || personalName.test(name)) ? "******" : value;

/** One file for each action; a transaction is known by its members. */
function fileOf([action, request]: Args): string {
  const members = action === transactionPath ? (request as TransactionMember[]).map(pathOf) : [];
  const names = members.length > 9 ? ["bigTransaction"] : members.map((path) => path.split("/").pop());
  return `${[action, ...names].join("/").replaceAll("/", "_")}.json`;
}

/**
 * Records what the router and the cloud answer, in files on an Android phone, and replays such files in their place.
 * A file holds the answers to one request in the order in which they came.
 */
class MockData {
  readonly #settings = (device.os !== "ios" && local.read("mockData", Settings)) || {};
  /** By file: how many answers were replayed in this run, and which were recorded */
  readonly #reads = new Map<string, number>();
  readonly #written = new Map<string, unknown[]>();

  get shouldWriteResponses(): boolean {
    return this.#settings.record === true && device.os === "android";
  }

  checkConfig(args: Args): boolean {
    const { replay = false } = this.#settings;
    return typeof replay === "boolean" ? replay : replay.includes(fileOf(args).replace(".json", ""));
  }

  async getVrex(args: Args): Promise<VrexAnswer> {
    const answer = ((await this.readResponses(args)) ?? { result: "OK", output: {} }) as VrexAnswer;
    if (answer.result !== "OK") throw new Failure("refused", answer);
    if (/getdeviceinfo/i.test(String(args[0]))) vrex.cache.keep("/core/GetDeviceInfo", answer);
    return answer;
  }

  /** The next recorded answer. The last one is repeated. */
  async readResponses(args: Args): Promise<unknown> {
    const file = fileOf(args);
    const response = await fetch(customRoot + file);
    if (!response.ok) throw new Failure("lost", { status: response.status, error: `no recording ${file}` });
    const recorded: unknown = await response.json();
    if (!Array.isArray(recorded)) return recorded;
    const reads = this.#reads.get(file) ?? 0;
    this.#reads.set(file, reads + 1);
    return recorded[Math.min(reads, recorded.length - 1)];
  }

  /** The first answer of a run replaces what earlier runs have left. Nobody waits for the file. */
  writeResponses(answer: unknown, args: Args): void {
    const file = fileOf(args);
    const answers = [...(this.#written.get(file) ?? []), answer];
    this.#written.set(file, answers);
    files
      .write(file, JSON.stringify(answers, masked))
      .catch((error: unknown) => console.warn("Failed file write:", file, messageOf(error)));
  }
}

interface Sender {
  send(...args: unknown[]): Promise<unknown>;
}

/** Present in debug builds, once `followSends` has run */
export let mockData: MockData | undefined;

/** Records the reports of a scan, and each link that was ended. */
function followCentral(recorder: MockData): void {
  const { startScan } = bluetoothLe;
  bluetoothLe.startScan = (services, onEvent) =>
    startScan(services, (event) => {
      recorder.writeResponses(event, ["startScan"]);
      onEvent(event);
    });
  for (const name of ["disconnect", "close"] as const) {
    const call = bluetoothLe[name];
    bluetoothLe[name] = (address) => call(address).then(() => recorder.writeResponses({ address }, [name]));
  }
}

/** Wraps the clients' `send`. Only debug builds call it. */
export function followSends(): void {
  const recorder = new MockData();
  mockData = recorder;
  if (recorder.shouldWriteResponses) followCentral(recorder);
  const follow = (client: Sender, replay: (args: Args) => Promise<unknown>) => {
    const send = client.send.bind(client);
    client.send = async (...args) => {
      if (recorder.checkConfig(args)) return replay(args);
      const answer = await send(...args);
      const isNew = !(answer as { fromCache?: true }).fromCache;
      if (recorder.shouldWriteResponses && isNew) recorder.writeResponses(answer, args);
      return answer;
    };
  };
  follow(vrex as Sender, (args) => recorder.getVrex(args));
  follow(cloud as Sender, (args) => recorder.readResponses(args));
}
