import type { Person } from "../person";
import { inEnglish } from "./untranslated";

/** The names, addresses, passwords and numbers on an Arabic screen that do not run from left to right. */
export const reversedValues = ({ page }: Person): Promise<string[]> => page.evaluate(measure, inEnglish);

/** Runs in the page, so it can use nothing from outside. */
function measure(inEnglish: string): string[] {
  const faults = new Set<string>();
  const arabic = /\p{Script=Arabic}|\u200f/u;
  const range = document.createRange();

  function runsForwards(node: Text, start: number, end: number): boolean {
    const boxes = [];
    for (let index = start; index < end; index++) {
      range.setStart(node, index);
      range.setEnd(node, index + 1);
      if (/[!-~]/.test(node.data.charAt(index))) boxes.push(range.getClientRects()[0]);
    }
    return boxes.every((box, index, { [index - 1]: before }) =>
      box?.width && before?.width && Math.abs(box.top - before.top) < 4 ? box.left >= before.left - 1 : true,
    );
  }

  for (const element of document.querySelectorAll(":is(.page:not([hidden]), dialog.popup, .overlay) *")) {
    if (!element.checkVisibility() || element.closest(`[inert], ${inEnglish}`)) continue;
    if (element instanceof HTMLInputElement) {
      const isTyped =
        !/checkbox|radio|range/.test(element.type) && element.value && !arabic.test(element.value);
      if (isTyped && getComputedStyle(element).direction !== "ltr") faults.add(element.value);
    }
    for (const node of element.childNodes) {
      if (!(node instanceof Text)) continue;
      // Within a sentence: the hostile names, which begin with punctuation. Else the whole text, but for its closing punctuation.
      const values = arabic.test(node.data) ? /<kbd>[!-~]*/g : /\S[\s\S]*[^\s.?:]/g;
      for (const { 0: value, index } of node.data.matchAll(values)) {
        if (/\w/.test(value) && !runsForwards(node, index, index + value.length))
          faults.add(`${element.localName}.${element.className} ${value}`);
      }
    }
  }
  return [...faults].map((value) => `runs backwards: ${value.slice(0, 60)}`);
}
