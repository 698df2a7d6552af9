/*
 * Feeds handmade advertisements to the Android and iOS rules. Android gets one raw record made of
 * joined structures, iOS only the manufacturer data, and the same data must give the same result
 * on both.
 */
import { expect, test, vi } from "vitest";
import { analyze } from "./analyze";

vi.spyOn(console, "log").mockReturnValue();

const encoded = (bytes: number[]) => Buffer.from(bytes).toString("base64");
const identity = { address: "70:B3:D5:40:00:01", name: "Vantrel", rssi: -50 };
const android = (...structures: number[][]) =>
  analyze.android({ status: "scanResult", ...identity, advertisement: encoded(structures.flat()) });
const ios = (data: number[]) =>
  analyze.ios({ status: "scanResult", ...identity, advertisement: { manufacturerData: encoded(data) } });

const flags = [2, 0x01, 6];
const name = [3, 0x09, 86, 97];
/**
 * Only the presence of this structure matters to the rule, so its sixteen bytes are arbitrary.
 */
const service = [17, 0x07, ...Array<number>(16).fill(1)];
/**
 * The length byte counts the type as well: four bytes of data give a length of 5.
 */
const maker = (data = [0xe3, 0xf4, 1, 0]) => [data.length + 1, 0xff, ...data];

// The company comes low byte first, which is why the swapped pair is another company. The third
// byte is `wanStatus`, the fourth `modeLimitation`.
test.each([
  ["the newer company", [0xe3, 0xf4, 1, 0], { isCompanyVantrel: true, wanStatus: 1, modeLimitation: 0 }],
  ["the older company", [0x5c, 0xf1, 0, 4], { isCompanyMorvane: true, wanStatus: 0, modeLimitation: 4 }],
  ["a parent only", [0xe3, 0xf4, 0, 8], { isCompanyVantrel: true, wanStatus: 0, modeLimitation: 8 }],
  ["a node that is set up", [0xe3, 0xf4, 1, 1], false],
  ["another company", [0xf4, 0xe3, 1, 0], false],
  ["too few bytes", [0xe3, 0xf4, 1], false],
])("both platforms read %s alike", (_case, data, fields) => {
  // A refused row stays `false`; an accepted one must equal the whole record, so a leftover
  // `status` or `advertisement` would fail.
  const expected = typeof fields === "object" && { ...identity, ...fields };
  expect(android(flags, name, maker(data), service)).toEqual(expected);
  expect(ios(data)).toEqual(expected);
});

// Padding is harmless only once all four kinds have been found, since reading stops there. With
// the name missing, the zeros are read as a structure of unknown type. The cut record loses its
// mode byte and is refused for that.
test.each([
  ["any order, then padding", [service, maker(), flags, name, [0, 0, 0]], true],
  ["no name", [flags, maker(), service], true],
  ["padding in place of the name", [flags, maker(), service, [0, 0]], false],
  ["an unknown structure first", [[2, 0x0a, 0], flags, name, maker(), service], false],
  ["no service", [flags, name, maker()], false],
  ["an end inside the manufacturer data", [flags, service, maker().slice(0, -1)], false],
])("an Android record with %s", (_case, structures, isAccepted) => {
  expect(Boolean(android(...structures))).toBe(isAccepted);
});

test("a report without readable bytes is refused", () => {
  for (const rule of [analyze.android, analyze.ios]) {
    expect(rule({ status: "scanStarted" })).toBe(false);
    expect(rule({ status: "scanResult", ...identity, advertisement: "%%%" })).toBe(false);
    expect(rule({ status: "scanResult", ...identity, advertisement: {} })).toBe(false);
  }
});
