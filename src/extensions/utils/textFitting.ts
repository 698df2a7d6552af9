interface FittingOptions {
  /** Sizes are whole numbers, in tenths of a rem. */
  minFontSize?: number;
  maxFontSize?: number;
  /** Fits an element also while its height is 0. */
  widthOnly?: boolean;
  /** False: an element that was fitted once stays as it is. */
  reProcess?: boolean;
}

/** How much wider than its element a text may be that breaks into lines. */
const multiLines = 1.3;

/**
 * Gives each element the largest font with which its text fits into its width. Reads and writes take turns for
 * all elements together, so the browser lays the page out twice, however many sizes and elements there are.
 */
export function autoShrink(
  elements: Element | ArrayLike<Element>,
  { minFontSize = 6, maxFontSize = 80, widthOnly = false, reProcess = true }: FittingOptions = {},
): void {
  const all = elements instanceof Element ? [elements] : Array.from(elements);
  const candidates = all.filter(
    (element): element is HTMLElement =>
      element instanceof HTMLElement && (reProcess || !element.hasAttribute("autoShrinkted")),
  );
  const hidden = candidates.filter((element) => getComputedStyle(element).display === "none");
  const displays = hidden.map((element) => element.style.display);
  for (const element of hidden) element.style.display = "block";

  const fitted = candidates
    .map((element) => ({ element, ...contentSize(element) }))
    .filter(({ width, height }) => width > 0 && (widthOnly || height > 0));

  // A text grows evenly with its font, so its widths at both ends tell all those between.
  const rulersAt = (size: number) => {
    for (const { element } of fitted) setSize(element, size);
    return fitted.map(({ element }) => rulerOf(element, element.textContent));
  };
  const widths = measure([...rulersAt(maxFontSize), ...rulersAt(minFontSize)]);
  fitted.forEach(({ element, width }, index) => {
    const room = element.hasAttribute("autoshrink-multilines") ? width * multiLines : width;
    const widest = widths[index] ?? 0;
    const narrowest = widths[index + fitted.length] ?? 0;
    const slope = (widest - narrowest) / (maxFontSize - minFontSize || 1);
    const largest = widest <= room ? maxFontSize : Math.floor(minFontSize + (room - narrowest) / slope);
    setSize(element, widest === 0 ? minFontSize : Math.max(minFontSize, largest));
  });

  if (!reProcess) for (const element of candidates) element.setAttribute("autoShrinkted", "1");
  hidden.forEach((element, index) => {
    element.style.display = displays[index] ?? "";
  });
}

/** A screen's title. One that is too long even in a small font gets a second line. */
export function fitTitle(title: HTMLElement): void {
  title.classList.remove("largeText");
  title.style.fontSize = "";
  // A fraction of a pixel too little would cost the last two letters.
  const isCut = () => (textWidth(title) ?? 0) > title.getBoundingClientRect().width + 0.1;
  if (!isCut()) return;
  const minFontSize = 14;
  autoShrink(title, { minFontSize, maxFontSize: 20, widthOnly: true });
  const size = Math.round(Number.parseFloat(title.style.fontSize) * 10);
  if (isCut() && size > minFontSize) setSize(title, size - 1);
  title.classList.toggle("largeText", isCut());
}

/** The width in pixels, to two decimals, that an element's text takes on one line. Nothing without a text. */
export function textWidth(element: HTMLElement, text = element.textContent): number | undefined {
  if (!text.trim()) return undefined;
  const [width = 0] = measure([rulerOf(element, text)]);
  return Math.round(width * 100) / 100;
}

/** Shrinks the font of a text field until its placeholder can be read whole. */
export function fixPlaceHolderFontSize(
  input: HTMLInputElement,
  { minFontSize = 9, maxFontSize = 20 }: Pick<FittingOptions, "minFontSize" | "maxFontSize"> = {},
): void {
  const { width } = contentSize(input);
  const pixels = Number.parseFloat(getComputedStyle(input).fontSize);
  // Hardly any letter is wider than its font is high: most placeholders need no closer look.
  if (width <= 0 || input.placeholder.length * pixels <= width) return;
  const needed = textWidth(input, input.placeholder);
  if (!needed || needed <= width) return;
  const rem = Number.parseFloat(getComputedStyle(document.documentElement).fontSize);
  const size = (pixels / rem) * 10;
  const fitting = Math.floor((size * width) / needed);
  setSize(input, Math.min(maxFontSize, Math.max(minFontSize, fitting)));
}

function setSize(element: HTMLElement, size: number): void {
  element.style.fontSize = `${size / 10}rem`;
}

/** Whole pixels inside the padding. */
function contentSize(element: HTMLElement): { width: number; height: number } {
  const { paddingLeft, paddingRight, paddingTop, paddingBottom } = getComputedStyle(element);
  const inside = (size: number, ...paddings: string[]) =>
    Math.floor(paddings.reduce((rest, padding) => rest - (Number.parseFloat(padding) || 0), size));
  return {
    width: inside(element.clientWidth, paddingLeft, paddingRight),
    height: inside(element.clientHeight, paddingTop, paddingBottom),
  };
}

const copied = [
  ...(["fontSize", "fontStyle", "fontWeight", "fontFamily"] as const),
  ...(["lineHeight", "textTransform", "letterSpacing"] as const),
];

/** A copy of a text in its element's font, to be laid out out of sight. */
function rulerOf(element: HTMLElement, text: string): HTMLElement {
  const ruler = document.createElement("span");
  ruler.textContent = text.trim();
  const style = getComputedStyle(element);
  for (const property of copied) ruler.style[property] = style[property];
  return ruler;
}

function measure(rulers: readonly HTMLElement[]): number[] {
  const place = document.createElement("div");
  place.setAttribute("aria-hidden", "true");
  place.style.cssText =
    "position:absolute;visibility:hidden;white-space:nowrap;top:0;left:0;width:0;overflow:hidden";
  place.append(...rulers);
  document.body.append(place);
  const widths = rulers.map((ruler) => ruler.getBoundingClientRect().width);
  place.remove();
  return widths;
}
