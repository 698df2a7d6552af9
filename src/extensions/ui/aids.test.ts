/*
 * Checks the touch and scroll helpers of the screens by sending them hand-made DOM events and
 * reading back styles, scroll positions and calls. Time is faked, so a test moves the clock itself
 * and can check the last millisecond before something happens. Elements are made anew for the
 * tests, but some helpers and the settings for screen and system are shared; a test that changes
 * such a setting puts it back at its end.
 */
import { afterEach, beforeEach, describe, expect, test, vi } from "vitest";
import { device } from "../../runtime/device";
import { shown } from "../../runtime/screens";
import { HeaderShrink } from "./headerShrink";
import { HorizontalScrolling } from "./horizontalScrolling";
import { PullToRefresh } from "./pullToRefresh";
import { Refresh } from "./refresh";
import type { RefreshSettings } from "./refreshMachine";

beforeEach(() => void vi.useFakeTimers());
afterEach(() => document.body.replaceChildren());

/**
 * A promise whose ends are held outside, so that a test decides when a refresh succeeds or fails.
 */
function pending<Answer = void>() {
  let resolve!: (answer: Answer) => void;
  let reject!: (error: unknown) => void;
  const promise = new Promise<Answer>((...ends) => {
    [resolve, reject] = ends;
  });
  return { promise, resolve, reject };
}

describe("pulling down", () => {
  const pullToRefresh = new PullToRefresh();
  let content: HTMLElement;
  let refreshed: ReturnType<typeof pending<void>>;
  // Reads `refreshed` when called, so it returns the promise that was made for the current test.
  const onRefresh = vi.fn(() => refreshed.promise);

  beforeEach(() => {
    onRefresh.mockClear();
    refreshed = pending();
    content = document.createElement("section");
    document.body.append(content);
    pullToRefresh.init({ content, onRefresh });
  });

  // A plain event has no `touches`, so the list is attached by hand.
  const touch = (type: string, clientY?: number) =>
    content.dispatchEvent(Object.assign(new Event(type), { touches: [{ clientY }] }));
  // Starts at the first position and moves through the list, but doesn't lift the finger: a test
  // that wants the release sends `touchend` itself.
  const pull = (...ys: number[]) => {
    touch("touchstart", ys[0]);
    for (const y of ys) touch("touchmove", y);
    return content.style.transform;
  };

  // From 100 to 190 is a pull of 90, shown as 50, the limit, and released there it refreshes. From
  // 100 to 149 is 49: the content follows all the way, but nothing is refreshed.
  test.each([
    ["far enough", [100, 130, 190], "translateY(50px)", 1],
    ["too short", [100, 130, 149], "translateY(49px)", 0],
    ["upwards", [100, 60], "", 0],
  ])("%s", (_, ys, transform, calls) => {
    expect(pull(...ys)).toBe(transform);
    touch("touchend");
    expect(onRefresh).toHaveBeenCalledTimes(calls);
  });

  test("the content waits for the refresh, also for one that fails, and comes back", async () => {
    pull(0, 80);
    touch("touchend");
    await vi.advanceTimersByTimeAsync(3000);
    // Three seconds on, the content still rests at 50, and a new pull of 10 doesn't move it while
    // the refresh is pending.
    expect(pull(0, 10)).toBe("translateY(50px)");
    refreshed.reject(new Error("no answer"));
    await vi.advanceTimersByTimeAsync(400);
    expect(content.style.transform).toBe("");
    expect(document.querySelector(".refreshing, .gliding")).toBeNull();
  });

  test("a pull ends although the touched row was removed meanwhile", () => {
    const row = content.appendChild(document.createElement("p"));
    row.dispatchEvent(
      Object.assign(new Event("touchstart", { bubbles: true }), { touches: [{ clientY: 0 }] }),
    );
    touch("touchmove", 30);
    row.remove();
    // The row has left the document, so its event no longer bubbles to the content. The pull can
    // end only if the release is noticed at the row itself.
    row.dispatchEvent(new Event("touchend", { bubbles: true }));
    expect(content.style.transform).toBe("");
  });

  test("a list that is scrolled, or was a moment ago, is not pulled", () => {
    content.scrollTop = 30;
    pull(0, 20);
    content.scrollTop = 0;
    // The touch began in a scrolled list. Reaching the top midway doesn't turn it into a pull.
    touch("touchmove", 100);
    expect(content.style.transform).toBe("");
    touch("touchend");
    content.dispatchEvent(new Event("scroll"));
    expect(pull(0, 60)).toBe("");
    touch("touchend");
    // A pull right after a scroll event is ignored; 51 milliseconds later the same one works.
    vi.advanceTimersByTime(51);
    expect(pull(0, 60)).toBe("translateY(50px)");
  });

  test("it can be switched off, and on again only on its own screen", () => {
    // The setup has already switched it on, so a second call must not add another pull area.
    pullToRefresh.enable();
    expect(document.querySelectorAll(".pullArea").length).toBe(1);
    pullToRefresh.disable();
    expect([pull(0, 60), document.querySelector(".pullArea")]).toEqual(["", null]);
    shown.path = "vantrel_wireless";
    pullToRefresh.enable();
    expect(document.querySelector(".pullArea")).toBeNull();
    // The path is shared by the tests of this module, so it is put back.
    shown.path = "";
  });
});

