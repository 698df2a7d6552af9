/*
 * Tests the log from the console call to the finished text: how entries are formed, masked,
 * limited, carried over a restart and joined with a header. `freshLog` plays a page load, so
 * calling it twice in one test plays a restart. On Android the entries stay in the page; on an
 * iPhone they go to the host through `Bridge`.
 */
import { afterEach, beforeEach, expect, test, vi } from "vitest";

/**
 * `init` can replace `window.console`, so the real one is kept to be put back before each load and
 * after each test.
 */
const original = window.console;
const date = "Fri, 02 Oct 2026 18:30:00 GMT";
const head = `----[${date}]----`;

/** The log of a page that has just loaded; storage outlives the page. */
async function freshLog({ os = "android" } = {}) {
  // Resetting the modules empties the state they hold. They must therefore be imported here, after
  // the reset; a static import would keep the old instances.
  vi.resetModules();
  window.console = original;
  const { device } = await import("../runtime/device");
  Object.assign(device, { os });
  const log = await import("./log");
  const { entries } = await import("./log/entries");
  log.init();
  return { ...log, entries, device };
}

beforeEach(() => {
  // The clock stands still at `date`, which lets the tests expect the exact text of `head`.
  vi.useFakeTimers({ now: new Date(date) });
  window.keepLogAsObject = false;
  sessionStorage.clear();
  localStorage.clear();
});
afterEach(() => {
  vi.useRealTimers();
  window.console = original;
  delete window.keepLogAsObject;
  delete window.Bridge;
  delete window.device;
});

test("each call is one entry, whatever it is given", async () => {
  const { entries } = await freshLog();
  const circle: { self?: object } = {};
  circle.self = circle;
  console.log("a", { b: 1 }, null, undefined, 3);
  // A call without arguments still makes an entry, with an empty line in place of the arguments.
  console.warn();
  console.time("t");
  console.error("file", { data: "base64:abc", name: "n" });
  // An object that contains itself has no JSON form and is written as its plain string, `[object
  // Object]`.
  console.info(circle);
  console.debug(Object.assign(new Error("broken"), { stack: "Error: broken\n at x" }));
  expect(entries()).toEqual([
    `${head}\nARGUMENT 1:a\nARGUMENT 2:{"b":1}\nARGUMENT 3:null\nARGUMENT 4:undefined\nARGUMENT 5:3\n`,
    `${head}\n\n`,
    "t",
    `${head}\nARGUMENT 1:file\nARGUMENT 2:{"data":(raw base64 data : ignored from the console output),"name":"n"}\n`,
    `${head}\nARGUMENT 1:[object Object]\n`,
    `${head}\nARGUMENT 1:Error: broken\n at x\n`,
  ]);
  expect(console.getOriginal()).toBe(original);
});

test("no secret enters, whichever way it comes", async () => {
  const { entries } = await freshLog();
  const answer = { settings: { ssid: "Home", wpaPersonalSettings: { passphrase: "sail-away" } } };
  // The same secret comes as an object, as JSON text, as JSON text inside an object and as an
  // error's message.
  console.log(
    answer,
    JSON.stringify(answer),
    { body: JSON.stringify(answer) },
    new Error(JSON.stringify(answer)),
  );
  // The network name must survive, or an entry that had lost everything would pass as well.
  expect(entries()[0]).toContain("Home");
  expect(entries()[0]).not.toContain("sail-away");
});

test("the last 300 entries are kept, in order", async () => {
  const { entries } = await freshLog();
  const numbers = () => entries().map((entry) => Number(entry.match(/1:(\d+)/)?.[1]));
  expect(entries()).toEqual([]);
  for (let number = 1; number <= 300; number++) console.log(number);
  expect([numbers()[0], numbers().at(-1), numbers().length]).toEqual([1, 300, 300]);
  console.log(301);
  // Entry 301 pushes out entry 1, so the list runs from 2 to 301 and its length stays 300.
  expect([numbers()[0], numbers().at(-1), numbers().length]).toEqual([2, 301, 300]);
});

