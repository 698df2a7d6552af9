import { afterEach, expect, test, vi } from "vitest";
import { admin, owner } from "../../../simulator/connected";
import { orders } from "../../../simulator/orders";
import { ended } from "../../../simulator/signedIn";
import { type StartedApp, startApp } from "../../../simulator/startedApp";
import type { World } from "../../../simulator/world";
import type { UserCredentials } from "../connectivity/credentials";

let app: StartedApp;
afterEach(() => app.end());

const asksForPassword = /\/core\/CheckAdminPassword|oauth\/v2\/token/;
const passwordsSent = () => app.world.log.entries.filter(({ what }) => asksForPassword.test(what)).length;

/** As the app does it when it starts: the search for routers runs behind the sign-in. */
async function signInAgain(): Promise<void> {
  void app.discoveredRouters.search();
  await ended(app.authentication.authorize());
}

/** A first sign-in, after which the page has gone and come back. */
async function startAgain(
  credentials: UserCredentials,
  between: (world: World) => void = () => {},
  options: { withMonitor?: boolean } = {},
) {
  app = await startApp({ credentials });
  await signInAgain();
  await app.rest();
  const { world } = app;
  app.close();
  world.log.clear();
  between(world);
  app = await startApp({ world, ...options });
}

const both = [
  ["router's password", admin],
  ["account", owner],
] as const;

test.each(both)("a start with a stored %s asks nobody", async (_, credentials) => {
  app = await startApp({ credentials });
  await signInAgain();
  expect(app.paths).toEqual(["page/vantrel_homescreen"]);
  expect(app.authentication.loggedIn).toBe(credentials.loginType);
});

test.each(both)(
  "the next start shows what is known at once, and reads everything once (%s)",
  async (_, credentials) => {
    await startAgain(credentials, undefined, { withMonitor: true });
    const { sandbox, authentication, world } = app;
    const dashboard = {
      hasNativeDashboard: false,
      notCached: false,
      updatedFromRouter: false,
      afterSync: vi.fn(),
      startFWUpdate: vi.fn(),
    };
    app.globalEvent.once("navigate", async (path) => {
      expect(path).toBe("page/vantrel_homescreen");
      expect(passwordsSent()).toBe(0);
      const { canUpdateStartupData } = await import("./startupRefresh");
      void canUpdateStartupData(sandbox, dashboard);
    });
    await signInAgain();
    expect(authentication.fromCache).toBe(true);
    await vi.waitFor(() => expect(dashboard.startFWUpdate).toHaveBeenCalledOnce());
    // The check of the internet connection ends too.
    await app.rest(3);
    expect(dashboard).toMatchObject({ updatedFromRouter: true });
    expect(dashboard.afterSync).toHaveBeenCalledOnce();
    expect(app.paths).toEqual(["page/vantrel_homescreen"]);
    expect(app.reload).not.toHaveBeenCalled();

    const asked = world.log.entries
      .filter(({ to }) => to === "router")
      .flatMap(({ what, detail }) => (what === "/core/Transaction" ? (detail as string[]) : [what]));
    const counted = [
      ...[
        "/macfilter/GetMACFilterSettings",
        "/wirelessap/GetRadioInfo",
        "/guestnetwork/GetGuestNetworkSettings",
      ],
      ...["/router/GetWANSettings", "/devicelist/GetDevices"],
    ];
    expect(counted.map((action) => [action, asked.filter((one) => one === action).length])).toEqual(
      counted.map((action) => [action, 1]),
    );
  },
);

test.each<[string, UserCredentials, (world: World) => void]>([
  ["account's password", owner, (world) => orders.accountGetsPassword(world, { password: "Another-2026!" })],
  ["router's password", admin, ({ router }) => router.account.change("Another-2026!", undefined)],
])(
  "a %s that was changed elsewhere is tried once, and never again by itself",
  async (_, credentials, change) => {
    await startAgain(credentials, change);
    const { world, reload } = app;
    await signInAgain();
    await app.rest();
    expect(reload).toHaveBeenCalledOnce();
    expect(sessionStorage.getItem("restartPath")).toBe("vantrel_login/login2");
    const sent = passwordsSent();

    app.close();
    app = await startApp({ world });
    await signInAgain();
    await vi.advanceTimersByTimeAsync(600_000);
    expect(passwordsSent()).toBe(sent);
    expect(app.paths).toEqual(["vantrel_login"]);
  },
);

