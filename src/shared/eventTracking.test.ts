// @vitest-environment jsdom
import { html, render } from "lit-html";
import { afterEach, expect, test, vi } from "vitest";
import { mintReport } from "../extensions/reports/mintReport";
import { editField } from "../partials/field";
import { local } from "../runtime/store";
import { setOptions, setSplunkTracking } from "./eventTracking";

// The tracked section is looked up in the whole document, so one left over from an earlier test
// could be taken for the screen.
afterEach(() => {
  document.body.replaceChildren();
  vi.restoreAllMocks();
  vi.useRealTimers();
});

/**
 * Must run before `setSplunkTracking`, which looks for the section once, when it is called. The
 * section is both the tracked content and the container that names the event. The log is replaced
 * so that a test can search what was written to it.
 */
function show(content: unknown) {
  const logEvent = vi.spyOn(mintReport, "logEvent").mockImplementation(() => {});
  const log = vi.spyOn(console, "log").mockImplementation(() => {});
  const root = document.body.appendChild(document.createElement("div"));
  render(
    html`<section data-splunk-event="Screen" data-splunk-tracking="viewVisible">${content}</section>`,
    root,
  );
  const tap = () => root.querySelector<HTMLElement>("[data-splunk]")?.click();
  return { root, logEvent, log, tap };
}

test.each([false, true])("a password is never scraped (shown: %s)", (isRevealed) => {
  const { logEvent, log, tap } = show(html`
    <button data-splunk="sendEvent" data-splunk-scrape-ids="secret|key|name|missing"></button>
    ${editField({ id: "secret", name: "secret", label: "", kind: "password", value: "hunter2", isRevealed })}
    ${editField({ id: "key", name: "key", label: "", value: "hunter2", isGuarded: true })}
    ${editField({ id: "name", name: "name", label: "", value: "Maya" })}
  `);
  setSplunkTracking();
  tap();
  // A password, a guarded field and an id that does not exist all give an empty text. Only the
  // plain field gives its value.
  expect(logEvent.mock.calls).toEqual([
    ["Screen", { scrape_secret: "", scrape_key: "", scrape_name: "Maya", scrape_missing: "" }],
  ]);
  // The data is also written to the console, where the password must not appear either.
  expect(JSON.stringify(log.mock.calls)).not.toContain("hunter2");
});

test("a screen without a tracked section is scraped within the event's container", () => {
  const { root, logEvent, tap } = show(
    html`<button data-splunk="sendEvent" data-splunk-scrape-ids="count"><b id="count">7</b></button>`,
  );
  // With this attribute gone there is no tracked content, and the ids are looked up in the
  // container instead.
  root.firstElementChild?.removeAttribute("data-splunk-tracking");
  setSplunkTracking();
  tap();
  expect(logEvent).toHaveBeenCalledWith("Screen", { scrape_count: "7" });
});

// The list is split at the bar without trimming, so codes with spaces around them match no known
// code.
test.each(["", "sendEvent | viewVisible"])("the codes %j send nothing", (codes) => {
  const { logEvent, tap } = show(html`<button data-splunk=${codes}></button>`);
  setSplunkTracking();
  tap();
  expect(logEvent).not.toHaveBeenCalled();
});

test("measurements reach the storage only while debugging", () => {
  show(html`<p>Short</p>`);
  setSplunkTracking();
  expect(local.get("maxViewVisible")).toBeFalsy();
  // Switching on measures at once and stores the values as text. jsdom has no layout, so both
  // heights are 0, which counts as not scrollable and fully visible.
  setOptions({ isDebug: true });
  // The flag belongs to the module and would otherwise stay on for the next test.
  setOptions({ isDebug: false });
  expect([local.get("maxViewVisible"), local.get("isViewScrollable")]).toEqual(["100", "false"]);
});

test("the lowest point reached counts, also after scrolling back up", () => {
  vi.useFakeTimers();
  const { root, logEvent, tap } = show(html`
    ${["first", "second", "third"].map((label) => html`<h2 data-splunk-anchor=${label}></h2>`)}
    <input type="checkbox" data-splunk="sendEvent|viewVisible" data-splunk-action="ToggleOnOff" />
  `);
  const content = root.firstElementChild as HTMLElement;
  // Stands in for the layout that jsdom lacks. At the top, 600 + 150 of 3000 pixels count as seen,
  // which is 25%.
  Object.defineProperties(content, { scrollHeight: { value: 3000 }, clientHeight: { value: 600 } });
  for (const [index, anchor] of root.querySelectorAll("h2").entries()) {
    Object.defineProperty(anchor, "offsetTop", { value: index * 1000 });
  }
  setSplunkTracking();
  const scrollTo = (scrollTop: number) =>
    Object.assign(content, { scrollTop }).dispatchEvent(new Event("scroll"));
  // Measured at once, and it starts the throttle of 250 ms. The next scroll falls within that time
  // and is only noted.
  scrollTo(100);
  scrollTo(750);
  // Lets the noted scroll be measured: 750 + 600 + 150 = 1500 of 3000 pixels, or 50%. The second
  // anchor counts, as 1000 + 150 is below 1350, but the third at 2150 does not.
  vi.advanceTimersByTime(500);
  // Measures 25% again, which must lower neither the share nor the anchor.
  scrollTo(0);
  // A checkbox changes its state before click listeners run, so the event already reports "On".
  tap();
  expect(logEvent).toHaveBeenCalledWith("Screen", {
    userAction: "ToggleOnOff",
    lastAnchorPoint: "second",
    viewData: { maxVisible: "50%", isScrollable: true },
    updatedToggleState: "On",
  });
});
