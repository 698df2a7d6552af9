/*
 * Extends the app from startConnectivity into a signed-in session with a machine on top. The order
 * matters: history and the event listeners come first, then credentials, begin and the router
 * reads, and last the machine, which takes its device data and credentials from what those steps
 * left. The result adds the opened paths and the times of the router checks.
 */
import { vi } from "vitest";
import type { ScreenPath } from "../src/runtime/screenPaths";
import { admin, owner, startConnectivity } from "./connected";
import { ended } from "./signedIn";
import type { World } from "./world";

interface Options {
  login?: "local" | "cloud";
  /** Where the user is */
  path?: string;
  arrange?(world: World): void;
}

/** For unit tests: a signed-in user, and the internet-connection machine that watches over the connection. */
export async function startWatch({ login = "local", path = "vantrel_homescreen", arrange }: Options = {}) {
  const credentials = login === "local" ? admin : owner;
  const app = await startConnectivity({ credentials, ...(arrange && { arrange }) });
  const { world, sandbox, connectivity, globalEvent, shown, vrex } = app;
  const [{ createIceMachine }, { History }, { dialog }] = await Promise.all([
    import("../src/shared/machines/iceMachine"),
    import("../src/extensions/history"),
    import("../src/extensions/ui/dialogs/dialogs"),
    import("../src/extensions/connectivity/overlays"),
  ]);
  const util = { blurActiveInput: vi.fn(), inAppBrowser: { open: vi.fn() } };
  Object.assign(sandbox, { history: new History(), dialog, util });

  // As the app ties them together
  vrex.setOptions({
    uiInterruptionStarted: () => globalEvent.emit("uiInterruptionStarted"),
    uiInterruptionFinished: () => globalEvent.emit("uiInterruptionFinished"),
  });

  /** The screens that were opened, in their order */
  const paths: string[] = [];
  // Set by the back button and cleared by the next navigation, so that going back doesn't put the
  // screen being left into the history.
  let isBack = false;
  shown.path = path as ScreenPath;
  globalEvent.on("backButton", () => {
    isBack = true;
  });
  globalEvent.on("navigate", (next) => {
    // Has to run before shown.path changes, because it stores the screen being left: going from
    // "vantrel_homescreen" to another screen pushes "vantrel_homescreen".
    if (!isBack) sandbox.history.push(shown.path);
    isBack = false;
    shown.path = next as ScreenPath;
    paths.push(next);
  });

  // A cloud login needs a session token, so one is opened for the first account and set before the
  // app begins. Without an account the credentials from the start stay.
  if (login === "cloud") {
    const [account] = world.cloud.accounts.values();
    if (account)
      await connectivity.setCredentials({ token: world.cloud.sessions.open(account).access_token });
  }
  await app.begin();
  await connectivity.checkForVrexRouter();
  // One read at a time, each ended before the next is sent. They precede createIceMachine, which
  // gets a shallow copy of vrex.cache.deviceInfo: a field replaced in the cache later doesn't
  // reach it.
  for (const read of ["/core/GetDeviceInfo", "/devicelist/GetDevices", "/wirelessap/GetRadioInfo"] as const) {
    await ended(vrex.send(read));
  }
  connectivity.setIsNodesRouter();
  connectivity.loggedIn = login;
  globalEvent.emit("login");
  const machine = createIceMachine(sandbox, {
    device: { ...vrex.cache.deviceInfo },
    credentials: connectivity.getCredentials(),
  });
  connectivity.iceMachine = machine;
  connectivity.checkRouterSerialNumber();

  return {
    ...app,
    paths,
    machine,
    /** When each check asked the router, in milliseconds */
    checks: () =>
      world.log.entries.filter(({ what }) => what === "/core/GetDeviceInfo").map(({ at }) => Date.parse(at)),
  };
}

export type Watch = Awaited<ReturnType<typeof startWatch>>;
