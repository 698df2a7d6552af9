/*
 * Plants one fault at a time in a running app and expects the walk to fail with the matching
 * finding. Each row holds the fault, the function that plants it, and a pattern for the start of
 * the message. The walk takes no random steps, so what it reports comes from the planted fault and
 * not from chance trouble.
 */
import { expect, test } from "vitest";
import { harbourHome } from "../../simulator/home";
import { messageOf } from "../../src/runtime/failures";
import type { App } from "../startApp";
import { startWalk } from "./walk";

/**
 * This password is among the secrets that the checks search for, so logging or reporting it counts
 * as a leak.
 */
const { password } = harbourHome().wifi;

function crash(): never {
  throw new Error("planted");
}

test.each<[fault: string, plant: (app: App) => unknown, finding: RegExp]>([
  ["a timer that throws", () => setTimeout(crash), /^planted/],
  ["a rejection that nobody handles", () => void Promise.resolve().then(crash), /^Uncaught error.*planted/],
  [
    "a listener that throws",
    ({ sandbox: { globalEvent } }) => {
      globalEvent.on("menu:open", crash);
      globalEvent.emit("menu:open");
    },
    /^Uncaught error.*planted/,
  ],
  [
    "a tap handler that throws",
    () => {
      // The body outlives this row, so the listener must go after its first click or it would
      // throw again on later taps.
      document.body.addEventListener("click", crash, { once: true });
      document.body.click();
    },
    /^Uncaught error.*planted/,
  ],
  ["a blank screen", () => document.body.replaceChildren(), /^The screen is blank/],
  ["a missing value", (app) => app.all(".page")[0]?.append("undefined"), /^The screen shows "undefined"/],
  [
    "an endless spinner",
    ({ sandbox }) => void sandbox.uiInterface.during("", () => new Promise(() => {})),
    /^The screen is stuck: it still waits/,
  ],
  [
    "a screen without a way out",
    ({ sandbox }) => sandbox.globalEvent.off("navigate"),
    /^The screen is stuck: nothing leads away/,
  ],
  [
    "a write that nobody asked for",
    async () =>
      void (await import("../../src/corvex-lib/corvex-vrex")).vrex.send("/router/RenewDHCPWANLease"),
    /^A write without a tap: \/router\/RenewDHCPWANLease/,
  ],
  ["a password in the log", () => console.log("joining with", password), /^A secret is in the log/],
  [
    "a password in a report",
    ({ world }) => world.phone.exec("MintPlugin", "logEvent", ["Joined", { with: password }]),
    /^A secret is in a report/,
  ],
  ["a token in storage", () => localStorage.setItem("last", "access-1"), /^A secret is in plain storage/],
])("a walk finds %s, and names its seed", async (_, plant, finding) => {
  const walk = await startWalk(7, { signedIn: "local", screen: "vantrel_guest_access/helpInfo" });
  // The row with the write imports its module first; without the await the walk could start before
  // the request is sent.
  await plant(walk.app);
  // Even with 0 steps, go checks the screen, waits for rest and then tries to leave. The endless
  // spinner shows up only in the second stage, the missing way out only in the third. Should the
  // walk succeed, failure is undefined and the match below fails.
  const failure = await walk.go(0).catch(messageOf);
  expect(failure).toMatch(finding);
  expect(failure).toContain("\nSeed 7: ");
});
