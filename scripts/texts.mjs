// Collects the texts of the app into the translation table: new ones get a row, those no longer used lose theirs.
// With --check it only says whether the table is up to date.
import { createHash } from "node:crypto";
import { existsSync, readdirSync, readFileSync, writeFileSync } from "node:fs";
import { runInNewContext } from "node:vm";

const table = new URL("../src/locales/langDB.json", import.meta.url);
const literal = String.raw`("(?:[^"\\]|\\.)*"|'(?:[^'\\]|\\.)*'|${"`"}[^${"`"}$]*${"`"})`;
const calls = new RegExp(String.raw`(?<![\w$]|(?<!\.\.)\.)(?:t|text|markup|markupText)\(\s*${literal}`, "g");
const fields = new RegExp(String.raw`\b(?:headerText|confirmationMessage)\s*=\s*${literal}`, "g");

export function collectTexts({ check = false } = {}) {
  const found = new Set();
  for (const file of sources()) {
    const code = readFileSync(file, "utf8");
    for (const pattern of [calls, fields]) {
      for (const [, text] of code.matchAll(pattern)) found.add(runInNewContext(text));
    }
  }
  const old = existsSync(table) ? JSON.parse(readFileSync(table, "utf8")) : {};
  const rows = {};
  for (const english of [...found].filter(Boolean).sort()) {
    const key = createHash("md5").update(english).digest("hex").slice(0, 8);
    rows[key] = { ...old[key], "en-US": english };
  }
  const text = `${JSON.stringify(rows, null, 1)}\n`;
  const isCurrent = existsSync(table) && readFileSync(table, "utf8") === text;
  if (!check && !isCurrent) writeFileSync(table, text);
  return { rows: Object.values(rows), isCurrent };
}

function sources() {
  const root = new URL("../src/", import.meta.url);
  return readdirSync(root, { recursive: true })
    .filter((name) => name.endsWith(".ts") && !name.endsWith(".test.ts") && !name.endsWith(".d.ts"))
    .map((name) => new URL(name, root));
}
