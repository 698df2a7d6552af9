import { Lazy } from "../../../../runtime/lazy";

const screenDriven = new Lazy(() => import("./setupInit"));

/** For a screen that was opened without a machine. Only then do the helpers of a setup that its screens drive load. */
export function withScreenDriven(
  { machine }: { machine: unknown },
  task: (helpers: typeof import("./setupInit")) => void,
): void {
  if (!machine) screenDriven.run(task);
}
