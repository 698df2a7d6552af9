/*
 * Tours the small screens in the made-up language and reports words still in plain letters.
 */
import { madeUpLanguage } from "../../scripts/vite/madeUpLanguage";
import { testTours } from "../screens/visit";
import { untranslated } from "./untranslated";

testTours({ language: madeUpLanguage, at: ["small"], inspect: untranslated });
