/** Handles a declared event. `element` is the one that matched the selector. */
type Handler = (event: Event, element: HTMLElement) => unknown;

/**
 * A view's event table: `"tap .save"`, `"change input"`, `"keyup"`. A tap, a hold or a drag on an element goes
 * to the first entry that matches it.
 */
export type EventTable = Readonly<Record<string, Handler>>;

type Gesture = "tap" | "hold" | "drag";

/** What a `drag` carries beside the pointer event. */
export interface Drag {
  deltaX: number;
  deltaY: number;
  /** Pixels per millisecond since the drag began. */
  velocityX: number;
  velocityY: number;
  isFirst: boolean;
  isFinal: boolean;
}

declare global {
  interface PointerEvent {
    drag?: Drag;
  }
}

const gestures: Readonly<Record<string, Gesture>> = {
  ...{ tap: "tap", click: "tap", touch: "tap", press: "tap", down: "tap", up: "tap" },
  ...{ pointerdown: "tap", pointerup: "tap" },
  ...{ hold: "hold", longpress: "hold", gesturelongpress: "hold" },
  ...{ drag: "drag", move: "drag", pointermove: "drag" },
};
/** `focus` and `blur` do not bubble, so the root listens to their bubbling counterparts. */
const bubbling: Readonly<Record<string, string>> = { focus: "focusin", blur: "focusout" };

const tapPause = 500;
const holdTime = 500;
const slop = 10;

interface Entry {
  selector: string;
  handler: Handler;
}

/**
 * Delegates the table's events to the view's root, so that rows drawn later need no listeners of their own. A
 * second tap on the same element within half a second is dropped.
 */
export function delegate(root: HTMLElement, table: EventTable): () => void {
  const byType = new Map<string, Entry[]>();
  for (const [key, handler] of Object.entries(table)) {
    const [name = "", ...selector] = key.split(/\s+/);
    const type = gestures[name] ?? bubbling[name] ?? name;
    byType.set(type, [...(byType.get(type) ?? []), { selector: selector.join(" "), handler }]);
  }

  const ending = new AbortController();
  const { signal } = ending;
  for (const [type, entries] of byType) {
    if (type === "tap") listenToTaps(root, entries, signal);
    else if (type === "hold") listenToHolds(root, entries, signal);
    else if (type === "drag") listenToDrags(root, entries, signal);
    else root.addEventListener(type, (event) => dispatch(root, entries, event), { signal });
  }
  return () => ending.abort();
}

/** Calls the first matching entry of each element, from the touched one out to the root. */
function dispatch(
  root: HTMLElement,
  entries: readonly Entry[],
  event: Event,
  allow = (_: HTMLElement) => true,
) {
  let element = event.target instanceof Element ? (event.target as HTMLElement | null) : null;
  while (element && !event.cancelBubble) {
    const current = element;
    const entry = entries.find(({ selector }) =>
      selector === "" ? current === root : current.matches(selector),
    );
    if (entry && allow(current)) entry.handler(event, current);
    if (current === root) return;
    element = current.parentElement;
  }
}

function listenToTaps(root: HTMLElement, entries: readonly Entry[], signal: AbortSignal): void {
  const lastTaps = new WeakMap<HTMLElement, number>();
  const allow = (element: HTMLElement) => {
    const now = Date.now();
    if (now - (lastTaps.get(element) ?? Number.NEGATIVE_INFINITY) < tapPause) return false;
    lastTaps.set(element, now);
    return true;
  };
  root.addEventListener("click", (event) => dispatch(root, entries, event, allow), { signal });
}

function listenToHolds(root: HTMLElement, entries: readonly Entry[], signal: AbortSignal): void {
  let timer: ReturnType<typeof setTimeout> | undefined;
  let from = { x: 0, y: 0 };
  const stop = () => clearTimeout(timer);
  root.addEventListener(
    "pointerdown",
    (event) => {
      stop();
      from = { x: event.clientX, y: event.clientY };
      timer = setTimeout(() => dispatch(root, entries, event), holdTime);
    },
    { signal },
  );
  root.addEventListener(
    "pointermove",
    (event) => {
      if (Math.hypot(event.clientX - from.x, event.clientY - from.y) > slop) stop();
    },
    { signal },
  );
  for (const end of ["pointerup", "pointercancel"]) root.addEventListener(end, stop, { signal });
  signal.addEventListener("abort", stop);
}

function listenToDrags(root: HTMLElement, entries: readonly Entry[], signal: AbortSignal): void {
  let start: { x: number; y: number; time: number; moved: boolean } | undefined;
  const move = (event: PointerEvent, isFinal: boolean) => {
    if (!start) return;
    const deltaX = event.clientX - start.x;
    const deltaY = event.clientY - start.y;
    if (!start.moved && Math.hypot(deltaX, deltaY) <= slop) return;
    const time = Math.max(1, event.timeStamp - start.time);
    event.drag = {
      deltaX,
      deltaY,
      velocityX: deltaX / time,
      velocityY: deltaY / time,
      isFirst: !start.moved,
      isFinal,
    };
    start.moved = true;
    dispatch(root, entries, event);
  };
  root.addEventListener(
    "pointerdown",
    (event) => {
      start = { x: event.clientX, y: event.clientY, time: event.timeStamp, moved: false };
    },
    { signal },
  );
  root.addEventListener("pointermove", (event) => move(event, false), { signal });
  for (const end of ["pointerup", "pointercancel"] as const) {
    root.addEventListener(
      end,
      (event) => {
        move(event, true);
        start = undefined;
      },
      { signal },
    );
  }
}
