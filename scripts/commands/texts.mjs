import { collectTexts } from "../texts.mjs";

export async function run() {
  const { count } = collectTexts();
  console.log(`${count} texts in src/locales/langDB.json`);
}
