// @vitest-environment node
// The journey in the made-up language sees the screens. This search of the code also reaches the dialogs, spinners
// and messages that only a rare failure shows.
import { readdirSync, readFileSync } from "node:fs";
import { parseSync } from "vite";
import { expect, test } from "vitest";

interface Node {
  type: string;
  start: number;
  end: number;
  value?: unknown;
  key?: Node;
  test?: Node;
  callee?: Node;
  quasis?: { value: { raw: string } }[];
}

const shownField =
  /^(\w*([tT]itle|[mM]essage|[lL]abel|[tT]ext)|placeholder|description|caption|confirm|cancel)$/;
const showingCall = /\b(show(Failure|Spinner|ConfirmationMsg)|alert)$/;
const loggingCall = /\b((log|report|track)\w*|Failure|Error)$/;
/** "Save", "not saved"; no name from the code such as "saveButton" */
const words = /^[A-Z][a-z]+\b|\b[a-z]{2,} [a-z]{2,}\b/;

/** The English that the code shows without `t()`, `markup()` or `text()` */
function unmarked(code: string): string[] {
  const found: string[] = [];
  const source = (node?: Node) => (node ? code.slice(node.start, node.end) : "");

  function visit(node: Node, isShown: boolean): void {
    if (loggingCall.test(source(node.callee))) return;
    const written = node.quasis?.map(({ value }) => value.raw).join("{}") ?? node.value;
    if (isShown && typeof written === "string" && words.test(written)) found.push(written);
    if (node.quasis && code.endsWith("html", node.start)) {
      const spoken = /\b(?:aria-label|placeholder|title|alt)="([^"]*)"/g;
      const texts = [
        ...String(written).split(/<[^>]*>|&\w+;/),
        ...[...String(written).matchAll(spoken)].map(([, text = ""]) => text),
      ];
      found.push(...texts.filter((text) => /[a-z]{2}/i.test(text)).map((text) => text.trim()));
    }
    for (const child of Object.values(node).flat() as (Node | null)[]) {
      if (!child?.type || child === node.key) continue;
      const passesOn = /^(Conditional|Logical)Expression$/.test(node.type) && child !== node.test;
      const isField = node.type === "Property" && shownField.test(source(node.key));
      visit(child, passesOn ? isShown : isField || showingCall.test(source(node.callee)));
    }
  }
  visit(parseSync("code.ts", code).program, false);
  return found;
}

test.each([
  "html`<p>Good morning</p>`",
  'html`<button aria-label="Good morning"></button>`',
  'dialog.alert({ title: isEarly ? "Good morning" : t("Hello") })',
  'new dialog.Modal({ buttonLabels: { confirm: "Good morning" } })',
  'this.showFailure(reason ?? "Good morning")',
])("the search finds %s", (code) => expect(unmarked(code)).toEqual(["Good morning"]));

/** Tools for developers, a beta feature in English, and code that draws nothing */
const skipped = /\.test\.ts$|vantrel_(parts|debug)|mockData|nodeArrangement|^(plugins|libs|vrex-js)/;

const inEnglish = [
  // The same in every language, by design
  ...["About", "Advanced Settings", "New", "RSSI (dBm)", "{} dBm", "Vantrel", "Vantrel Bastion"],
  // For the router and for reports
  "default description",
  "Your mesh router needs to be restarted to enable this feature (missing payload). Restart your mesh router in Network Administration.",
  "Homekit Wifi Router Service is disabled, but router is paired.",
  // For developers, and defaults that every caller replaces
  ...["DEBUG MODE: response={}", "Popup", "Message"],
];

test("every text in the code is marked for translation", () => {
  const found = readdirSync("src", { recursive: true, encoding: "utf8" })
    .filter((name) => name.endsWith(".ts") && !skipped.test(name))
    .flatMap((file) => unmarked(readFileSync(`src/${file}`, "utf8")).map((text) => ({ file, text })));
  expect(found.filter(({ text }) => !inEnglish.includes(text))).toEqual([]);
});
