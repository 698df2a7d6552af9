import { handsOn } from "../src/extensions/ui/forms/testScreen";
import { textOf } from "./screen";
import type { App } from "./startApp";

/** A settings screen by selectors and model paths, for what the user's verbs can't tell apart or read. */
export function settingsScreen(app: App) {
  const page = () => app.all(".page").at(-1) as HTMLElement;
  const field = (path: string) => handsOn(page(), path);
  const spinner = () => app.texts("dialog.waitDialog.showing h2")[0];

  /** Taps the first match with this text, in the dialog or else on the screen. */
  async function tap(selector: string, text = ""): Promise<void> {
    const root = app.all("dialog").at(-1) ?? page();
    const found = [...root.querySelectorAll<HTMLElement>(selector)].find((one) => textOf(one).includes(text));
    if (!found) throw new Error(`Nothing to tap: ${selector} "${text}" on ${app.path}`);
    found.click();
    await app.wait(0.5);
  }

  return {
    page,
    field,
    tap,
    spinner,
    dialog: () => app.texts("dialog.showing:not(.waitDialog)")[0],
    banner: () => app.texts(".page .herald")[0],
    hasEdits: () => app.all(".pageHeader .cancel").length > 0,
    async type(path: string, text: string): Promise<void> {
      field(path).tap();
      field(path).type(text);
      await app.wait(0.5);
    },
    /** Waits until the spinner has gone, and returns every text that it showed. */
    async spinnerTexts(): Promise<string[]> {
      const texts = new Set<string>();
      await app.until(() => {
        const text = spinner();
        if (text !== undefined) texts.add(text);
        return text === undefined;
      }, 600);
      await app.wait(1);
      return [...texts];
    },
  };
}
