/*
 * Picks the search by platform and passes on the questions, so that one lazy import brings all the
 * heavier code.
 */
import { host } from "../../runtime/device";
import type { Sandbox } from "../../runtime/sandbox";
import { HostSearch } from "./hostSearch";
import { NetworkSearch } from "./networkSearch";
import type { Search } from "./search";

export { checkIfOwned, updateCachedDevice } from "./questions";

export const createSearch = (sandbox: Sandbox): Search =>
  host() ? new HostSearch(sandbox) : new NetworkSearch(sandbox);
