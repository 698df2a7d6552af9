/*
 * Checks the font sizes chosen by the fitting functions against a faked layout whose widths can be
 * worked out by hand. The hook derives a text's width from its letters and font, and an element's
 * room from `data-width`. "ten letter" thus takes 100 pixels at 2rem and 70 at 1.4rem, 5 for each
 * tenth of a rem between.
 */
import { beforeEach, expect, test, vi } from "vitest";
import { autoShrink, fitTitle, fixPlaceHolderFontSize, textWidth } from "./textFitting";

/** Stands in for the layout: each letter is half as wide as its font is high, a rem has 10 pixels. */
beforeEach(() => {
  document.body.replaceChildren();
  document.documentElement.style.fontSize = "10px";
  vi.spyOn(Element.prototype, "getBoundingClientRect").mockImplementation(function (this: Element) {
    const { style, dataset } = this as HTMLElement;
    if (dataset["exactWidth"]) return { width: Number(dataset["exactWidth"]) } as DOMRect;
    const { fontSize } = style;
    const pixels = Number.parseFloat(fontSize) * (fontSize.endsWith("rem") ? 10 : 1);
    return { width: (this.textContent.length * pixels) / 2 } as DOMRect;
  });
  // Hidden elements report no room, as in a browser, so autoShrink() must show them before it
  // measures.
  vi.spyOn(Element.prototype, "clientWidth", "get").mockImplementation(function (this: Element) {
    return getComputedStyle(this).display === "none" ? 0 : Number(this.getAttribute("data-width"));
  });
  vi.spyOn(Element.prototype, "clientHeight", "get").mockReturnValue(0);
});

function element(text: string, width: number, attributes: Record<string, string> = {}): HTMLElement {
  const made = document.createElement("p");
  made.textContent = text;
  made.dataset.width = String(width);
  for (const [name, value] of Object.entries(attributes)) made.setAttribute(name, value);
  document.body.append(made);
  return made;
}

const header = { minFontSize: 14, maxFontSize: 20, widthOnly: true };

// Rows are functions because the table is built before the hook runs, which would empty the body
// of ready elements. Room of 86 gives 14 + (86 - 70) / 5 = 17.2, rounded down to 17 tenths; with
// line breaks, room of 80 counts as 80 * 1.3 = 104.
test.each<[string, HTMLElement | (() => HTMLElement), string]>([
  ["fits at the largest size", () => element("ten letter", 100), "2rem"],
  ["fits at a size between", () => element("ten letter", 86), "1.7rem"],
  ["fits exactly at a size between", () => element("ten letter", 85), "1.7rem"],
  ["fits at no size", () => element("ten letter", 20), "1.4rem"],
  ["is not there", () => element("", 100), "1.4rem"],
  ["may break into lines", () => element("ten letter", 80, { "autoshrink-multilines": "" }), "2rem"],
  ["has no room at all", () => element("ten letter", 0), ""],
])("a text that %s", (_, make, size) => {
  const fitted = (make as () => HTMLElement)();
  autoShrink(fitted, header);
  expect(fitted.style.fontSize).toBe(size);
});

// At 1.7rem the text takes 85 pixels, more than 84.7 plus the tolerance of 0.1, so fitTitle() goes
// one tenth lower.
test.each([
  ["85", "1.7rem"],
  ["84.7", "1.6rem"],
])("a title that has %s pixels of the 85 is not cut off", (exactWidth, size) => {
  const title = element("ten letter", 85, { "data-exact-width": exactWidth });
  // fitTitle() clears the inline size, so this rule supplies the 20px at which the title is cut.
  document.body.append(
    Object.assign(document.createElement("style"), { textContent: "p { font-size: 20px }" }),
  );
  fitTitle(title);
  expect(title.style.fontSize).toBe(size);
});

test("a hidden element is fitted and stays as hidden as it was", () => {
  const hidden = element("ten letter", 85, { style: "display: none" });
  autoShrink([hidden], header);
  expect([hidden.style.fontSize, hidden.style.display]).toEqual(["1.7rem", "none"]);
});

test("an element without height is fitted only by its width", () => {
  const flat = element("ten letter", 85);
  autoShrink([flat], { ...header, widthOnly: false });
  expect(flat.style.fontSize).toBe("");
});

test("what is to be fitted once stays as it is", () => {
  const once = element("ten letter", 85);
  autoShrink([once], { ...header, reProcess: false });
  once.dataset.width = "100";
  autoShrink([once], { ...header, reProcess: false });
  expect(once.style.fontSize).toBe("1.7rem");
});

test("a text's width, to two decimals; none without a text", () => {
  const text = element("abc", 100, { style: "font-size: 11.111px" });
  expect([textWidth(text), textWidth(element("  ", 100))]).toEqual([16.67, undefined]);
});

// The 20 letters take 160 pixels at 16px. Room of 126 gives 16 * 126 / 160 = 12.6, rounded down to
// 12; room of 50 gives 5, raised to the minimum of 9.
test.each([
  ["fits already", 200, "16px"],
  ["fits at a smaller size", 126, "1.2rem"],
  ["fits at no size", 50, "0.9rem"],
])("a placeholder that %s", (_, width, size) => {
  const input = document.createElement("input");
  input.placeholder = "twenty letters here!";
  input.style.fontSize = "16px";
  input.dataset.width = String(width);
  document.body.append(input);
  fixPlaceHolderFontSize(input);
  expect(input.style.fontSize).toBe(size);
});