test("a restart carries the log over, each entry with its own time", async () => {
  const before = await freshLog();
  console.log("first", { password: "sail-away" });
  // A label is stored without a time of its own. After the restart it therefore carries the time
  // of the restoring, 18:31, while the first entry keeps 18:30.
  console.time("label");
  console.log("Mint log Event: tapped");
  before.storeAppLogForRestart();
  expect(sessionStorage.getItem("beforeRestartLog")).not.toContain("sail-away");

  vi.setSystemTime(new Date(date).getTime() + 60_000);
  const after = await freshLog();
  after.restoreAppLogFromRestartIfAvailable();
  const entries = after.entries();
  expect(entries[0]).toContain("restoring app logs before restart");
  expect(entries[1]).toMatch(/^----\[.* 18:30:00 GMT\]----\nARGUMENT 1:first\n/);
  expect(entries[2]).toMatch(/^----\[.* 18:31:00 GMT\]----\nlabel\n$/);
  expect(entries.at(-1)).toContain("restoreAppLogFromRestartIfAvailable: done");
  expect(sessionStorage.getItem("beforeRestartLog")).toBeNull();
  // The header is the JSON before the first entry, and each entry begins on a new line with
  // `----[`.
  const header = JSON.parse((await after.getAppLog()).split("\n----[")[0] ?? "");
  expect(header.mintLogs).toEqual(["Mint log Event: tapped"]);
});

test("a carried-over log that is broken is dropped and said so", async () => {
  sessionStorage.setItem("beforeRestartLog", "[broken");
  const log = await freshLog();
  log.restoreAppLogFromRestartIfAvailable();
  // The broken text is removed as well as reported, so the next start does not stumble over it
  // again.
  expect(log.entries().at(-1)).toMatch(/ARGUMENT 1:.*ERROR restoring restart logs\nARGUMENT 2:.+/);
  expect(sessionStorage.getItem("beforeRestartLog")).toBeNull();
});

test("full storage does not stop a restart", async () => {
  const log = await freshLog();
  vi.spyOn(Storage.prototype, "setItem").mockImplementation(() => {
    throw new DOMException("full", "QuotaExceededError");
  });
  expect(() => log.storeAppLogForRestart()).not.toThrow();
});

test("developers keep their console", async () => {
  // With this flag `init` leaves the console alone, and the restoring leaves the stored log where
  // it is.
  window.keepLogAsObject = true;
  sessionStorage.setItem("beforeRestartLog", "[]");
  const log = await freshLog();
  log.restoreAppLogFromRestartIfAvailable();
  expect(window.console).toBe(original);
  expect(sessionStorage.getItem("beforeRestartLog")).toBe("[]");
});

test("the whole log tells of phone, screens and storage, and holds nothing private", async () => {
  window.device = { platform: "Android", version: "14", model: "P1", uuid: "phone-1" };
  const { getAppLog, setupHistory } = await freshLog();
  setupHistory.push("iceMachine:idle");
  sessionStorage.setItem("errorResponse", JSON.stringify({ access_token: "abc-token" }));
  localStorage.setItem("setupStep", "3");
  localStorage.setItem("other", "4");
  console.log("asked https://192.168.1.1/VREX/", { username: "maya@example.com" });
  const given = { language: "to be replaced", issue: "slow" };
  const text = await getAppLog(given);
  // One token, one user name and one address came in by different ways, through session storage
  // and a console call; none may be in the text.
  expect(text).not.toMatch(/abc-token|maya@|192\.168/);
  const end = text.indexOf("\n----[");
  const header = JSON.parse(text.slice(0, end));
  expect(Object.keys(header).slice(0, 4)).toEqual(["language", "issue", "mintLogs", "setupHistory"]);
  expect(header).toMatchObject({
    issue: "slow",
    setupHistory: ["iceMachine:idle"],
    userIdentifier: "phone-1",
    model: "P1",
    currentView: "--",
    localStorageFromSetup: { setupStep: "3" },
    fwUpdateStatus: "[No FW Op performed]",
  });
  // The phone's `uuid` appears only under the name `userIdentifier`.
  expect(header).not.toHaveProperty("uuid");
  // `getAppLog` fills in the very object it is given, so that object must be free of the token
  // too.
  expect(given).toMatchObject({ userIdentifier: "phone-1" });
  expect(JSON.stringify(given)).not.toContain("abc-token");
  expect(text.slice(end)).toContain("getAppLog: collecting application logs");
  expect(text.slice(end)).not.toContain("header data");
});

