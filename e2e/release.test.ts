/*
 * Builds the app for production once, into a temporary folder, and checks that build instead of
 * the one the other journeys share. One test uses it as a person would; the others read its files
 * from disk, so they all depend on the build in `beforeAll`.
 */
import { mkdtempSync, readdirSync, readFileSync, rmSync } from "node:fs";
import { SourceMap, type SourceMapping } from "node:module";
import { tmpdir } from "node:os";
import { join } from "node:path";
import { afterAll, beforeAll, expect, test } from "vitest";
import { buildApp } from "./build";
import { person } from "./person";

const folder = mkdtempSync(join(tmpdir(), "home-release-"));
/**
 * A subfolder, because the source maps are read from `dist-maps` next to it: removing `folder`
 * then clears both.
 */
const dist = join(folder, "dist");

beforeAll(() => buildApp("production", dist));
afterAll(() => rmSync(folder, { recursive: true }));

test("the app as it ships starts, signs in and comes to the dashboard", async () => {
  const owner = await person({ dist });
  await owner.tap("Log in");
  await owner.tap(/Use router password/);
  await owner.type("Enter router password", "Harbour-2026!");
  await owner.tap("Log in");
  await owner.until("Harbour Home is Online");
  // Errors are collected from before the first page load, so one during the start counts too.
  expect(owner.errors).toEqual([]);
});

test.each([
  ["index.js", "DisplayCutoutPlugin"],
  ["vantrel_wireless.js", "Connect a Device With WPS"],
])("a place in %s leads to its line in the source, which does not ship", (file, text) => {
  const lines = readFileSync(join(dist, "assets", file), "utf8").split("\n");
  // Lines and columns count from 0 here, in `findEntry` and in `originalLine`, so nothing is
  // shifted by one.
  const line = lines.findIndex((each) => each.includes(text));
  const map = new SourceMap(JSON.parse(readFileSync(join(`${dist}-maps`, `${file}.map`), "utf8")));
  const { originalSource, originalLine } = map.findEntry(
    line,
    lines[line]?.indexOf(text) ?? 0,
  ) as SourceMapping;
  const source = map.payload.sourcesContent[map.payload.sources.indexOf(originalSource)];
  expect(source?.split("\n")[originalLine]).toContain(text);
  expect(readdirSync(join(dist, "assets"))).not.toContain(`${file}.map`);
});

test("the notice of every bundled package ships", () => {
  const read = (file: string) => readFileSync(join(dist, "shared", file), "utf8");
  const packages = read("licenses.md").split(/^## /m).slice(1);
  // An entry with nothing below its heading is bare: "foo 1.2.3" gives the name "foo", which
  // `moreLicenses.md` must then list.
  const bare = packages.filter((each) => !each.trim().includes("\n")).map((each) => each.split(" ")[0]);
  // Also fails if no entry was found at all, since 0 is not greater than 0.
  expect(packages.length).toBeGreaterThan(bare.length);
  for (const name of bare) expect(read("moreLicenses.md")).toContain(`- ${name}:`);
});