describe("the refresh button", () => {
  const view = { el: document.createElement("div") };
  const onComplete = vi.fn();
  const onError = vi.fn();
  const method = vi.fn(async () => "answer");
  let id = 0;

  const tap = async () => {
    // Half a second passes before the click, which the timings in the tests below have to include.
    // Advancing by 0 afterwards lets the promises settle.
    vi.advanceTimersByTime(500);
    view.el.querySelector<HTMLElement>("button")?.click();
    await vi.advanceTimersByTimeAsync(0);
  };
  // A new id for each start keeps the tests apart; passing the same id twice makes two instances
  // share one refresh.
  const start = (refreshConfig: RefreshSettings, refreshID = `${++id}`) => {
    view.el.replaceChildren(Object.assign(document.createElement("button"), { className: "refreshBtn" }));
    const refresh = new Refresh();
    refresh.init({ view, refreshID, refreshConfig, onComplete, onError });
    return refresh;
  };

  beforeEach(() => {
    for (const mock of [onComplete, onError, method]) mock.mockClear();
  });

  test("runs its steps with the pause between them, which a tap cuts short", async () => {
    const send = [{ method }, { method }, { method }];
    const refresh = start({ send, nextSendTimeout: 5000 });
    await tap();
    expect([method.mock.calls.length, refresh.isAnimating]).toEqual([1, true]);
    // With the 500 milliseconds that the next tap lets pass, 4999 of the 5000 are over at its
    // click. The second step is therefore started by the tap and not by the timer.
    await vi.advanceTimersByTimeAsync(4499);
    expect(method).toHaveBeenCalledTimes(1);
    await tap();
    expect(method).toHaveBeenCalledTimes(2);
    await vi.advanceTimersByTimeAsync(5000);
    expect([onComplete.mock.calls.length, refresh.isAnimating]).toEqual([1, false]);
    expect(onComplete.mock.calls[0]?.[0].send[2].resp).toBe("answer");
  });

  test("tries a failing step four times, and four times again at the next refresh", async () => {
    method.mockRejectedValue(new Error("no answer"));
    start({ send: [{ method }] });
    for (const round of [1, 2]) {
      await tap();
      await vi.advanceTimersByTimeAsync(14_999);
      // In the first round three tries have been made after 14,999 milliseconds, and the fourth
      // comes with the next one, together with the error. The second round goes from 7 to 8 calls:
      // the count of tries starts afresh.
      expect([method.mock.calls.length, onError.mock.calls.length]).toEqual([4 * round - 1, round - 1]);
      await vi.advanceTimersByTimeAsync(1);
      expect([method.mock.calls.length, onError.mock.calls.length]).toEqual([4 * round, round]);
    }
    method.mockResolvedValue("answer");
    await tap();
    // The error of the earlier rounds must not cling to a refresh that succeeds.
    expect(onComplete.mock.calls[0]?.[0].error).toBeUndefined();
  });

  test("goes on until the awaited answer has come", async () => {
    let count = 0;
    start({ send: [{ method: async () => ++count, testCondition: (answer) => answer === 3 }] });
    await tap();
    await vi.advanceTimersByTimeAsync(10_000);
    // The answers 1 and 2 don't meet the condition and lead to another try, but they aren't
    // reported as errors.
    expect([count, onComplete.mock.calls.length, onError.mock.calls.length]).toEqual([3, 1, 0]);
  });

  test("a screen that comes back finds its refresh under way, and starts no second one", async () => {
    const refreshed = pending<string>();
    method.mockReturnValueOnce(refreshed.promise);
    start({ send: [{ method }] }, "shared");
    await tap();
    // A new instance with the same id, as when the user returns to the screen. It shows the
    // running refresh, and a tap on its button calls nothing.
    const later = start({ send: [{ method }] }, "shared");
    expect(later.isAnimating).toBe(true);
    await tap();
    expect(method).toHaveBeenCalledOnce();
    refreshed.resolve("answer");
    await vi.advanceTimersByTimeAsync(0);
    expect([later.isAnimating, onComplete.mock.calls.length]).toEqual([false, 1]);
  });
});

