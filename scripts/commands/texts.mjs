import { collectTexts } from "../texts.mjs";

/** Renews the translation table, and lists the texts that lack a language. Those show in English. */
export async function run() {
  const { rows } = collectTexts();
  console.log(`${rows.length} texts in src/locales/langDB.json`);
  const languages = [...new Set(rows.flatMap(Object.keys))];
  for (const row of rows) {
    const lacking = languages.filter((code) => !row[code]);
    if (lacking.length === 0) continue;
    const names = lacking.length === languages.length - 1 ? "every translation" : lacking.join(", ");
    console.log(`${JSON.stringify(row["en-US"])} lacks ${names}`);
  }
}
