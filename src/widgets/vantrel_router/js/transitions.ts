/*
 * Changes one screen for another: opens the new one at once, slides it in where motion is wanted,
 * and closes the old one when the slide is over. run sets both screens up and leaves the rest to a
 * closure kept in #finish, which is called by a timer or, if the next run comes sooner, by that
 * run. A popup takes a shorter path and leaves the screen beneath it open until a later run. The
 * tap blocker and the delayed tracking are module state, shared by all instances.
 */
import { globalEvent } from "../../../runtime/globalEvent";
import { Lazy } from "../../../runtime/lazy";
import type { Direction, NavigationOptions, ViewEntry } from "../../../runtime/screens";

const duration = 300;
const blockTime = 400;
const curves = { out: "cubic-bezier(0, 0.55, 0.45, 1)", in: "cubic-bezier(0.55, 0, 1, 0.45)" };

interface Move {
  element: HTMLElement;
  from: string;
  to: string;
}

/** Slides the next screen in and the last one out. One move at a time: the next one ends the one before. */
export class Transitions {
  #finish: (() => void) | undefined;
  /** The screen that stays open beneath a popup */
  #beneath: ViewEntry | undefined;
  /** The control with which each screen was left */
  readonly #left = new WeakMap<HTMLElement, HTMLElement>();

