import { readFile } from "node:fs/promises";
import type { Plugin } from "vite";
import { madeUpLanguage, makeUp } from "./madeUpLanguage.ts";

const source = new URL("../../src/locales/langDB.json", import.meta.url);
const index = "virtual:languages";
const prefix = "virtual:language/";

type Rows = Record<string, Record<string, string>>;

/** Puts each placeholder between Unicode's isolates: a name or an address keeps its direction in an Arabic sentence. */
const isolateValues = (text: string): string =>
  text.replace(/<[^>]*>|(\{\w+\})/g, (whole, placeholder) => (placeholder ? `\u2068${whole}\u2069` : whole));

/** Cuts the translation table into one file for each language, so that the app loads only its own share. */
export function locales(): Plugin {
  const read = async () => Object.values(JSON.parse(await readFile(source, "utf8")) as Rows);
  let isRelease = true;
  return {
    name: "locales",
    configResolved({ mode }) {
      isRelease = mode === "production";
    },
    resolveId: (id) => (id === index || id.startsWith(prefix) ? `\0${id}` : undefined),
    async load(id) {
      if (id === `\0${index}`) {
        const codes = new Set((await read()).flatMap((row) => Object.keys(row)));
        codes.delete("en-US");
        if (!isRelease) codes.add(madeUpLanguage);
        const entries = [...codes].map((code) => `"${code}": () => import("${prefix}${code}")`);
        return `export default { ${entries.join(", ")} };`;
      }
      if (!id.startsWith(`\0${prefix}`)) return undefined;
      const code = id.slice(prefix.length + 1);
      const texts = (await read())
        .map((row) => [row["en-US"], code === madeUpLanguage ? makeUp(row["en-US"] ?? "") : row[code]])
        .filter(([english, text]) => text && text !== english)
        .map(([english, text = ""]) => [english, code === "ar-SA" ? isolateValues(text) : text]);
      return `export default ${JSON.stringify(texts.map((pair) => `\n${pair.join("\t")}`).join(""))};`;
    },
  };
}
