import { inTime } from "../../runtime/inTime";
import { callPlugin } from "../shell";
import type { FilesPlugin } from "./definitions";

/** A browser has no such folder: there it fails. */
export const files: FilesPlugin = {
  write: (name, text) => inTime(callPlugin("FilesPlugin", "write", name, text)),
  zip: () => inTime(callPlugin<string>("FilesPlugin", "zip"), 30_000),
};
