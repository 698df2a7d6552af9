/*
 * Checks that the tiles and menu rows open their screens, first in a settled app and then while
 * the sign-in is still under way. The ways are data: names to tap in order, and a pattern for the
 * path that must follow. Both tests walk the same lists through `open` and `goHome`, so each way
 * has to start from the dashboard and lead back to it. The second test also demands that no login
 * screen and no further restart comes in between.
 */
import { expect, test } from "vitest";
import { orders } from "../../simulator/orders";
import { type App, startApp } from "../startApp";
import { watch } from "./truth";

/** What is tapped one after the other, and the path of the screen that this opens, as a pattern */
type Way = [taps: string[], screen: RegExp];

/**
 * For example, `ways({ Help: "help" }, "Menu")` gives the taps Menu, Help and the pattern
 * `^vantrel_help$`. The anchors matter: without the last one, `vantrel_help/about` would pass for
 * Help too. The screens are pattern source, so one entry can allow two paths.
 */
const ways = (screens: Record<string, string>, ...before: string[]): Way[] =>
  Object.entries(screens).map(([name, screen]) => [[...before, name], new RegExp(`^vantrel_${screen}$`)]);

const always = [
  ...ways({
    Devices: "devicelist",
    Nodes: "router_admin/nodes",
    "Wi-Fi": "wireless",
    "Guest Access": "guest_access",
    "Vantrel Vigil": "monitoring",
    "Parental Controls": "parental_controls",
    "Internet slow?": "troubleshooting/troubleshooter",
  }),
  ...ways(
    {
      Devices: "devicelist",
      "Safe Browsing": "safe_browsing",
      "Wi-Fi Settings": "wireless",
      "Guest Access": "guest_access",
      "Vantrel Vigil": "monitoring",
      "Parental Controls": "parental_controls",
      "Network Security": "network_security",
      Priority: "prioritization",
      // Whether the phone is at home may not be known yet.
      "Speed Check": "nodes_speed_test/(selection|intro)",
      "Network Administration": "router_admin",
      Help: "help",
      "Set Up a New Product": "add_devices",
      "Vantrel Store": "store",
      About: "help/about",
    },
    "Menu",
  ),
  ...ways(
    {
      "Internet Settings": "node_internet_settings",
      "Port Settings": "port_settings",
      "Wi-Fi MAC Filters": "mac_filtering",
      "Local Network Settings": "local_network_settings",
    },
    "Menu",
    "Advanced Settings",
  ),
];
/**
 * These are tried only when signed in through the cloud, so a new entry that a local sign-in
 * offers too belongs in `always`.
 */
const withAccount = [
  ...ways({ "Vantrel Tallyo": "tallyo" }),
  ...ways({ Notifications: "notifications", "My Account": "account" }, "Menu"),
];

async function open(app: App, [taps, screen]: Way): Promise<void> {
  for (const name of taps) await app.tap(name);
  await app.until(() => screen.test(app.path), 3);
}

/** Motion sensing first shows a spinner, which takes no back key, and then a popup. */
async function goHome(app: App): Promise<void> {
  // Already on the dashboard, it presses nothing. The bound of 30 turns a screen that never lets
  // go into a failed check instead of an endless loop.
  for (let presses = 0; presses < 30 && app.path !== "vantrel_homescreen"; presses++) await app.back();
  expect(app.path).toBe("vantrel_homescreen");
}

test("once all has settled, every tile and every row of the menu opens its screen", async () => {
  const app = await startApp({ signedIn: "cloud", scene: ["everyService", "motion", "twoHomes"] });
  await app.wait(10);
  const networks = ways({ "Harbour Home": "login/networkSelectPage" }, "Menu");
  for (const way of [...always, ...withAccount, ...networks]) {
    await open(app, way);
    // The path is checked again after three seconds, so a screen that opens and is then replaced
    // fails.
    await app.wait(3);
    expect(app.path).toMatch(way[1]);
    await goHome(app);
  }
  expect(app.errors).toEqual([]);
});

test.each([
  ["with the router's password", "local", {}],
  ["with the account", "cloud", {}],
  ["with the account, away from home", "cloud", { away: true }],
] as const)(
  "they do so before the sign-in %s has ended",
  { timeout: 180_000 },
  async (_, signedIn, where) => {
    const app = await startApp({ signedIn, ...where, scene: ["everyService", "motion"] });
    await app.wait(10);
    orders.routerTakes(app.world, { answer: 1.5 });
    const token = "POST /authorization-service/oauth/v2/token";
    orders.answer(app.world, { action: token, delay: 3000, times: "always" });
    const all = signedIn === "cloud" ? [...always, ...withAccount] : always;
    // The round first opens the way before its own in the list. At index 0, `at(-1)` gives the
    // last way, so the first round has a predecessor too.
    for (const [index, way] of all.entries()) {
      await app.restart();
      // Read after the restart just made, so the comparison at the end finds only restarts that
      // the app makes on its own.
      const { restarts } = app;
      app.visited.length = 0;
      // One screen is left at once, and the next one stays while the sign-in ends.
      await open(app, all.at(index - 1) as Way);
      await goHome(app);
      await open(app, way);
      // The fourth second in a row of a false message fails here.
      await watch(app, 8, 3);
      expect(app.path).toMatch(way[1]);
      await goHome(app);
      expect(app.visited.filter((path) => path.startsWith("vantrel_login"))).toEqual([]);
      expect([app.credentials.loginType, app.restarts]).toEqual([signedIn, restarts]);
    }
  },
);
