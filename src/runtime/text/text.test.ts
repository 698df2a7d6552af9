/*
 * Covers the path from a phone's language to a shown text: choosing a language, loading its table,
 * looking texts up in it and filling in values as plain text or lit templates. The table and the
 * chosen language are module state shared by the tests, so the table is removed after each one.
 */
import { render } from "lit-html";
import { afterEach, expect, test, vi } from "vitest";
import { closestLanguage, currentLanguage, setLanguage } from "./languages";
import { markup, searchedTable, t, useTable } from "./translate";

const german = vi.hoisted(() => ({ load: async () => ({ default: "\nSaved\tGespeichert" }) }));
// The arrow reads `load` at call time, so a test can replace it after the module has been mocked.
vi.mock("virtual:languages", () => ({ default: { "de-DE": () => german.load() } }));

afterEach(() => {
  useTable();
  localStorage.clear();
});

test("a text takes its values in, by name or by place, and shows what has none", () => {
  // Replacement is a single pass, so a value that looks like a placeholder is not filled in again.
  // Zero counts as a value, because only null and undefined leave the placeholder standing.
  expect(t("{first} and {second}, {third}", { first: 0, second: "{first}" })).toBe("0 and {first}, {third}");
  expect(t("{0} of {1}", ["one", "two"])).toBe("one of two");
  // Only own properties count; otherwise the inherited `constructor` would be printed.
  expect(t("{constructor}", {})).toBe("{constructor}");
});

test.each([
  ["Save", "Speichern"],
  ["Saved", "Gespeichert"],
  ["Not saved", "Nicht gespeichert"],
  ["saved", "saved"],
  ["Saved ", "Saved "],
  ["Speichern", "Speichern"],
  ["", ""],
])("only a whole row translates %j", (english, expected) => {
  // "Saved" stands before "Save" so that a search by prefix would hit the wrong row. The last row
  // has no line break after it and must still be read to its end.
  useTable(searchedTable("\nSaved\tGespeichert\nSave\tSpeichern\nNot saved\tNicht gespeichert"));
  expect(t(english)).toBe(expected);
});

test("a text's own markup is drawn in every language, and a value never becomes any", () => {
  const page = document.createElement("div");
  const name = "<img src=x onerror=alert(1)>";
  const draw = () => render(markup("Hello<br><b>{name}</b>", { name }), page);
  draw();
  expect(page.querySelector("b")?.textContent).toBe(name);
  // Setting a table also drops the cached templates, and the next draw splits the translated text
  // anew around `{name}`.
  useTable(() => "<b>{name}</b>, hallo");
  draw();
  expect(page.textContent).toBe(`${name}, hallo`);
  expect(page.querySelector("img")).toBeNull();
});

// Case is ignored and an exact code wins. After that come the related names, so "es-MX" gets
// "es-AR", and then the first listed code of the language, so "pt" gets "pt-BR".
test.each([
  ["de-DE", "de-DE"],
  ["de-AT", "de-DE"],
  ["PT-pt", "pt-PT"],
  ["pt", "pt-BR"],
  ["es-MX", "es-AR"],
  ["fr-BE", "fr-FR"],
  ["fr-CA", "fr-CA"],
  ["no", "nb-NO"],
  ["zh-Hant-HK", "zh-TW"],
  ["zh-SG", "zh-CN"],
  ["nl", "nl-NL"],
  ["xx", undefined],
])("a phone in %s gets %s", (phone, language) => expect(closestLanguage(phone)).toBe(language));

// Arabic has no loader in the mock: the page is mirrored, yet `lang` and the texts stay English.
// "toString" is no own key of the languages, so the phone's choice stands.
test.each([
  { phone: ["xx", "de-AT"], forced: "", language: "de-DE", voice: "de-DE", says: "Gespeichert" },
  { phone: ["xx"], forced: "", language: "en-US", voice: "en-US", says: "Saved" },
  { phone: ["de-DE"], forced: "ar-SA", language: "ar-SA", voice: "en-US", says: "Saved" },
  { phone: ["de-DE"], forced: "toString", language: "de-DE", voice: "de-DE", says: "Gespeichert" },
])("$phone, forced $forced: $language", async ({ phone, forced, language, voice, says }) => {
  vi.spyOn(navigator, "languages", "get").mockReturnValue(phone);
  if (forced) localStorage.setItem("debugLanguage", forced);
  await setLanguage();
  const { classList, dir, lang } = document.documentElement;
  expect([currentLanguage(), lang, t("Saved")]).toEqual([language, voice, says]);
  const isMirrored = language === "ar-SA";
  expect([classList.contains("rightToLeft"), dir === "rtl"]).toEqual([isMirrored, isMirrored]);
});

test("a language whose texts do not load shows English ones", async () => {
  vi.spyOn(console, "error").mockReturnValue();
  vi.spyOn(navigator, "languages", "get").mockReturnValue(["de-DE"]);
  // This loader is not put back, so a test that needs the German texts has to run before this one.
  german.load = () => Promise.reject(new Error("not there"));
  await setLanguage();
  expect(t("Saved")).toBe("Saved");
});