  /** `isBack`: reached with the back key. */
  run(next: ViewEntry, last: ViewEntry, options: NavigationOptions, isBack: boolean): void {
    const incoming = next.view;
    const outgoing = last.view;
    if (!incoming || !outgoing) return;
    // Must come before anything is set on the new screens. After a quick step back the incoming
    // screen is the one the unfinished slide is about to hide and close, and doing that later
    // would shut the screen just opened.
    this.#finish?.();

    const isVertical = Boolean(incoming.pageTransition || outgoing.pageTransition);
    // A sheet moves vertically even on the way back, so it does not count as a back slide. The
    // focus goes by isBack itself and still returns to the control.
    incoming.fromBackButton = isBack && !isVertical;
    const direction = directionOf(next, last, incoming.fromBackButton);
    // A direction holds for one move. It has been read above and would otherwise steer the next
    // one too.
    next.transitionDirection = undefined;
    incoming.transitionDirection = undefined;
    next.sandbox.mintReport.logView(next.path, {
      previousView: last.path,
      navFromBackButton: String(incoming.fromBackButton),
    });

    // Read before the screen turns inert, because an inert element loses the focus.
    const control = outgoing.el.querySelector<HTMLElement>("a:focus, button:focus");
    if (control) this.#left.set(outgoing.el, control);
    incoming.el.hidden = false;
    incoming.el.inert = false;
    outgoing.el.inert = true;
    block();
    incoming.open();
    // The last screen stays visible but inert beneath the popup, and no closing is scheduled for
    // it.
    if (next.viewType === "internalPopup") {
      this.#beneath = last;
      return;
    }
    // Leaving a popup for a third screen also closes the one beneath. On a return to that one it
    // stays, as it has just been opened again.
    if (this.#beneath && this.#beneath !== next) leave(this.#beneath);
    this.#beneath = undefined;

    const time =
      next.transitionTime ??
      incoming.transitionTime ??
      last.transitionTime ??
      outgoing.transitionTime ??
      (options.removeTransition ? 0 : duration);
    // A popup goes without a slide, and so does everything when the system asks for reduced
    // motion.
    const isAnimated = time > 0 && last.viewType !== "internalPopup" && !prefersStillness();
    const moves = isAnimated ? movesOf(direction, incoming.el, outgoing.el) : [];
    const animations = moves.map(({ element, from, to }) =>
      element.animate?.([{ transform: from }, { transform: to }], {
        duration: time,
        easing: direction === "slideDown" ? curves.in : curves.out,
        fill: "both",
      }),
    );
    // What slides up or down passes over the other screen, whichever was made first.
    const [only] = moves.length === 1 ? moves : [];
    only?.element.classList.add("above");

    // The old screen is hidden before the animations are cancelled: their fill holds it out of
    // view, and without it the screen would jump back into place for a moment.
    const end = () => {
      clearTimeout(timer);
      this.#finish = undefined;
      this.#moveFocus(incoming.el, outgoing.el, isBack);
      outgoing.el.hidden = true;
      only?.element.classList.remove("above");
      for (const animation of animations) animation?.cancel();
      incoming.afterTransition?.();
      incoming.fixTextFontSizes?.();
      outgoing.close();
      trackSoon();
    };
    // delayTransition keeps the old screen for 300 ms without any motion, but has no effect on an
    // animated change.
    const wait = isAnimated ? time : options.delayTransition ? duration : 0;
    const timer = setTimeout(end, wait);
    this.#finish = end;
    // Without a wait the change is complete when run returns. end clears the timer just set, so it
    // does not run twice.
    if (wait === 0) end();
  }

  /**
   * The screen that leaves takes the focus with it. Whoever listens to the app goes on at the new one's title, or after
   * a step back at the control that led away.
   */
  #moveFocus(page: HTMLElement, last: HTMLElement, isBack: boolean): void {
    const { activeElement, body } = document;
    // A wait that is still up would give the focus back to the last screen.
    const dialog = activeElement?.closest<HTMLElement>("dialog[open]");
    // Tries again once the dialog has closed, with the dialog in the place of the last screen.
    if (dialog) globalEvent.once("dialog:closed", () => this.#moveFocus(page, dialog, isBack));
    // A focus that already sits elsewhere, for example in the new screen, is left alone.
    if (dialog || (activeElement !== body && !last.contains(activeElement))) return;
    const title = page.querySelector<HTMLElement>("h1:not([aria-hidden])");
    // A heading takes the focus from a script only with a tabIndex; -1 keeps it out of the tab
    // order.
    if (title) title.tabIndex = -1;
    const control = isBack ? this.#left.get(page) : undefined;
    (control?.isConnected ? control : title)?.focus({ preventScroll: true });
  }
}

function leave({ view }: ViewEntry): void {
  if (!view) return;
  view.el.hidden = true;
  view.close();
}

const prefersStillness = () => window.matchMedia?.("(prefers-reduced-motion: reduce)").matches ?? false;

/**
 * A sheet coming in wins over one going out, and both win over the back key and any direction set
 * on the entry or view.
 */
function directionOf(next: ViewEntry, last: ViewEntry, isBack: boolean): Direction {
  if (next.view?.pageTransition) return "slideUp";
  if (last.view?.pageTransition) return "slideDown";
  if (isBack) return "right";
  return next.transitionDirection ?? next.view?.transitionDirection ?? "left";
}

const at = (axis: "X" | "Y", percent: number) => `translate${axis}(${percent}%)`;

function movesOf(direction: Direction, incoming: HTMLElement, outgoing: HTMLElement): Move[] {
  if (direction === "slideUp") return [{ element: incoming, from: at("Y", 100), to: at("Y", 0) }];
  if (direction === "slideDown") return [{ element: outgoing, from: at("Y", 0), to: at("Y", 100) }];
  const isRightToLeft = document.documentElement.classList.contains("rightToLeft");
  // "left" gives 100, so the new screen comes from the right and the old one goes to -100. With
  // the rightToLeft class the same direction gives -100, and "right" swaps both cases.
  const start = (direction === "left") === isRightToLeft ? -100 : 100;
  return [
    { element: incoming, from: at("X", start), to: at("X", 0) },
    { element: outgoing, from: at("X", 0), to: at("X", -start) },
  ];
}

const eventTracking = new Lazy(() => import("../../../shared/eventTracking"));
const trackingDelay = 500;
let trackingTimer: ReturnType<typeof setTimeout> | undefined;

function trackSoon(): void {
  // Screens that follow each other within 500 ms lead to one call, after the last of them.
  clearTimeout(trackingTimer);
  trackingTimer = setTimeout(() => eventTracking.run((body) => body.setSplunkTracking()), trackingDelay);
}

let blocker: HTMLElement | undefined;
let unblock: ReturnType<typeof setTimeout> | undefined;

/** Taps wait until the screen stands. */
export function block(time = blockTime): void {
  if (!blocker) {
    blocker = document.createElement("div");
    blocker.className = "blocker";
  }
  // Appending an element that is already there moves it to the end of the body, so one blocker is
  // enough. The time starts afresh: calls at 0 and 250 ms block until 650.
  document.body.append(blocker);
  clearTimeout(unblock);
  unblock = setTimeout(() => blocker?.remove(), time);
}
