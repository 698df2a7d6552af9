import { afterEach, beforeEach, expect, test, vi } from "vitest";
import { quietSandbox } from "../../../extensions/testing";
import { globalEvent } from "../../../runtime/globalEvent";
import { local, session } from "../../../runtime/store";
import { setupMachine } from "../../../shared/machines/setupMachine";
import { Startup } from "./startup";
import { forget } from "./testing";

const credentials: { loginType?: string } = {};
const authorize = vi.fn(async () => {});
const navigations: unknown[][] = [];

const start = async (services: object = {}) => {
  const sandbox = quietSandbox({
    authentication: { loggedIn: false, authorize },
    connectivity: {
      getExistingCredentials: async () => credentials,
      getCredentials: () => credentials,
      setCredentials: vi.fn(async () => {}),
    },
    storage: { get: () => Promise.reject(new Error("not found")), remove: vi.fn() },
    ...services,
  });
  setupMachine.start(sandbox);
  const startup = new Startup(sandbox);
  await startup.start();
  await vi.waitFor(() => expect(navigations.length + authorize.mock.calls.length).toBeGreaterThan(0));
  return { startup, sandbox };
};

beforeEach(() => {
  globalEvent.on("navigate", (...navigation) => navigations.push(navigation));
  navigations.length = 0;
  authorize.mockClear();
});
afterEach(forget);

const configured = { discoveredRouters: { search: async () => {}, isBehindConfiguredDevice: () => true } };

test.each([
  { where: "away from home", services: {}, opens: [], signsIn: 1 },
  {
    where: "behind a configured router, never signed in",
    services: configured,
    opens: [["vantrel_login/login2", { isAutoForwarded: true }]],
    signsIn: 0,
  },
  { where: "there, signed in before", services: configured, loginType: "local", opens: [], signsIn: 1 },
  {
    where: "with a setup asked for before a restart",
    services: {},
    page: "{}",
    opens: [["vantrel_login"]],
    signsIn: 0,
  },
])("$where", async ({ services, loginType, page, opens, signsIn }) => {
  Object.assign(credentials, { loginType });
  if (page) session.set("setupPage", page);
  await start(services);
  expect(navigations).toEqual(opens);
  expect(authorize).toHaveBeenCalledTimes(signsIn);
  expect(session.get("setupPage")).toBeNull();
});

test("a second start signs in once more, not twice", async () => {
  const { startup } = await start();
  await Promise.all([startup.start(), startup.start()]);
  await new Promise((resolve) => setTimeout(resolve, 20));
  expect(authorize).toHaveBeenCalledTimes(2);
});

test("another version of the app drops what the old one kept", async () => {
  local.set("appVersion", "2.10.0.1");
  local.set("dataCache", "{}");
  await start();
  expect(local.get("dataCache")).toBeNull();
  local.set("dataCache", "{}");
  await start();
  expect(local.get("dataCache")).toBe("{}");
});

test("credentials from before a broken-off setup come back", async () => {
  const kept = { loginType: "cloud", serialNumber: "1" };
  const { sandbox } = await start({ storage: { get: async () => kept, remove: vi.fn() } });
  expect(sandbox.connectivity?.setCredentials).toHaveBeenCalledWith(kept);
  expect(sandbox.storage.remove).toHaveBeenCalledWith("originalCredentials");
});
