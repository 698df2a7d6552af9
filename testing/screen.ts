import type { Text } from "./user";

// What a user sees and reaches in jsdom. It applies no styles: only `hidden`, `.hidden`, `inert`, closed `details`
// and dialogs keep something out of reach.

export const controls = {
  button: `button:not([role=switch], [role=checkbox]), a[href], summary, input[type=radio],
    [role=button], [role=link], [role=tab], [role=radio]`,
  switch: "input[type=checkbox], [role=switch], [role=checkbox]",
  field: "textarea, input:not([type=checkbox], [type=radio])",
  closedField: ".field.display button.open",
};

// A wait looks at the screen after every timer, and jsdom's selectors are slow: these checks do without them.
const hasClass = (element: Element, names: RegExp): boolean =>
  names.test(element.getAttribute("class") ?? "");

function isUnseen(element: Element): boolean {
  const parent = element.parentElement;
  return (
    element.hasAttribute("hidden") ||
    element.hasAttribute("inert") ||
    hasClass(element, /(^|\s)(hidden|leaving)(\s|$)/) ||
    (parent?.localName === "details" && !parent.hasAttribute("open") && element.localName !== "summary")
  );
}

const isUnspoken = (element: Element): boolean =>
  isUnseen(element) || element.getAttribute("aria-hidden") === "true";

const isInline = (element: Element): boolean =>
  /^(a|b|bdi|em|i|strong|u)$/.test(element.localName) || hasClass(element, /(^|\s)unbroken(\s|$)/);

const matches = (found: string, wanted: Text): boolean =>
  typeof wanted === "string" ? found.toLowerCase().includes(wanted.toLowerCase()) : wanted.test(found);

/** The text of an element without what is hidden in it, on one line. */
export function textOf(element: Element, isSkipped = isUnseen): string {
  const read = (node: Node): string => {
    if (node.nodeType === Node.TEXT_NODE) return node.textContent ?? "";
    if (!(node instanceof Element) || isSkipped(node)) return "";
    let text = "";
    for (let child = node.firstChild; child; child = child.nextSibling) text += read(child);
    return isInline(node) ? text : ` ${text} `;
  };
  return read(element)
    .replace(/\s+/g, " ")
    .replace(/ ([.,:?!])(?= |$)/g, "$1")
    .trim();
}

/** jsdom's own `labels` searches the whole page for each label on it. */
function labelsOf(control: Element): HTMLLabelElement[] {
  const hasLabel = control.id !== "" || control.closest("label");
  return hasLabel ? [...((control as HTMLInputElement).labels ?? [])] : [];
}

/** The name by which a screen reader calls a control. */
function nameOf(control: Element): string {
  const label = control.getAttribute("aria-label");
  if (label) return label;
  const ids = control.getAttribute("aria-labelledby")?.split(" ");
  const labels = ids?.flatMap((id) => document.getElementById(id) ?? []) ?? labelsOf(control);
  const sources = labels.length > 0 ? labels : [control];
  return sources.map((source) => textOf(source, isUnspoken)).join(" ");
}

export const namesOf = (control: Element): string[] =>
  [nameOf(control), control.getAttribute("placeholder") ?? ""].filter(Boolean);

export function visible<Found extends HTMLElement>(selector: string, root: ParentNode = document): Found[] {
  const found: Found[] = [];
  const search = (parent: ParentNode) => {
    for (let child = parent.firstElementChild; child; child = child.nextElementSibling) {
      if (isUnseen(child)) continue;
      if (child.matches(selector)) found.push(child as Found);
      search(child);
    }
  };
  search(root);
  return found;
}

/** A dialog or an overlay takes all taps. */
const topLayer = (): ParentNode => visible("dialog").at(-1) ?? visible("[aria-modal]").at(-1) ?? document;

export const withinReach = (selector: string): HTMLElement[] => visible(selector, topLayer());

export function findControl(selector: string, name: Text): HTMLElement | undefined {
  const all = withinReach(selector).map((control) => ({ control, names: namesOf(control) }));
  const found =
    all.find(({ names }) => names.some((own) => own === name)) ??
    all.find(({ names }) => names.some((own) => matches(own, name)));
  return found?.control;
}

/** A regular expression is tried on each element's text, so that `^` and `$` work. */
export const isShown = (text: Text): boolean =>
  typeof text === "string"
    ? textOf(document.body).includes(text)
    : visible("body *").some((element) => text.test(textOf(element)));

/** In a browser's order: the focus moves, and a field commits its text, before the click. */
export function press(control: HTMLElement): void {
  const touch = (type: string) =>
    control.dispatchEvent(new MouseEvent(type, { bubbles: true, cancelable: true }));
  touch("pointerdown");
  touch("pointerup");
  if (touch("mousedown")) {
    const field = document.activeElement;
    if (field?.matches(controls.field)) field.dispatchEvent(new Event("change", { bubbles: true }));
    control.focus();
  }
  control.click();
}

export function fill(field: HTMLInputElement, text: string): void {
  field.focus();
  field.value = field.maxLength > 0 ? text.slice(0, field.maxLength) : text;
  field.dispatchEvent(new InputEvent("input", { bubbles: true }));
}

/** For the message of a failed test */
export function describeScreen(): string {
  const names = withinReach(Object.values(controls).join()).map((control) => namesOf(control)[0]);
  return `The screen says: ${textOf(document.body)}\nWithin reach: ${JSON.stringify(names)}`;
}
