import { bluetoothLe, type ScanEvent } from "../../../plugins/bluetooth-le";
import { Failure } from "../../../vrex-js/failure";
import { analyze } from "../../bluetooth/analyze";
import { FoundNodes } from "../../bluetooth/foundNodes";
import { VREX_SERVICE } from "../../bluetooth/gatt";
import type { SetupDevice } from "../setup/context";

/** Milliseconds for which a scan waits for the first node, and for one more after each */
const wait = { first: 10_000, next: 5000 };

/** One scan of the phone's central. Resolves with the nodes that setup may take, in the order in which they were heard. */
export function listenForNodes(isChildSetup: boolean): Promise<SetupDevice[]> {
  const found = new FoundNodes();
  const nodes: SetupDevice[] = [];
  let timer: ReturnType<typeof setTimeout> | undefined;
  let isOver = false;

  return new Promise<SetupDevice[]>((resolve, reject) => {
    const endIn = (milliseconds: number) => {
      clearTimeout(timer);
      timer = setTimeout(resolve, milliseconds, nodes);
    };
    const hear = (event: ScanEvent) => {
      if (isOver) return;
      if (event.status === "scanFailed") return reject(new Failure("refused", { error: event.message }));
      const node = analyze.fetch(event);
      if (!node || nodes.some(({ address }) => address === node.address)) return;
      if (!found.accepts(node, isChildSetup)) return;
      nodes.push(node);
      endIn(wait.next);
    };
    endIn(wait.first);
    try {
      bluetoothLe.startScan([VREX_SERVICE], hear);
    } catch (error) {
      console.log("btScan: error:", String(error));
      resolve(nodes);
    }
  }).finally(() => {
    isOver = true;
    clearTimeout(timer);
    bluetoothLe.stopScan().catch((error: unknown) => console.warn("stopScan failed", String(error)));
  });
}
