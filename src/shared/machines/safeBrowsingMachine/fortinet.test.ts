import { expect, test } from "vitest";
import { hasFortinet } from "./fortinet";

test.each([
  ["TR410", "1.0.5.213402", true],
  ["TR410", "1.0.5.213401", false],
  ["TR410", "1.0.10.1", true],
  ["TR410", "1.0.5", true],
  ["TR410", "", false],
  ["TS910", "0.1", true],
  ["QX300", "9.9.9", false],
])("%s with firmware %s can use Fortinet: %s", (modelNumber, firmwareVersion, can) => {
  expect(hasFortinet({ modelNumber, firmwareVersion })).toBe(can);
});
