import { bluetoothLe, type ScanEvent } from "../../plugins/bluetooth-le";
import { messageOf } from "../../runtime/failures";
import { sleep } from "../../runtime/sleep";
import type { MockData } from "./mockData";

/**
 * The operations with one answer. `subscribe` and `write` carry requests in pieces that cannot be masked; the
 * Bluetooth send machine records and replays those requests whole.
 */
const operations = [
  "isEnabled",
  "enable",
  "getAuthorizationStatus",
  "requestAuthorization",
  "stopScan",
  "connect",
  "discover",
  "disconnect",
  "close",
] as const;

type Operation = (...args: unknown[]) => Promise<unknown>;

/** Milliseconds until a replayed operation answers, and between two reports of a scan */
const answerDelay = 20;
const reportDelay = 2500;

export function recordBluetooth(recorder: MockData): void {
  for (const name of operations) {
    const call = bluetoothLe[name] as Operation;
    const recorded: Operation = async (...args) => {
      const answer = await call(...args);
      recorder.writeResponses(answer, [name]);
      return answer;
    };
    Object.assign(bluetoothLe, { [name]: recorded });
  }
  const { startScan } = bluetoothLe;
  bluetoothLe.startScan = (services, onEvent) => {
    // A node advertises again and again; a replay of all that would not reach the next node before the scan ends.
    const heard = new Set<string | undefined>();
    startScan(services, (event) => {
      const sender = event.status === "scanResult" ? event.address : event.status;
      if (!heard.has(sender)) recorder.writeResponses(event, ["startScan"]);
      heard.add(sender);
      onEvent(event);
    });
  };
}

/** Puts the recordings in the place of the phone's radio. */
export function overrideBle(recorder: MockData): void {
  const replay = async (name: string) => {
    await sleep(answerDelay);
    return recorder.readResponses([name]);
  };
  for (const name of operations) Object.assign(bluetoothLe, { [name]: () => replay(name) });

  let nextReport: ReturnType<typeof setTimeout> | undefined;
  bluetoothLe.startScan = (_services, onEvent) => {
    const report = () =>
      recorder.readResponses(["startScan"]).then(
        (event) => {
          if (recorder.hasMore(["startScan"])) nextReport = setTimeout(report, reportDelay);
          onEvent(event as ScanEvent);
        },
        (error: unknown) => onEvent({ status: "scanFailed", message: messageOf(error) }),
      );
    nextReport = setTimeout(report, answerDelay);
  };
  bluetoothLe.stopScan = async () => clearTimeout(nextReport);
}
