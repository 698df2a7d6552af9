import { readFileSync } from "node:fs";
import { expect, test } from "vitest";
import { languages } from "../runtime/text/languages";

const rows: Record<string, string>[] = Object.values(
  JSON.parse(readFileSync("src/locales/langDB.json", "utf8")),
);

/** What a translation must keep: placeholders, and tags with their attributes, properly nested. The order is its own. */
function markupOf(text: string) {
  const tags = text.match(/<[^>]*>?/g) ?? [];
  const open: string[] = [];
  for (const tag of tags) {
    const [, slash, name = ""] = /^<(\/?)(\w*)/.exec(tag) ?? [];
    if (slash && open.at(-1) === name) open.pop();
    else if (name !== "br") open.push(slash + name);
  }
  return JSON.stringify([text.match(/\{\w+\}/g)?.sort(), tags.sort(), open]);
}

test.each([
  ["a renamed placeholder", "<a class='help'>{nom}</a>"],
  ["a lost placeholder", "<a class='help'>Hilfe</a>"],
  ["another attribute", "<a class='help' href='x'>{name}</a>"],
  ["another tag", "<a class='help'>{name}</a><img src=x>"],
  ["a tag that does not end", "<a class='help'>{name}</a><img src=x "],
  ["tags in the wrong order", "</a>{name}<a class='help'>"],
])("%s is noticed", (_fault, translation) => {
  expect(markupOf(translation)).not.toBe(markupOf("<a class='help'>{name}</a>"));
});

test.each(Object.keys(languages))("%s keeps the placeholders and the markup of the English", (code) => {
  const differing = rows
    .map((row) => [row["en-US"] ?? "", row[code]] as const)
    .filter(([english, text]) => text !== undefined && markupOf(text) !== markupOf(english));
  expect(differing).toEqual([]);
});

test("no text holds a tab or a line break, which separate the texts of a language's file", () => {
  expect(rows.flatMap(Object.values).filter((text) => /[\t\n]/.test(text))).toEqual([]);
});

test("the table holds only the app's languages", () => {
  const codes = [...new Set(rows.flatMap(Object.keys))];
  expect(codes.filter((code) => !Object.hasOwn(languages, code))).toEqual([]);
});