test("a tall header keeps its smallest height, and the content its place", () => {
  const el = document.createElement("div");
  const content = Object.assign(document.createElement("section"), { className: "content" });
  const header = Object.assign(document.createElement("div"), { className: "topHeader" });
  const image = Object.assign(document.createElement("div"), { className: "iconContent" });
  // Pinned to 500, so that the expected heights don't depend on layout.
  Object.defineProperty(header, "offsetHeight", { value: 500 });
  header.append(image);
  content.append(header);
  el.append(content);
  const shrink = new HeaderShrink({ el });
  const at = (scrollTop: number) => {
    content.scrollTop = scrollTop;
    content.dispatchEvent(new Event("scroll"));
    return [header.style.height, header.style.marginBottom, image.classList.contains("fadeHide")];
  };
  // Height and margin add up to 500 throughout, which keeps the content in place: 470 + 30, then
  // 469 + 31. The image fades only beyond 30. At 900 the height stops at 200, and the margin takes
  // the other 300.
  expect(at(30)).toEqual(["470px", "30px", false]);
  expect(at(31)).toEqual(["469px", "31px", true]);
  expect(at(900)).toEqual(["200px", "300px", true]);
  shrink.off();
  // After `off` scrolling has no effect, and the last sizes stay.
  expect(at(0)).toEqual(["200px", "300px", true]);
});

describe("sideways", () => {
  const scrolling = new HorizontalScrolling();
  let el: HTMLElement;
  beforeEach(() => {
    el = document.createElement("div");
    el.scrollLeft = 1000;
    scrolling.init({ $el: el });
  });

  const pointer = (type: string, clientX: number, timeStamp: number) => {
    const event = Object.assign(new Event(type), { clientX, clientY: 0 });
    // `timeStamp` has only a getter on events, so assigning it would throw; it is defined on the
    // event itself.
    Object.defineProperty(event, "timeStamp", { value: timeStamp });
    el.dispatchEvent(event);
  };
  /** A pan by that distance in that time, and where the element rests after it. */
  const pan = (distance: number, time: number) => {
    pointer("pointerdown", 0, 0);
    pointer("pointermove", distance / 2, time / 2);
    pointer("pointermove", distance, time);
    pointer("pointerup", distance, time);
    // Long enough for a fling to run out before the position is read.
    vi.advanceTimersByTime(5000);
    return Math.round(el.scrollLeft);
  };

  // For 200 pixels in 143 milliseconds, the pan itself moves the element by 100 and the fling by
  // 300: 1000 - 100 - 300 = 600. The second pan adds only its own 100 and ends at 500, because it
  // doesn't fling. The slow pan in the last row never flings.
  test.each([
    // Pixels, milliseconds, and the fling: the whole pan once more, and what its speed adds.
    [200, 143, 200 + 100],
    [-150, 58, -(150 + 600)],
    [100, 400, 0],
  ])("%i px in %i ms fling on by %i px, every other time", (distance, time, fling) => {
    const panned = distance / 2;
    expect(pan(distance, time)).toBe(1000 - panned - fling);
    expect(pan(distance, time)).toBe(1000 - 2 * panned - fling);
  });

  test("on iOS nothing flings", () => {
    device.os = "ios";
    // Only the pan's own 100 pixels count, though the speed would be enough for a fling elsewhere.
    expect(pan(200, 100)).toBe(900);
    device.os = "web";
  });
});
