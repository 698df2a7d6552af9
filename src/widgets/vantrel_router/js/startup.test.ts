/*
 * Runs the real start-up code against a stubbed sandbox and checks where it leads: which paths it
 * navigates to, whether it signs in and what it sends to the setup. The tests share one
 * credentials object, the mocks and the list of navigations, which are reset before each test. A
 * test sets credentials and stored values first, then calls `start`, and lets time pass with
 * `turn` where the outcome depends on work after the first screen.
 */
import { afterEach, beforeEach, expect, test, vi } from "vitest";
import { quietSandbox } from "../../../extensions/testing";
import { globalEvent } from "../../../runtime/globalEvent";
import type { ScreenPath } from "../../../runtime/screenPaths";
import { shown } from "../../../runtime/screens";
import { local, session } from "../../../runtime/store";
import { setupMachine } from "../../../shared/machines/setupMachine";
import { Startup } from "./startup";
import { forget } from "./testing";

const credentials: { loginType?: string | undefined } = {};
const authorize = vi.fn(async () => {});
const setup = { currentState: "idle", send: vi.fn() };
const navigations: unknown[][] = [];

/**
 * Entries in `services` replace a default service whole, since the spread is shallow: `configured`
 * therefore brings its own `search`.
 */
const start = async (services: object = {}) => {
  const sandbox = quietSandbox({
    authentication: { loggedIn: false, authorize },
    discoveredRouters: {
      search: async () => {},
      isBehindConfiguredDevice: () => false,
      getUnconfigured: () => undefined,
    },
    connectivity: {
      getExistingCredentials: async () => credentials,
      getCredentials: () => credentials,
      setCredentials: vi.fn(async () => {}),
      restoreCredentials: async () => false,
      deleteRouterCache: () => local.remove("dataCache"),
    },
    ...services,
  });
  // Has to come before `startup.start()`, which sends DISCOVER to this machine and acts on its
  // answer.
  setupMachine.start(sandbox, async () => setup as never);
  const startup = new Startup(sandbox);
  startup.listen();
  await startup.start();
  return { startup, sandbox };
};

beforeEach(() => {
  vi.useFakeTimers();
  // Takes the router's part. Startup opens `login2` only while `shown.path` is still
  // `vantrel_login`, so the path must be kept up to date here.
  globalEvent.on("navigate", (path, options) => {
    shown.path = path as ScreenPath;
    navigations.push(options ? [path, options] : [path]);
  });
  navigations.length = 0;
  authorize.mockClear();
  setup.send.mockClear();
  Object.assign(credentials, { loginType: undefined });
});
afterEach(() => {
  forget();
  vi.useRealTimers();
});

/** Long enough for the first screen to be drawn */
const turn = () => vi.advanceTimersByTimeAsync(100);
const configured = { discoveredRouters: { search: async () => {}, isBehindConfiguredDevice: () => true } };
const landing = ["vantrel_login"];

test.each([
  { where: "away from home", services: {}, opens: [landing], signsIn: 0 },
  {
    where: "behind a configured router, never signed in",
    services: configured,
    opens: [landing, ["vantrel_login/login2", { isAutoForwarded: true }]],
    signsIn: 0,
  },
  { where: "there, signed in before", services: configured, loginType: "local", opens: [], signsIn: 1 },
  {
    where: "with a setup asked for before a restart",
    services: {},
    page: "{}",
    opens: [],
    signsIn: 0,
  },
])("$where", async ({ services, loginType, page, opens, signsIn }) => {
  Object.assign(credentials, { loginType });
  if (page) session.set("setupPage", page);
  await start(services);
  await turn();
  expect(navigations).toEqual(opens);
  expect(authorize).toHaveBeenCalledTimes(signsIn);
  expect(setup.send.mock.calls).toEqual(page ? [["START"]] : []);
  expect(session.get("setupPage")).toBeNull();
});

test.each(["pointerdown", "keydown", "backbutton"])(
  "after a %s the app leads nowhere by itself",
  async (sign) => {
    await start(configured);
    // Sent before time moves on, so the app counts as in use when the router search is judged: the
    // landing page stays and `login2` does not follow.
    document.dispatchEvent(new Event(sign));
    await turn();
    expect(navigations).toEqual([landing]);
  },
);

test("two starts at once sign in once", async () => {
  credentials.loginType = "cloud";
  const { startup } = await start();
  // DISCOVER now gets no answer, so both starts are still waiting when the test emits DEFAULT by
  // hand.
  vi.spyOn(setupMachine, "send").mockReturnValue();
  await Promise.all([startup.start(), startup.start()]);
  setupMachine.event.emit("DEFAULT");
  setupMachine.event.emit("DEFAULT");
  // One sign-in from the first `start`, one for the two simultaneous ones; the second DEFAULT
  // finds no listener left.
  expect(authorize).toHaveBeenCalledTimes(2);
});

// With "1" the start returns early, before the setup machine is asked; the text must be gone on
// both paths.
test.each([false, "1"])("what a restart had to say is said once (native host: %s)", async (version) => {
  local.set("rootSpinnerText", "Logging out...");
  await start({ nativeCommunicationsManager: { getVersion: () => version } });
  expect(local.get("rootSpinnerText")).toBeNull();
});

test("another version of the app drops what the old one kept", async () => {
  local.set("appVersion", "2.10.0.1");
  local.set("dataCache", "{}");
  await start();
  expect(local.get("dataCache")).toBeNull();
  // The first start stored the current version, so the second finds it equal and leaves the cache
  // alone.
  local.set("dataCache", "{}");
  await start();
  expect(local.get("dataCache")).toBe("{}");
});
