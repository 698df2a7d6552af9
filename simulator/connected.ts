import { vi } from "vitest";
import type { UserCredentials } from "../src/extensions/connectivity/credentials";
import { withoutSpinner } from "../src/extensions/testing";
import type { Application } from "../src/runtime/application";
import type { ViewEntry } from "../src/runtime/screens";
import type { Home } from "./home";
import type { PhoneModel } from "./phone/phone";
import { recordConsole, trackDocumentListeners } from "./spies";
import { startHome } from "./testing";
import type { World } from "./world";

// The first start of a test file loads much of the app, and the machine may be busy.
vi.setConfig({ testTimeout: 60_000 });

interface Options {
  home?: Home;
  phone?: PhoneModel;
  /** As an earlier run has left them */
  credentials?: UserCredentials;
  /** Runs before the app starts. */
  arrange?(world: World): void;
}

/** Lets time pass, once everything that the app is loading is there. */
export async function pass(milliseconds: number): Promise<void> {
  await vi.dynamicImportSettled();
  await vi.advanceTimersByTimeAsync(milliseconds);
}

/** For unit tests: the app's connectivity, fresh as after a start, on the phone of a simulated home. */
export async function startConnectivity({ home, phone, credentials, arrange }: Options = {}) {
  vi.resetModules();
  localStorage.clear();
  sessionStorage.clear();
  document.body.replaceChildren(Object.assign(document.createElement("div"), { id: "startWidget" }));
  const [
    { vrex },
    { cloud },
    { globalEvent },
    { device, refreshDevice },
    { applicationSandbox },
    { shown },
    { page },
  ] = await Promise.all([
    import("../src/corvex-lib/corvex-vrex"),
    import("../src/vrex-js/cloud-rest"),
    import("../src/runtime/globalEvent"),
    import("../src/runtime/device"),
    import("../src/runtime/sandbox"),
    import("../src/runtime/screens"),
    import("../src/extensions/connectivity/leaving"),
  ]);
  const extensions = await Promise.all([
    import("../src/extensions/models/registry").then((module) => module.sharedModels),
    import("../src/extensions/storage").then((module) => module.storage),
    import("../src/extensions/database").then((module) => module.database),
    import("../src/extensions/productConfig/productConfig").then((module) => module.productConfig),
    import("../src/extensions/nativeCommunicationsManager").then(
      (module) => module.nativeCommunicationsManager,
    ),
    import("../src/extensions/discoveredRouters/discoveredRouters").then(
      (module) => module.discoveredRouters,
    ),
    import("../src/extensions/connectivity/setupConnectivity").then((module) => module.setupConnectivity),
    import("../src/extensions/connectivity/connectivity").then((module) => module.connectivity),
  ]);
  // What the app loads late is at hand: nothing real can be waited for while the clock is virtual.
  await Promise.all([
    import("../src/extensions/discoveredRouters/body"),
    import("../src/extensions/connectivity/surroundings"),
    import("../src/extensions/connectivity/tracker"),
    import("../src/extensions/models/wireless/radioCollection"),
  ]);

  vi.useFakeTimers({ now: new Date("2026-10-02T18:30:00Z") });
  const { world, end } = startHome({ ...(home && { home }), ...(phone && { phone }) });
  refreshDevice();
  arrange?.(world);
  if (credentials) world.phone.secrets.set("usercredentials", JSON.stringify(credentials));

  const log = recordConsole();
  /** Every address to which a request went, with its headers */
  const sent: { url: string; headers: Record<string, string>; action: string }[] = [];
  const { transport } = world;
  world.transport = (target, request) => {
    const { url, headers } = request;
    sent.push({ url, headers, action: headers["X-VREX-Action"]?.replace(/.*\/vrex/, "") ?? "" });
    return transport(target, request);
  };

  const removeListeners = trackDocumentListeners();

  const reload = vi.spyOn(page, "reload").mockReturnValue();
  const sandbox = applicationSandbox(device);
  const authentication = {
    loggedIn: false,
    authorize: vi.fn(async () => {}),
    revokeTokens: vi.fn(async () => {}),
  };
  const uiInterface = { during: withoutSpinner, showSpinner: vi.fn(), hideSpinner: vi.fn() };
  const mintReport = { leaveBreadcrumb: vi.fn(), logEvent: vi.fn() };
  Object.assign(sandbox, { authentication, uiInterface, mintReport });
  for (const extension of extensions) extension.initialize({ sandbox } as Application);
  const { connectivity, discoveredRouters } = sandbox;
  // The machine has tests of its own.
  Object.assign(connectivity, { startMonitor: vi.fn() });
  connectivity.init();
  await connectivity.reconnectToWiFi().catch(() => {});
  await discoveredRouters.checkIfOwned().catch(() => {});
  await connectivity.getExistingCredentials();

  return {
    world,
    sandbox,
    connectivity,
    discoveredRouters,
    vrex,
    cloud,
    globalEvent,
    shown,
    authentication,
    uiInterface,
    reload,
    log,
    sent,
    /** The app has decided on its first screen, and the first search is over. */
    async begin() {
      void discoveredRouters.search();
      connectivity.appHasStarted = true;
      globalEvent.emit("goTo:triggered", {} as ViewEntry);
      do await pass(10_000);
      while (discoveredRouters.discoveryStarted);
    },
    end() {
      removeListeners();
      end();
      vi.useRealTimers();
    },
  };
}

export type ConnectedHome = Awaited<ReturnType<typeof startConnectivity>>;