test("a header that has no JSON form does not cost the log", async () => {
  const { getAppLog } = await freshLog();
  const header: Record<string, unknown> = {};
  // A header that refers to itself makes `JSON.stringify` throw; the entries must still come out.
  header["self"] = header;
  console.log("asked https://a.b/c");
  expect(await getAppLog(header)).toContain("ARGUMENT 1:asked https-//a-b/c");
});

test.each([
  ["runs", ["begin"], "[FW update still in progress]"],
  ["has ended", ["begin", "end"], "[FW update Successful]"],
  ["has failed while it runs", ["begin", "fail"], "[FW update Failure reported]"],
] as const)("a firmware operation that %s", async (_, steps, status) => {
  const { getAppLog } = await freshLog();
  // Imported after `freshLog` has reset the modules, so that the log and this test share one
  // instance of the firmware state.
  const firmware = await import("../corvex-lib/corvex-util/firmwareUpdate");
  const { beginOperation, failOperation, endOperation, logOperation } = firmware;
  const actions = { begin: () => beginOperation("update"), fail: failOperation, end: endOperation };
  for (const step of steps) actions[step]();
  logOperation("40 %");
  const text = await getAppLog();
  expect(text).toContain(`"fwUpdateStatus": "${status}"`);
  // The progress lines are in the text until the operation ends. A failure alone does not take
  // them out, as the third case shows.
  expect(text.includes("[FW update still in progress]:\n\n40 %")).toBe(!steps.some((step) => step === "end"));
});

test("on an iPhone the host keeps the log, without secrets, and adds it to the whole", async () => {
  const messages: { type: string; key: string; data?: unknown }[] = [];
  window.Bridge = { receiveWebViewData: (message: (typeof messages)[0]) => messages.push(message) } as never;
  const { getAppLog, entries, storeAppLogForRestart } = await freshLog({ os: "ios" });
  console.log("a", { b: 1, password: "sail-away" }, 2, 'x "base64:abc"');
  // The host receives the arguments as values, not as one text, with the password masked and the
  // base64 data cut out already.
  expect(messages[0]).toEqual({
    type: "webviewLog",
    key: "log",
    data: [
      "a",
      { b: 1, password: "xxxxxxxxxxxxxxx" },
      2,
      "x (raw base64 data : ignored from the console output)",
    ],
  });
  storeAppLogForRestart();
  // The page keeps no entries of its own here, so there is nothing to store for the restart.
  expect([entries(), sessionStorage.length]).toEqual([[], 0]);

  // Not awaited yet: the promise waits for the host's `getNativeLog` event, which the test itself
  // raises below. The dynamic imports must settle first, or the request would not have been sent.
  const answered = getAppLog();
  await vi.dynamicImportSettled();
  expect(messages.at(-1)).toEqual({ type: "log", key: "get" });
  const logInfo = ["native one", 'native "password":"sail-away"'];
  document.dispatchEvent(Object.assign(new Event("getNativeLog"), { logInfo }));
  // The host's lines are masked as well, since they may hold secrets that never passed through the
  // page's console.
  expect(await answered).toMatch(/}\nnative one\n\nnative "password":"x{15}"$/);

  const unanswered = getAppLog();
  // A host that does not answer holds the log up for 5000 ms at most; then the text ends after the
  // header.
  await vi.advanceTimersByTimeAsync(5000);
  expect(await unanswered).toMatch(/}\n$/);

  messages.length = 0;
  document.dispatchEvent(new Event("sendNativeLog"));
  await vi.dynamicImportSettled();
  expect(messages.at(-1)).toMatchObject({ type: "log", key: "set" });
  // Sending the log to the host must not ask the host for its own log first.
  expect(messages.some(({ key }) => key === "get")).toBe(false);
});