test("sessions that the cloud has forgotten are replaced without a question", async () => {
  await startAgain(owner, (world) => orders.tokensExpire(world, { refreshToo: true }));
  await signInAgain();
  expect(app.authentication.loggedIn).toBe("cloud");
  const grants = app.sent.flatMap(({ url }) => url.split("grant_type=")[1] ?? []);
  expect(grants).toEqual(["refresh_token", "password"]);
});

test.each<[string, UserCredentials, (world: World) => void, (world: World) => void]>([
  ["the cloud is down", owner, orders.cloudGoesDown, orders.cloudComesBack],
  ["the router is silent", admin, orders.routerFallsSilent, orders.routerComesBack],
  ["the phone is elsewhere", admin, orders.phoneLeavesWifi, orders.phoneJoinsWifi],
])("while %s the sign-in waits for a better time", async (_, credentials, lose, find) => {
  await startAgain(credentials, lose);
  await signInAgain();
  expect(app.authentication.loggedIn).toBe(false);
  expect(app.paths.at(-1)).toBe("vantrel_login");
  expect(app.reload).not.toHaveBeenCalled();
  expect(app.credentials).toMatchObject(credentials);
  if (credentials.loginType === "cloud") expect(app.credentials.refresh_token).toMatch(/^refresh-/);

  find(app.world);
  await app.rest();
  await ended(app.discoveredRouters.clearAndSearch());
  await signInAgain();
  expect(app.authentication.loggedIn).toBe(credentials.loginType);
  expect(app.paths.at(-1)).toBe("page/vantrel_homescreen");
});

test.each([
  ["account", owner, "POST /authorization-service/oauth/v2/token"],
  ["router's password", admin, "/core/CheckAdminPassword"],
] as const)("whoever signs out during a sign-in is out (%s)", async (_, credentials, request) => {
  app = await startApp({ credentials, arrange: ({ staging }) => staging.add(request, { delay: 3000 }) });
  void app.discoveredRouters.search();
  void app.authentication.authorize();
  await vi.waitFor(() => expect(app.world.log.count(request)).toBe(1));
  app.authentication.logout();
  await app.rest(10);
  expect(app.reload).toHaveBeenCalledOnce();
  expect(app.world.phone.secrets.has("usercredentials")).toBe(false);
  expect(app.authentication.loggedIn).toBe(false);
  expect(app.paths).toEqual([]);
});

test.each(both)("after log-out nothing of the sign-in is left (%s)", async (_, credentials) => {
  app = await startApp({ credentials });
  await signInAgain();
  await app.rest();
  const { token, refresh_token } = app.credentials;
  const { world } = app;
  app.authentication.logout();
  await app.rest();
  expect(app.reload).toHaveBeenCalledOnce();
  expect(app.credentials).toEqual({});
  expect(world.cloud.sessions.accountOf(token)).toBeUndefined();
  const secrets = ["Harbour-2026!", token, refresh_token, "sail-away-2026"].filter((secret) => secret);
  const isLeft = (secret: string | undefined) =>
    [...world.phone.secrets].some(
      ([key, value]) => !["gn", "wifi"].includes(key) && value.includes(secret ?? "?"),
    ) || JSON.stringify([{ ...localStorage }, { ...sessionStorage }]).includes(secret ?? "?");
  expect(secrets.filter(isLeft)).toEqual([]);
  expect(Object.keys(localStorage)).not.toContain("dataCache");
  expect(
    [...world.phone.secrets.keys()].filter((key) => !["gn", "wifi", "twoSVOauthSettings"].includes(key)),
  ).toEqual([]);
  expect(localStorage.getItem("lastLoginType")).toBe(credentials.loginType);
});
