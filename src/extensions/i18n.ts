/*
 * Puts the translation functions and the language look-ups into the sandbox for code that reaches
 * them from there.
 */
import type { Application } from "../runtime/application";
import { currentLanguage, currentOSLanguage } from "../runtime/text/languages";
import { type Replacements, t } from "../runtime/text/translate";

declare module "../runtime/sandbox" {
  interface Sandbox {
    i18n: typeof lookUp;
  }
}

const lookUp = {
  translate: (english: string, replacements?: Replacements) => t(english, replacements),
  // Passes on no replacements; a text that needs them goes through `translate`.
  t: (english: string) => t(english),
  currentLanguage,
  currentOSLanguage,
};

export const i18n = {
  initialize(app: Application): void {
    app.sandbox.i18n = lookUp;
  },
};
