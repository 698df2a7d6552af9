/*
 * Filters scan reports down to nodes of two companies that still wait for setup. Both platforms
 * end in the same check of the manufacturer data; they differ in how they reach it, as Android has
 * to cut it out of a raw record while iOS finds it in a field of its own. Anything unreadable
 * becomes empty or short data, which that check or the one before it refuses, so callers get
 * `false` and no exception.
 */
import { encodedStringToBytes, type ScanReport } from "../../plugins/bluetooth-le";
import { device } from "../../runtime/device";
import { settings } from "../../runtime/settings";
import type { SetupDevice } from "../machines/setup/context";

const SCAN_REC_TYPE_FLAG = 0x01;
const SCAN_REC_TYPE_SERVICE = 0x07;
const SCAN_REC_TYPE_LOCAL_NAME = 0x09;
const SCAN_REC_TYPE_MFC_SPEC = 0xff;

const keys = new Map([
  [SCAN_REC_TYPE_FLAG, "flag"],
  [SCAN_REC_TYPE_LOCAL_NAME, "localname"],
  [SCAN_REC_TYPE_MFC_SPEC, "mfcspec"],
  [SCAN_REC_TYPE_SERVICE, "service"],
] as const) as ReadonlyMap<number | undefined, string>;

/** Any role, only a child, only the parent. A node that is set up already advertises 1. */
const unconfiguredModes = [0, 4, 8];

/** The structures of a raw advertisement by their key; nothing if it holds one of another type. */
function structuresOf(bytes: Uint8Array): Map<string, Uint8Array> | undefined {
  const found = new Map<string, Uint8Array>();
  // Has no step of its own: each structure's length moves `at`, by at least one, so the loop ends.
  // Stopping at four kinds keeps trailing padding from being taken for an unknown type.
  for (let at = 0; at < bytes.length && found.size < keys.size; ) {
    const [length = 0, type] = bytes.subarray(at);
    const key = keys.get(type);
    if (!key) return undefined;
    // The length includes the type byte. With `at` 3 and length 5, the data is bytes 5 to 8 and
    // the next structure starts at 9. A structure cut off by the end of the record gives shorter
    // data; a repeated type replaces the earlier one.
    found.set(key, bytes.subarray(at + 2, at + 1 + length));
    at += 1 + length;
  }
  return found;
}

function decoded(text: unknown): Uint8Array {
  try {
    return encodedStringToBytes(typeof text === "string" ? text : "");
  } catch {
    // Empty bytes hold no structures for Android and no mode for iOS, so both refuse the report.
    return new Uint8Array();
  }
}

function accept(report: ScanReport, manufacturerData: Uint8Array): SetupDevice | false {
  // Data under four bytes leaves the mode at -1, which is no unconfigured mode. A record that
  // passes therefore has its `wanStatus` too.
  const [low = 0, high = 0, wanStatus, modeLimitation = -1] = manufacturerData;
  // Low byte first: 0xe3, 0xf4 gives 244 * 256 + 227 = 62691.
  const company = high * 256 + low;
  const { morvane, vantrel } = settings.bluetoothCompany;
  if (![morvane, vantrel].includes(company) || !unconfiguredModes.includes(modeLimitation)) return false;
  // Takes the raw advertisement and the status out; every other field of the report goes into the
  // record.
  const { advertisement: _advertisement, status: _status, ...identity } = report;
  const maker = company === morvane ? { isCompanyMorvane: true } : { isCompanyVantrel: true };
  return { ...identity, ...maker, wanStatus, modeLimitation };
}

/** Turns a scan report into the record of a node that waits to be set up; false for any other report. */
export const analyze = {
  fetch: (report: ScanReport): SetupDevice | false =>
    device.os === "ios" ? analyze.ios(report) : analyze.android(report),

  android(report: ScanReport): SetupDevice | false {
    if (report.status === "scanStarted") return false;
    const structures = structuresOf(decoded(report.advertisement));
    // Flags and service are required, the name is not. Empty manufacturer data still counts as
    // present here and is refused by `accept`.
    const data = structures?.has("flag") && structures.has("service") && structures.get("mfcspec");
    return data ? accept(report, data) : false;
  },

  ios(report: ScanReport): SetupDevice | false {
    if (report.status === "scanStarted") return false;
    const { advertisement, address } = report;
    // `typeof null` is "object" as well, hence the optional access.
    const data = decoded(typeof advertisement === "object" ? advertisement?.manufacturerData : undefined);
    console.log("Manufacturer data of", address, data.join());
    const node = accept(report, data);
    if (node) console.log("Accepted company identifier", data.subarray(0, 2).join());
    return node;
  },
};
