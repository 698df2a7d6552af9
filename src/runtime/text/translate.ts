import { html, type TemplateResult } from "lit-html";

/** Values for the named placeholders of a text (`{friendlyName}`), or for its numbered ones (`{0}`). */
export type Replacements = Readonly<Record<string, unknown>> | readonly unknown[];

/** English text to the text of the current language. English itself needs no table. */
type Table = (english: string) => string | undefined;
let table: Table | undefined;
const templates = new Map<string, { strings: TemplateStringsArray; names: string[] }>();

export function useTable(next?: Table): void {
  table = next;
  templates.clear();
}

/**
 * A table over lines of English text, tab and translation. Searching for the few texts of a screen is quicker than
 * parsing thousands before the first one.
 */
export function searchedTable(lines: string): Table {
  const found = new Map<string, string | undefined>();
  const search = (english: string) => {
    const row = lines.indexOf(`\n${english}\t`);
    if (row < 0) return undefined;
    const end = lines.indexOf("\n", row + 1);
    return lines.slice(row + english.length + 2, end < 0 ? undefined : end);
  };
  return (english) => {
    if (!found.has(english)) found.set(english, search(english));
    return found.get(english);
  };
}

const lookUp = (english: string): string => table?.(english) ?? english;

const placeholder = /\{(\w+)\}/g;

/** The text in the user's language, as plain text: whatever shows it escapes it. */
export function t(english: string, replacements?: Replacements): string {
  const text = lookUp(english);
  if (!replacements) return text;
  return text.replace(placeholder, (whole, name: string) =>
    String(replacementOf(replacements, name) ?? whole),
  );
}

declare const written: unique symbol;
/** A text with inline markup that stands in the code, and so may become markup. */
export type MarkupText = string & { [written]: true };
type Literal<Text extends string> = string extends Text ? never : Text;

/** Marks a plain text that is kept in a table and translated when it is drawn. */
export const text = (english: string): string => english;

/** Marks a text with markup that is kept in a table. Takes only a text written right there. */
export const markupText = <const Text extends string>(english: Literal<Text>): MarkupText =>
  english as unknown as MarkupText;

/**
 * A text with inline markup as a template. The text itself comes from the code, never from outside;
 * every value put into it is escaped.
 */
export function markup<const Text extends string>(
  english: Literal<Text> | MarkupText,
  replacements: Replacements = {},
): TemplateResult {
  const { strings, names } = templateOf(lookUp(english));
  return html(strings, ...names.map((name) => replacementOf(replacements, name) ?? `{${name}}`));
}

function replacementOf(replacements: Replacements, name: string): unknown {
  return Object.hasOwn(replacements, name) ? (replacements as Record<string, unknown>)[name] : undefined;
}

/** lit tells templates apart by the identity of their strings, so each text keeps its own. */
function templateOf(text: string) {
  let template = templates.get(text);
  if (!template) {
    const parts = text.split(placeholder);
    const strings = parts.filter((_, index) => index % 2 === 0);
    template = {
      strings: Object.assign(strings, { raw: strings }),
      names: parts.filter((_, index) => index % 2 === 1),
    };
    templates.set(text, template);
  }
  return template;
}
