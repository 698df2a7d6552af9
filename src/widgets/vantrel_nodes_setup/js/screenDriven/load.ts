import { Lazy } from "../../../../runtime/lazy";

const screenDriven = new Lazy(() => import("./setupInit"));

/** The helpers of a setup that its screens drive load only when a screen calls them. */
export const withScreenDriven = (task: (helpers: typeof import("./setupInit")) => void): void =>
  screenDriven.run(task);
