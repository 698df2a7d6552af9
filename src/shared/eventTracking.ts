import { msToReadableTime } from "../corvex-lib/corvex-util/time";
import { mintReport } from "../extensions/reports/mintReport";
import { local } from "../runtime/store";

/** Pixels of spacing and footer below a screen's content */
const scrollBottomOffset = 150;
const allViewVisible = 100;
const throttleTime = 250;

let isDebug = false;

/** With `isDebug` every measurement is copied into local storage, where the web view's inspector shows it. */
export function setOptions(options: { isDebug: boolean }): void {
  isDebug = options.isDebug;
  if (!isDebug) return;
  console.log("[EventTrack] Debug on");
  tracking?.measure();
}

const pieces = (list = ""): string[] => list.split("|").filter(Boolean);
const tracks = (element: HTMLElement | null | undefined, code: string): boolean =>
  element?.dataset["splunkTracking"]?.includes(code) ?? false;

/** What is known of the screen on display: since when it is shown, and how far it was read. */
class ScreenTracking {
  readonly content = [...document.querySelectorAll<HTMLElement>("[data-splunk-tracking]")].find(
    (element) => !element.closest("[hidden]"),
  );
  readonly startMs = document.querySelector('[data-splunk-event][data-splunk-tracking*="timeSpent"]')
    ? Date.now()
    : undefined;
  maxViewVisible = 0;
  isViewScrollable: boolean | null = null;
  lastAnchorPoint: string | undefined;
  #lastAnchorPointIdx = -1;
  #throttle: ReturnType<typeof setTimeout> | undefined;
  #hasScrolled = false;

  constructor() {
    this.measure();
    if (tracks(this.content, "viewVisible"))
      this.content?.addEventListener("scroll", this.#onScroll, { passive: true });
  }

  stop(): void {
    clearTimeout(this.#throttle);
    this.content?.removeEventListener("scroll", this.#onScroll);
  }

  /** Content that came after the first measurement was not part of it. */
  measure(): void {
    this.#measureContent();
    if (isDebug) this.#mirror();
  }

  #mirror(): void {
    const state = {
      maxViewVisible: this.maxViewVisible,
      isViewScrollable: this.isViewScrollable,
      splunkAnchorPoint: this.lastAnchorPoint,
      splunkAnchorPointIdx: this.#lastAnchorPointIdx,
      trackingStartMs: this.startMs,
    };
    for (const [key, value] of Object.entries(state)) local.set(key, String(value));
  }

  #measureContent(): void {
    if (!this.content) return;
    const { scrollHeight, clientHeight, scrollTop } = this.content;
    const isScrollable = scrollHeight > clientHeight;
    if (isScrollable && this.isViewScrollable === false) this.maxViewVisible = 0;
    this.isViewScrollable = isScrollable;
    if (!isScrollable) {
      this.maxViewVisible = allViewVisible;
      return;
    }
    const { top } = this.content.getBoundingClientRect();
    const scrollBottom = scrollTop + clientHeight + scrollBottomOffset;
    const share = Math.min(Math.round(((scrollBottom - top) / scrollHeight) * 100), allViewVisible);
    this.maxViewVisible = Math.max(this.maxViewVisible, share);

    const anchors = [...this.content.querySelectorAll<HTMLElement>("[data-splunk-anchor]")];
    const lowest = anchors.findLastIndex(
      ({ offsetTop }) => offsetTop + top + scrollBottomOffset < scrollBottom - scrollBottomOffset,
    );
    if (lowest <= this.#lastAnchorPointIdx) return;
    this.#lastAnchorPointIdx = lowest;
    this.lastAnchorPoint = anchors[lowest]?.dataset["splunkAnchor"];
  }

  /** The first scroll of a burst is measured at once, the last one when the throttle time is over. */
  readonly #onScroll = (): void => {
    this.#hasScrolled = this.#throttle !== undefined;
    if (this.#hasScrolled) return;
    this.measure();
    this.#throttle = setTimeout(() => {
      this.#throttle = undefined;
      if (this.#hasScrolled) this.#onScroll();
    }, throttleTime);
  };
}

let tracking: ScreenTracking | undefined;

/**
 * Starts over for the screen on display. Screens and dialogs declare what is tracked in `data-splunk` attributes;
 * one listener serves them all, also the elements that are drawn later.
 */
export function setSplunkTracking(): void {
  tracking?.stop();
  tracking = new ScreenTracking();
  // In the capture phase, before the tap's own handler leaves the screen.
  document.addEventListener("click", tapSplunkEvent, true);
}

function tapSplunkEvent({ target }: Event): void {
  const tapped = (target as Element).closest?.<HTMLElement>("[data-splunk]");
  if (!tapped || !tracking) return;
  const container = tapped.parentElement?.closest<HTMLElement>("[data-splunk-event]");
  const name = container?.dataset["splunkEvent"];
  const codes = pieces(tapped.dataset["splunk"]);
  for (const code of codes.filter((code) => !["sendEvent", "viewVisible"].includes(code))) {
    console.log("[EventTrack] tapSplunkEvent - Unknown data-splunk code", code);
  }
  const isSent = codes.includes("sendEvent");
  const data = dataOf(tracking, tapped, container, codes);
  const entry = "[EventTrack] tapEvent (splunkEvent, splunkData, sendEvent, extraData)";
  console.log(entry, name, codes, isSent, JSON.stringify(data, null, 2));
  if (isSent && name) mintReport.logEvent(name, data);
}

function dataOf(
  screen: ScreenTracking,
  tapped: HTMLElement,
  container: HTMLElement | null | undefined,
  codes: readonly string[],
): Record<string, unknown> {
  if (tracks(screen.content, "viewVisible")) screen.measure();
  const { content, startMs, lastAnchorPoint } = screen;
  const { splunkAction: userAction, splunkScrapeIds } = tapped.dataset;
  const anchorPoint =
    tapped.parentElement?.closest<HTMLElement>("[data-splunk-anchor]")?.dataset["splunkAnchor"];
  const wantsTime = tracks(content, "timeSpent") || tracks(container, "timeSpent");
  const scraped = pieces(splunkScrapeIds).map((id) => [`scrape_${id}`, textOf(content ?? container, id)]);
  return {
    ...(userAction !== undefined && { userAction }),
    ...(lastAnchorPoint === undefined ? anchorPoint !== undefined && { anchorPoint } : { lastAnchorPoint }),
    ...(wantsTime &&
      startMs !== undefined && { timeSpentBeforeAction: msToReadableTime(Date.now() - startMs) }),
    ...(codes.includes("viewVisible") && {
      viewData: { maxVisible: `${screen.maxViewVisible}%`, isScrollable: screen.isViewScrollable },
    }),
    ...Object.fromEntries(scraped),
    ...(userAction === "ToggleOnOff" && {
      updatedToggleState: tapped.matches(".enabled, :checked") ? "On" : "Off",
    }),
  };
}

/** A password field keeps its class while its text is shown. Wi-Fi keys stand in guarded text fields. */
function textOf(content: HTMLElement | null | undefined, id: string): string {
  const element = [...(content?.querySelectorAll("[id]") ?? [])].find((candidate) => candidate.id === id);
  if (!element || element.matches('.password, .guarded, [type="password"]')) return "";
  return element instanceof HTMLInputElement ? element.value : (element.textContent ?? "");
}
