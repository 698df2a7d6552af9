/*
 * Starts the whole app, spoils what it reads (answers, caches, the stored sign-in) and checks how
 * the next start copes. `startsWell` is the common measure of a good start. `app.restarts` counts
 * the test's own restarts together with those of the app's recovery, so an exact number shows
 * whether the recovery ran.
 */
import { expect, it, vi } from "vitest";
import { type App, startApp } from "../../testing/startApp";

// Each test starts the whole app several times.
vi.setConfig({ testTimeout: 120_000 });

/** Starts the app again, and expects the home's own dashboard from the router's answers. */
async function startsWell(app: App): Promise<void> {
  await app.restart();
  await app.until(() => document.querySelector(".homescreen.live"));
  await app.sees("Harbour Home");
  // A late failure could still lead away from the dashboard or open a dialog, so both are checked
  // after a pause.
  await app.wait(10);
  expect(app.path).toBe("vantrel_homescreen");
  expect(document.querySelector("dialog")).toBeNull();
}

const deviceInfo = "/core/GetDeviceInfo";

/** The reads that the app has sent so far, as the `answer` order names them */
const readsOf = ({ world }: App): Set<string> =>
  new Set(
    world.log.entries
      .flatMap(({ what, detail }) => (what === "/core/Transaction" ? (detail as string[]) : [what]))
      .filter((what) => /^GET |^\/.*\/(Get|Is)[A-Z]\w*$/.test(what)),
  );

it.each(["local", "cloud"] as const)(
  "a malformed answer to each read of a %s start leaves the next start as good as any",
  async (signedIn) => {
    const app = await startApp({ signedIn, scene: "everyService" });
    await app.wait(10);
    const reads = readsOf(app);
    expect(reads).toContain("/wirelessap/GetRadioInfo");
    expect(reads.has("GET /user-service/rest/accounts/self")).toBe(signedIn === "cloud");
    // Without the device information the start asks for nothing else.
    reads.delete(deviceInfo);
    const rounds = [1, "always"] as const;
    // Four rounds: all other reads spoilt together and then the device information alone, first
    // with `times` at 1, then at "always".
    for (const [broken, times] of rounds.flatMap((times) => [
      [reads, times] as const,
      [[deviceInfo], times] as const,
    ])) {
      const { restarts } = app;
      for (const read of broken) app.world.staging.add(read, { result: "OK", output: {}, times });
      await app.restart();
      await app.wait(60);
      app.world.staging.clear();
      await startsWell(app);
      // One restart is the round's own and one is in `startsWell`; a higher number would mean that
      // the app had restarted itself.
      expect(app.restarts).toBe(restarts + 2);
    }
  },
);

const alsoRead = ["initialAppletToLoad", "mockData", "db.connectivity", "iceMachineConnectivity"];
const alsoInSession = ["navigationHistory", "errorResponse", "beforeRestartLog"];
const alsoSecret = ["originalCredentials", "twoSVOauthSettings", "notifications.notificationsPayload"];

it.each([
  "7",
  "null",
  '[{"a":7}]',
  '{"routerName":7,"loginType":7,"connection":7,"47A1C0003001":{"info":7,"/wirelessap/GetRadioInfo":{"result":"OK","output":{}}}}',
])("%s under every storage key but the sign-in's leaves the next start as good as any", async (text) => {
  const app = await startApp({ signedIn: "cloud" });
  await app.wait(10);
  const { secrets } = app.world.phone;
  // Proves that the first start has stored something, since the loops below spoil the keys they
  // find.
  expect(Object.keys(localStorage)).toEqual(expect.arrayContaining(["routersOnHttps", "dataCache"]));
  // A new version drops the cache unread.
  const keys = [...Object.keys(localStorage), ...alsoRead].filter((key) => key !== "appVersion");
  for (const key of keys) localStorage.setItem(key, text);
  for (const key of alsoInSession) sessionStorage.setItem(key, text);
  // `usercredentials` stays whole, so that the app is still signed in while everything around it
  // is unreadable.
  for (const key of [...secrets.keys(), ...alsoSecret]) if (key !== "usercredentials") secrets.set(key, text);
  await startsWell(app);
  expect(app.restarts).toBe(1);
});

it("cached answers of the wrong shape are not shown", async () => {
  const app = await startApp({ signedIn: "local" });
  await app.wait(10);
  const { secrets } = app.world.phone;
  // Replaces the value under each name that begins with a slash, except the device information. A
  // missing cache becomes an empty text, which `JSON.parse` refuses, so the test cannot pass
  // without a cache.
  const emptied = (text?: string | null) =>
    JSON.stringify(JSON.parse(text ?? ""), (name, value) =>
      name.startsWith("/") && name !== deviceInfo ? { result: "OK", output: {} } : value,
    );
  localStorage.setItem("dataCache", emptied(localStorage.getItem("dataCache")));
  secrets.set("dataCache", emptied(secrets.get("dataCache")));
  await startsWell(app);
  expect(app.restarts).toBe(1);
});

it("a sign-in of the wrong shape leads to the sign-in screen", async () => {
  const app = await startApp({
    arrange: ({ phone }) => phone.secrets.set("usercredentials", '{"loginType":"local","adminPassword":7}'),
  });
  expect(app.path).toBe("vantrel_login");
});

it("a first screen that throws drops the caches and starts once more, and then says so", async () => {
  const app = await startApp({ signedIn: "local" });
  await app.wait(10);
  const { toggle } = DOMTokenList.prototype;
  // True only after the first restart and while the cache is there. The recovery's restart brings
  // the count to 2, and the dashboard can be drawn.
  let breaks = () => localStorage.getItem("dataCache") !== null && app.restarts === 1;
  // A plain function, because an arrow would not receive the token list as `this`, which the real
  // `toggle` needs.
  vi.spyOn(DOMTokenList.prototype, "toggle").mockImplementation(function (this: DOMTokenList, ...args) {
    if (args[0] === "behindHost" && breaks()) throw new TypeError("the dashboard is broken");
    return toggle.apply(this, args);
  });
  await app.restart();
  await app.until(() => document.querySelector(".homescreen.live"));
  expect(app.restarts).toBe(2);
  await app.wait(10);

  // The session still holds the mark of the first recovery, so this failure causes no further
  // restart: 2 and the test's own make 3.
  breaks = () => true;
  await app.restart();
  await app.wait(30);
  await app.sees("The app could not start.");
  expect(app.restarts).toBe(3);

  // Where nothing can be stored, nothing says that it has started anew already.
  sessionStorage.clear();
  // With the old mark cleared and no new one storable, `recoverStart` offers the button without
  // restarting: 3 and the test's own make 4.
  vi.spyOn(Storage.prototype, "setItem").mockImplementation(() => {
    throw new Error("no storage");
  });
  await app.restart();
  await app.wait(30);
  await app.sees("The app could not start.");
  expect(app.restarts).toBe(4);
});
