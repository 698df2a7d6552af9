/*
 * Hands failures to a new error handler within signed-in models, and checks what follows: which
 * reactions are called, whether the `errorHandler` event goes out, what the iOS host is told and
 * what the screen shows. The models and the event count are made anew before each test, so nothing
 * carries over. `receive` sends one failure through a handler and returns it, and `reactions` then
 * names what was set off.
 */
import { html, render } from "lit-html";
import { beforeEach, describe, expect, it, vi } from "vitest";
import { type SignedInModels, signedInModels } from "../../../testing/signedInModels";
import { markupText } from "../../runtime/text/translate";
import type { ErrorHandler, ErrorSource, FailureResponse } from "./errorHandler";

let home: SignedInModels;
/**
 * Counts the events apart from the reactions, since a failure can be announced without anything
 * being done about it.
 */
let told: number;
beforeEach(async () => {
  home = await signedInModels();
  told = 0;
  home.sandbox.globalEvent.on("errorHandler", () => {
    told++;
  });
});

function receive(fields: FailureResponse, source?: ErrorSource, url = "", method = "GET"): ErrorHandler {
  const handler = new home.sandbox.ErrorHandler(source ? { source } : {});
  // "refused" comes first, so a case that names its own kind replaces it.
  handler.receive({ kind: "refused", ...fields }, undefined, { url, method });
  return handler;
}

/**
 * Names come in the order of `home.reactions`, not of the calls, and a reaction called twice is
 * listed once.
 */
const reactions = () =>
  Object.entries(home.reactions)
    .filter(([, reaction]) => reaction.mock.calls.length > 0)
    .map(([name]) => name);

describe("the kind of a failure decides", () => {
  // Some rows fit two kinds, and the order of the kinds settles them. A lost session with status
  // 500 would also count as "wan", but "session" is tried first.
  it.each<[string, FailureResponse, string[]]>([
    ["a lost session", { result: "_ErrorUnknownSession", status: 500 }, ["failUnknownSession"]],
    ["a server error", { result: "_ErrorUnexpected", status: 500 }, ["checkConnection"]],
    ["no answer", { result: "_ErrorUnexpected", error: "timeout" }, ["checkConnection"]],
    ["a name in two lists", { error: "The host could not be resolved" }, ["checkConnection"]],
    ["an unknown way of being lost", { kind: "lost", error: "who knows" }, ["checkConnection"]],
    ["a cloud out of order", { error: "Request failed: service unavailable (503)" }, ["checkConnection"]],
    ["a refused password", { result: "_ErrorUnauthorized" }, ["failUnknownSession"]],
    ["a sign-in without end", { statusText: "APP_TIMEOUT" }, ["failureToCommunicate"]],
    ["anything else", { result: "ErrorRulesOverlap" }, ["openConnectivityPopup"]],
    ["broken settings of one model", { result: "Error", error: 'a "nil" value' }, []],
    ["an interruption of our own", { kind: "interrupted", error: "timeout" }, []],
  ])("%s", (_what, failure, expected) => {
    receive(failure);
    expect(reactions()).toEqual(expected);
    expect(told).toBe(1);
  });

  it("and a save that fails on broken settings says so", () => {
    // Reads with broken settings stay silent in the table above, where the method is GET.
    receive({ result: "_ErrorUnexpected", error: "bad argument #1" }, undefined, "", "POST");
    expect(reactions()).toEqual(["openConnectivityPopup"]);
  });

  it("and a setup deals with it itself", () => {
    Object.assign(home.sandbox.connectivity!, { isSetup: true });
    for (const failure of [
      { error: "timeout" },
      { statusText: "APP_TIMEOUT" },
      { result: "ErrorRulesOverlap" },
    ]) {
      receive(failure);
    }
    expect(reactions()).toEqual([]);
  });

  it("but refused passwords are a reason to ask once in 50 seconds", () => {
    // The first refusal asks, the one at 10 seconds is too early, and the one at exactly 50 counts
    // again: two calls.
    for (const seconds of [0, 10, 50]) {
      vi.setSystemTime(new Date(2026, 9, 2, 12, 0, seconds));
      receive({ result: "_ErrorUnauthorized" });
    }
    expect(home.reactions.failUnknownSession).toHaveBeenCalledTimes(2);
  });
});

describe("nothing is said", () => {
  it.each([
    ["of a harmless request", { result: "ErrorUnexpected" }, "/core/GetDeviceInfo"],
    [
      "of a change that cut the phone off",
      { result: "failed_to_reconnect_to_router" },
      "/router/SetLANSettings",
    ],
  ])("%s", (_what, failure, url) => {
    const { errors } = receive(failure, undefined, url);
    expect(told).toBe(0);
    expect(reactions()).toEqual([]);
    // The handler still keeps the error for its caller, although nobody is told.
    expect(errors).toHaveLength(1);
  });

  it("during an interruption", () => {
    Object.assign(home.sandbox.connectivity!, { isInterrupted: true });
    receive({ result: "ErrorRulesOverlap" });
    expect([told, reactions()]).toEqual([1, []]);
    // The same failure now has its effect, so the flag is read when a failure comes in.
    Object.assign(home.sandbox.connectivity!, { isInterrupted: false });
    receive({ result: "ErrorRulesOverlap" });
    expect(reactions()).toEqual(["openConnectivityPopup"]);
  });
});

it("the host learns of each list that a text is in", () => {
  const records: unknown[] = [];
  window.Bridge = { receiveWebViewData: (record: unknown) => records.push(record) } as never;
  receive({ error: "The host could not be resolved" });
  // The order follows the kinds: "wan", which this host calls "network", stands before
  // "reachability".
  expect(records).toMatchObject([{ type: "error", key: "network" }, { key: "reachability" }]);
  records.length = 0;
  // As a pattern, the brackets in this text only group, so it does not match itself and gives no
  // record. The app's own classification also compares the plain texts, and still finds "cloud".
  receive({ error: "Request failed: service unavailable (503)" });
  expect(records).toEqual([]);
});

describe("a message of the source's own", () => {
  function screenWith(errorHandlerConfig: ErrorSource["errorHandlerConfig"]) {
    const el = document.createElement("div");
    render(html`<section class="content"><form class="form"></form></section>`, el);
    return { el, onError: vi.fn(), ...(errorHandlerConfig && { errorHandlerConfig }) };
  }

  it("stands beside its part of the screen until the next attempt, whatever a name in it says", () => {
    const screen = screenWith({
      timeout: {
        element: ".form",
        attach: "before",
        message: markupText("{name} did not answer.<br>Try again."),
        replacements: { name: "<img src=x>" },
      },
    });
    const handler = receive({ error: "timeout" }, screen);
    // Finds the form only if the message stands directly before it, then steps back to the
    // message.
    const message = screen.el.querySelector(
      ".content > .errorHandlerMessage + .form",
    )?.previousElementSibling;
    // The name stays visible text instead of becoming an image, while the message's own line break
    // is an element and leaves no character behind.
    expect(message?.textContent).toBe("<img src=x> did not answer.Try again.");
    expect(screen.onError).toHaveBeenCalled();
    expect(reactions()).toEqual([]);
    handler.clear();
    expect(screen.el.querySelector(".errorHandlerMessage")).toBeNull();
  });

  it("can be silence", () => {
    receive({ error: "timeout" }, screenWith({ timeout: { ignore: true } }));
    expect(reactions()).toEqual([]);
  });
});
