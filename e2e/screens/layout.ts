import type { Page } from "playwright-core";
import { tag } from "./hostileHome";

/** In pixels: the most that a screen's texts and controls may span in a wide window */
const readableWidth = 640;

/** What is cut off, overlaps, scrolls sideways or is spread too wide on the screen and in the dialogs over it. */
export const layoutFaults = (page: Page): Promise<string[]> => page.evaluate(measure, { tag, readableWidth });

/** Runs in the page, so it can use nothing from outside. */
function measure({ tag, readableWidth }: { tag: string; readableWidth: number }): string[] {
  const faults = new Set<string>();
  const slack = 1.5;
  const layers = ".page:not([hidden]), dialog.popup, .overlay";
  /** Made to reach beyond their frame: a row of cards, the time axis, a password's dots, rows with a hidden tick, a backdrop */
  const overhangs = ".firstUse, .chartHistory, .masked, .choices, .landing .picture";
  const nameOf = (element: Element) => [element.localName, ...element.classList].join(".");
  const report = (fault: string, element: Element) =>
    faults.add(
      `${fault}: ${nameOf(element)} "${element.textContent.replace(/\s+/g, " ").trim().slice(0, 40)}"`,
    );
  const scrolls = (overflow: string) => overflow === "auto" || overflow === "scroll";
  const isShown = (element: Element) =>
    !element.closest("[inert]") &&
    element.checkVisibility({ opacityProperty: true, visibilityProperty: true, contentVisibilityAuto: true });

  /** Follows a text or control up through whatever could hide a part of it. */
  function checkBox(box: DOMRect, holder: Element, start: Element | null, isName: boolean): void {
    if (box.width === 0 || box.height === 0 || holder.closest(overhangs)) return;
    // Letters reach beyond a tight line.
    const leading = Number.parseFloat(getComputedStyle(holder).fontSize) / 2;
    let canScroll = false;
    for (let around = start; around; around = around.parentElement) {
      const style = getComputedStyle(around);
      const isControl = around.matches("button");
      if (style.overflow === "visible" && !isControl) continue;
      const frame = around.getBoundingClientRect();
      // For screen readers only
      if (frame.width <= 1) return;
      canScroll ||= scrolls(style.overflowY) || around.matches(".scrollLocked .content");
      // There a fraction of a pixel too little costs the last letters.
      const give = style.textOverflow === "ellipsis" ? 0.1 : slack;
      const isOutside =
        box.left < frame.left - give ||
        box.right > frame.right + give ||
        (!canScroll && (box.top < frame.top - leading || box.bottom > frame.bottom + leading));
      if (!isOutside) continue;
      // A name that the user chose may end in an ellipsis. The app's own words may not.
      const hasEllipsis = style.textOverflow === "ellipsis" || style.webkitLineClamp !== "none";
      if (!(isName && hasEllipsis)) report(`cut off by ${nameOf(around)}`, holder);
      return;
    }
    if (Math.max(innerWidth / 2 - box.left, box.right - innerWidth / 2) > readableWidth / 2 + slack)
      report("too far from the middle", holder);
  }

  const lines: { holder: Element; layer: Element | null; box: DOMRect }[] = [];

  /** Compares each line of a text with the lines before it that scroll together with it. */
  function checkOverlap(boxes: DOMRectList, holder: Element): void {
    if (holder.closest(overhangs)) return;
    let layer: Element | null = holder;
    while (layer && getComputedStyle(layer).overflow === "visible" && !layer.matches(layers))
      layer = layer.parentElement;
    for (const box of boxes) {
      const under = lines.find(({ box: other, ...line }) => {
        const shared = (start: "left" | "top", end: "right" | "bottom") =>
          Math.min(box[end], other[end]) - Math.max(box[start], other[start]);
        return (
          line.layer === layer &&
          shared("left", "right") > slack &&
          shared("top", "bottom") > Math.min(box.height, other.height) / 2
        );
      });
      if (under) report(`overlaps ${nameOf(under.holder)}`, holder);
    }
    for (const box of boxes) lines.push({ holder, layer, box });
  }

  if (document.documentElement.scrollWidth > innerWidth) faults.add("the page scrolls sideways");
  const range = document.createRange();
  for (const element of document.querySelectorAll(`:is(${layers}) *`)) {
    if (!isShown(element)) continue;
    if (element.localName === tag) report("a name became markup", element);

    const { overflowX, overflowY } = getComputedStyle(element);
    const isField = element.matches("input, textarea");
    if (
      !isField &&
      !element.matches(overhangs) &&
      scrolls(overflowX) &&
      element.scrollWidth > element.clientWidth + slack
    )
      report("scrolls sideways", element);
    if (!isField && scrolls(overflowY) && element.clientHeight < Math.min(element.scrollHeight - slack, 120))
      report("too little room to scroll in", element);

    if (element.matches("button, input, textarea, select, img"))
      checkBox(element.getBoundingClientRect(), element, element.parentElement, false);
    for (const node of isField ? [] : element.childNodes) {
      if (!(node instanceof Text) || !node.data.trim()) continue;
      range.selectNode(node);
      checkBox(range.getBoundingClientRect(), element, element, /wwww/i.test(node.data));
      checkOverlap(range.getClientRects(), element);
    }
  }
  return [...faults];
}
