/*
 * Keeps the routers that a discovery has verified and gives them back in a later run without
 * searching. While recording, each end of a discovery overwrites the record; in a replay, the
 * search of `discoveredRouters` is exchanged for one that fills `verified` from it. Without a
 * usable record the real search stays in place.
 */
import * as v from "valibot";
import type { Sandbox } from "../../runtime/sandbox";
import { conform } from "../../runtime/schema";
import { local } from "../../runtime/store";
import { Search } from "../discoveredRouters/search";
import { DiscoveredRouter } from "../discoveredRouters/types";
import type { MockData } from "./mockData";
import { masked } from "./recordings";

const key = "discoveryMock";

/** By address */
const Routers = v.record(v.string(), DiscoveredRouter);

/** Ends at once, with the routers of a recorded search. */
class RecordedSearch extends Search {
  readonly #routers: Record<string, DiscoveredRouter>;

  constructor(sandbox: Sandbox, routers: Record<string, DiscoveredRouter>) {
    super(sandbox);
    this.#routers = routers;
  }

  protected async start(): Promise<void> {
    const { verified } = this.sandbox.discoveredRouters;
    // Filled before `end`, since a listener to the end of a discovery, like the one below, reads
    // `verified` then.
    for (const [address, router] of Object.entries(this.#routers)) verified.set(address, router);
    this.end();
  }
}

/** The routers are stored, and written to a file as well: only files travel to another phone or a browser. */
export async function followDiscovery(recorder: MockData, sandbox: Sandbox): Promise<void> {
  const { discoveredRouters, globalEvent } = sandbox;
  if (recorder.shouldWriteResponses) {
    globalEvent.on("endDiscovery", () => {
      const routers = Object.fromEntries(discoveredRouters.verified);
      // `writeResponses` masks what it is given, but the local store does not, so this copy is
      // masked here.
      local.set(key, JSON.stringify(masked(routers)));
      recorder.writeResponses(routers, [key], { replaces: true });
    });
  }
  if (!recorder.shouldUseMock) return;
  // The phone's own copy goes first, and the file is read only if that gives nothing. A file that
  // cannot be read counts as no record.
  const routers =
    local.read(key, Routers) ?? conform(Routers, await recorder.readResponses([key]).catch(() => undefined));
  if (!routers) return;
  const search = new RecordedSearch(sandbox, routers);
  Object.assign(discoveredRouters, { search: () => search.run({}) });
}
