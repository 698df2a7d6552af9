/*
 * Reads and writes one JSON array in the phone's local store, with an entry per device, found by
 * its MAC address. The filter screen writes after a successful save and reads when it makes a
 * draft.
 */
import * as v from "valibot";
import { lenientArray } from "../../../../runtime/schema";
import { local } from "../../../../runtime/store";
import type { CategoryList } from "./presets";

// Each device's last saved list, so that it returns when its preset is chosen again after "Off".

const key = "pcBlockListStored";
const Entries = lenientArray(
  v.object({ macAddress: v.string(), blockList: v.array(v.number()), description: v.string() }),
);

const entries = () => local.read(key, Entries) ?? [];

export function getBlockListStored(macAddress: string): CategoryList | undefined {
  const entry = entries().find((each) => each.macAddress === macAddress);
  return entry && { filterName: entry.description, urlBlockedCategoryIDs: entry.blockList };
}

export function updateBlockListStored(macAddress: string, saved: CategoryList): void {
  // The device's old entry is left out before the new one is appended, so a lookup cannot find an
  // outdated list.
  const others = entries().filter((each) => each.macAddress !== macAddress);
  const entry = { macAddress, blockList: saved.urlBlockedCategoryIDs, description: saved.filterName };
  local.set(key, JSON.stringify([...others, entry]));
}
