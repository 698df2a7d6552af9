import { vi } from "vitest";
import type { UserCredentials } from "../src/extensions/connectivity/credentials";
import type { HttpRequest } from "../src/plugins/http-client/definitions";
import type { ViewEntry } from "../src/runtime/screens";
import { installShell } from "./phone/inProcess";
import type { PhoneModel } from "./phone/phone";
import { recordConsole, trackDocumentListeners } from "./spies";
import { World } from "./world";

// The first start of a test file loads the whole app.
vi.setConfig({ testTimeout: 20_000 });

interface Options {
  /** The home of an app that was closed: the phone remembers what that one has stored. */
  world?: World;
  phone?: PhoneModel;
  /** As an earlier run has left them */
  credentials?: UserCredentials;
  /** With the real check of the internet connection, in place of one that always ends well */
  withMonitor?: boolean;
  /** Runs before the app starts. */
  arrange?(world: World): void;
}

/** What the app loads late: nothing real can be waited for while the clock is virtual. */
const late = import.meta.glob([
  "../src/extensions/{authentication,twoStepVerification}/*.ts",
  "../src/extensions/{connectivity,discoveredRouters}/*.ts",
  "../src/extensions/models/{account,devicelist}/*.ts",
  "../src/shared/machines/iceMachine/*.ts",
  "!**/*.test.ts",
]);

/**
 * For unit tests: every service of the app, fresh as after a start, on the phone of a simulated home. There are no
 * screens; `paths` has those that the app wanted to show. The check of the internet connection has tests of its own:
 * here it finds at once what the phone says.
 */
export async function startApp({ world, phone, credentials, withMonitor, arrange }: Options = {}) {
  vi.resetModules();
  if (!world) {
    localStorage.clear();
    sessionStorage.clear();
  }
  document.body.replaceChildren(Object.assign(document.createElement("div"), { id: "startWidget" }));
  const [
    { extensions },
    { initListeners },
    { globalEvent },
    { device, refreshDevice },
    { applicationSandbox },
    { install },
    { Emitter },
    { shown },
    { vrex },
    { page },
  ] = await Promise.all([
    import("../src/features/extensions"),
    import("../src/features/listeners"),
    import("../src/runtime/globalEvent"),
    import("../src/runtime/device"),
    import("../src/runtime/sandbox"),
    import("../src/runtime/application"),
    import("../src/runtime/emitter"),
    import("../src/runtime/screens"),
    import("../src/corvex-lib/corvex-vrex"),
    import("../src/extensions/connectivity/leaving"),
  ]);
  await Promise.all(Object.values(late).map((load) => load()));

  if (!world) vi.useFakeTimers({ now: new Date("2026-10-02T18:30:00Z") });
  const home = world ?? new World();
  if (phone) home.phone.device = phone;
  const removeShell = installShell(home.phone);
  refreshDevice();
  arrange?.(home);
  if (credentials) home.phone.secrets.set("usercredentials", JSON.stringify(credentials));

  const log = recordConsole();
  /** Every request that the phone sent */
  const sent: HttpRequest[] = [];
  const carry = home.carry.bind(home);
  home.carry = (request, via) => {
    sent.push(request);
    return carry(request, via);
  };
  const removeListeners = trackDocumentListeners();

  const sandbox = applicationSandbox(device);
  install({ sandbox }, extensions);
  const reload = vi.spyOn(page, "reload").mockReturnValue();
  const paths: string[] = [];
  const heard: string[] = [];
  globalEvent.on("navigate", (path) => paths.push(path));
  for (const name of ["login", "logout", "sessionTokenLoaded", "finishStartup"] as const) {
    globalEvent.on(name, () => heard.push(name));
  }

  const checks = new Emitter<{ finished: []; error: [] }>();
  const check = vi.fn(() => void setTimeout(() => checks.emit("finished"), 500));
  const machine = { context: {} as Record<string, unknown>, event: checks, service: { send: check } };
  if (!withMonitor) {
    Object.assign(sandbox.connectivity, { iceMachine: machine, startMonitor: async () => machine });
  }
  initListeners(sandbox);
  sandbox.authentication.init();
  await sandbox.connectivity.getExistingCredentials();
  sandbox.connectivity.appHasStarted = true;
  globalEvent.emit("goTo:triggered", {} as ViewEntry);
  // The first screen stands.
  shown.path = "vantrel_login";
  if (withMonitor) void sandbox.connectivity.startMonitor();

  return {
    ...{ world: home, sandbox, vrex, globalEvent, paths, heard, log, sent, reload, machine, check },
    ...sandbox,
    credentials: sandbox.connectivity.getCredentials(),
    /** What the router was asked, transactions as one */
    asked: () => home.log.entries.filter(({ to }) => to === "router").map(({ what }) => what),
    /** Everything that is stored anywhere on the phone */
    stored: () => JSON.stringify([{ ...localStorage }, { ...sessionStorage }, [...home.phone.secrets]]),
    /** Lets some seconds pass, with everything that happens behind the screens. */
    async rest(seconds = 5) {
      for (let quarter = 0; quarter < seconds * 4; quarter++) {
        await vi.dynamicImportSettled();
        await vi.advanceTimersByTimeAsync(250);
      }
    },
    /** The page goes, as when it loads anew. The home and what is stored stay. */
    close() {
      home.carry = carry;
      vi.clearAllTimers();
      removeListeners();
      removeShell();
      vi.restoreAllMocks();
    },
    end() {
      this.close();
      home.end();
      vi.useRealTimers();
    },
  };
}

export type StartedApp = Awaited<ReturnType<typeof startApp>>;
