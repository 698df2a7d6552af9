import { onTestFinished, vi } from "vitest";
import type { SceneName } from "../simulator/scenes";
import { startHome } from "../simulator/testing";
import type { Application } from "../src/runtime/application";
import { ended } from "./ended";

/**
 * The models alone, signed in to a simulated router. Unlike in the whole app nothing has been read yet and nothing
 * polls, so a test can count requests and see a first read fail. It ends with the test.
 */
export async function signedInModels(scene?: SceneName) {
  vi.resetModules();
  localStorage.clear();
  sessionStorage.clear();
  const { vrex } = await import("../src/corvex-lib/corvex-vrex");
  const { startUp } = await import("../src/extensions/models/coreTransactions");
  const { sharedModels } = await import("../src/extensions/models/registry");
  const { errorHandler } = await import("../src/extensions/errorHandler/errorHandler");
  const { globalEvent } = await import("../src/runtime/globalEvent");
  const { applicationSandbox } = await import("../src/runtime/sandbox");
  const { device } = await import("../src/runtime/device");

  vi.useFakeTimers({ now: new Date("2026-10-02T18:30:00Z") });
  const home = startHome(scene ? { scene } : {});
  onTestFinished(() => {
    home.end();
    vi.useRealTimers();
  });
  const app = { sandbox: applicationSandbox(device) } as Application;
  const iceMachine = { context: {}, service: { send: () => {} } };
  const reactions = {
    failUnknownSession: vi.fn(),
    failureToCommunicate: vi.fn(),
    openConnectivityPopup: vi.fn(),
    clearCache: vi.fn(() => vrex.cache.clear()),
    deleteRouterCache: vi.fn(),
    checkConnection: vi.fn(async () => iceMachine),
    restartApp: vi.fn(),
  };
  const { serialNumber } = home.world.router.node;
  /** What went to the log and to the reporter */
  const reports: string[] = [];
  const report = (...what: unknown[]) => reports.push(what.map((part) => JSON.stringify(part)).join(" "));
  Object.assign(app.sandbox, {
    connectivity: {
      isSetup: false,
      isInterrupted: false,
      inErrorState: false,
      iceMachine,
      loadIceMachine: reactions.checkConnection,
      getCredentials: () => ({ serialNumber }),
      ...reactions,
    },
    mintReport: { logEvent: report, leaveBreadcrumb: report },
  });
  globalEvent.on("restartApp", reactions.restartApp);
  sharedModels.initialize(app);
  errorHandler.initialize(app);
  for (const level of ["error", "warn", "info", "log"] as const) {
    vi.spyOn(console, level).mockImplementation(report);
  }

  vrex.setOptions({ route: { address: home.world.router.address } });
  vrex.setAuth("Harbour-2026!", serialNumber);
  await ended(vrex.send("/core/GetDeviceInfo"));
  return {
    world: home.world,
    sandbox: app.sandbox,
    vrex,
    startUp,
    reactions,
    reports,
    settings: () => home.world.router.settings,
    /** What the router was asked, transactions' members one by one. */
    asked: () =>
      home.world.log.entries
        .filter(({ to }) => to === "router")
        .flatMap(({ what, detail }) => (what === "/core/Transaction" ? (detail as string[]) : [what])),
  };
}

export type SignedInModels = Awaited<ReturnType<typeof signedInModels>>;
