/*
 * Runs the filter screen in the started app against a simulated router, by taps and visible texts,
 * and then looks at what the router holds for the tablet. Most tests walk the carousel from "Off",
 * save, and compare the blocked categories. The others cover routers with missing or incomplete
 * lists, a refused save, and the ways into and out of the screen.
 */
import { expect, test } from "vitest";
import { orders } from "../../../../../simulator/orders";
import { startOnTablet, tabletAccess } from "../../../../../testing/parentalControls";
import type { App } from "../../../../../testing/startApp";

const path = "vantrel_parental_controls/setBastionFilters";
const rulePath = "vantrel_parental_controls/deviceHandle";
const malicious = [82, 94, 95, 74, 75, 79, 78, 92];
/**
 * The simulated router's own Teen list. Its seven IDs replace the app's thirteen, which shows
 * whose list won.
 */
const routersTeen = [1, 3, 6, 11, 14, 25, 47];

/**
 * Empty while no device has a filter, so [] stands for "Off" in the tests below.
 */
const profiles = (app: App) =>
  app.world.router.settings.networkSecurity.engineConfigs.profiles.deviceSpecificProfiles;
const canSave = (app: App) => app.all(".save:enabled").length > 0;

/**
 * From "Off", one step leads to Child, three to Teen and four to Adult.
 */
async function move(app: App, arrow: "Next" | "Previous", times: number) {
  for (let count = 0; count < times; count++) await app.tap(arrow);
}

/**
 * The screen goes back to the rule only after a successful save, so the new path tells that the
 * save is over.
 */
async function save(app: App) {
  await app.tap("Save");
  await app.until(() => app.path === rulePath);
}

test("the router's own preset is saved with a change, which returns after the filter was off", async () => {
  const app = await startOnTablet("setBastionFilters", { scene: "contentFilter" });
  await app.sees("Swipe or tap the arrow");
  expect(canSave(app)).toBe(false);
  await move(app, "Next", 3);
  await app.tap("Leisure/Entertainment");
  await app.toggle("Block Games");
  await save(app);
  expect(profiles(app)).toMatchObject([{ description: "Teen" }]);
  // The order follows from the steps: the router's list, then the malicious IDs that `presetsWith`
  // adds, then 33 for Games, appended by the toggle.
  expect(tabletAccess(app).blockedCategories).toEqual([...routersTeen, ...malicious, 33]);

  await app.open(path);
  await move(app, "Previous", 3);
  await save(app);
  expect(profiles(app)).toEqual([]);
  // Switching off the filter of one device must leave the service running for the network.
  expect(app.world.router.settings.networkSecurity.isNetworkSecurityEnabled).toBe(true);

  await app.open(path);
  // The router has no profile to read Teen's change from now. It comes from the list stored on the
  // phone, which the draft picks up on leaving "Off".
  await move(app, "Next", 3);
  await app.sees("Leisure/Entertainment Some Allowed");
});

test("a group is blocked and allowed as a whole, but never reads All Blocked with an unsupported category", async () => {
  const app = await startOnTablet("setBastionFilters", {
    scene: "contentFilter",
    arrange: ({ router: { settings } }) => {
      const { supportedCategories = [] } = settings.networkSecurity;
      settings.networkSecurity.supportedCategories = supportedCategories.filter(
        ({ categoryID }) => categoryID !== 59,
      );
    },
  });
  await move(app, "Next", 3);
  await app.sees("Adult Topics Some Allowed 15");
  // The first tap turns the partly blocked group into a blocked one, the second allows it.
  // Shopping/Auctions reads the same both times, since its one row is blocked but the group has
  // more categories than that.
  for (const status of ["All Blocked", "All Allowed"]) {
    await app.toggle("Block Adult Topics");
    await app.sees(`Adult Topics ${status}`);
    await app.toggle("Block Shopping/Auctions");
    await app.sees("Shopping/Auctions Some Allowed 1");
  }
});

test("a router that lists neither categories nor presets still takes the app's own presets", async () => {
  const app = await startOnTablet("setBastionFilters", {
    scene: "contentFilter",
    arrange({ router: { settings } }) {
      // The three named fields are taken out so that `rest` is what a router without them would
      // send.
      const { supportedCategories, predefinedFilters, maxTotalAllowedURLs, ...rest } =
        settings.networkSecurity;
      settings.networkSecurity = rest;
    },
  });
  await app.tap("Next");
  // Without supported categories the group has no rows, hence the 0.
  await app.sees("Adult Topics All Allowed 0");
  await save(app);
  // Child's 36 categories and the 8 malicious ones are sent although none of the 36 has a row.
  expect(tabletAccess(app).blockedCategories).toHaveLength(44);
});

test("one incomplete preset or category of the router does not hide the others", async () => {
  const app = await startOnTablet("setBastionFilters", {
    scene: "contentFilter",
    arrange({ router: { settings } }) {
      const { supportedCategories = [], predefinedFilters = [] } = settings.networkSecurity;
      // One category without an ID goes to the end, and one preset without a list to the front,
      // ahead of the intact ones.
      supportedCategories.push({} as (typeof supportedCategories)[0]);
      predefinedFilters.unshift({ filterName: "Global" } as (typeof predefinedFilters)[0]);
    },
  });
  await move(app, "Next", 3);
  await app.sees("Adult Topics Some Allowed 15");
  await save(app);
  expect(tabletAccess(app).blockedCategories).toEqual([...routersTeen, ...malicious]);
});

test("malicious websites are allowed only after a warning", async () => {
  const app = await startOnTablet("setBastionFilters", { scene: "contentFilter" });
  await move(app, "Next", 4);
  await app.toggle("Block Malicious Websites");
  // The back key answers the warning like Cancel, so the group is still blocked.
  await app.back();
  await app.sees("Malicious Websites Blocked");
  await app.toggle("Block Malicious Websites");
  await app.tap("Allow");
  await app.toggle("Block Untested Websites");
  await save(app);
  // One tap on Allow has removed all eight malicious IDs, and 90 is the untested group.
  expect(tabletAccess(app).blockedCategories).toEqual([90]);
});

test("with network security there is no row for malicious websites, and presets still block them", async () => {
  const app = await startOnTablet("setBastionFilters", {
    scene: "networkSecurity",
    signedIn: "cloud",
    away: true,
  });
  await move(app, "Next", 4);
  // The row is hidden, but its IDs stay in the draft and are saved with Adult.
  await app.seesNo("Malicious Websites");
  await save(app);
  expect(tabletAccess(app).blockedCategories).toEqual(malicious);
});

test("after a refusal the choice stays, and the next Save sends it", async () => {
  const app = await startOnTablet("setBastionFilters", { scene: "contentFilter" });
  orders.scene(app.world, { name: "parentalControlFails" });
  await app.tap("Next");
  await app.tap("Save");
  await app.until("Your data has not been saved");
  await app.tap("Close");
  // Neither the router nor the phone's own store may keep a choice that was refused.
  expect([profiles(app), localStorage.getItem("pcBlockListStored")]).toEqual([[], null]);
  // Nothing is chosen again before this: the draft has survived the failure and still counts as
  // edited.
  await save(app);
  expect(tabletAccess(app).blockedCategories).toHaveLength(44);
});

test("the introduction leads to the filter, whose back key drops the choice and skips the introduction", async () => {
  const app = await startOnTablet("bastionFilterBlockingIntro", { scene: "contentFilter" });
  await app.tap("Got it");
  await app.tap("Next");
  expect(canSave(app)).toBe(true);
  await app.back();
  // Back leads to the rule, not to the introduction, and nothing was sent.
  expect([app.path, profiles(app)]).toEqual([rulePath, []]);
  await app.open(path);
  await app.sees("Swipe or tap the arrow");
});

test("what a read brings during the introduction is shown, though the filter was drawn before", async () => {
  const app = await startOnTablet("setBastionFilters", { scene: "contentFilter" });
  await move(app, "Next", 3);
  await save(app);
  await app.wait(2);
  await app.open("vantrel_parental_controls/bastionFilterBlockingIntro");
  // Time for the filter screen to be drawn ahead, with Teen in its draft.
  await app.wait(1);

  // Another phone has switched the filter off.
  profiles(app).length = 0;
  const { readSettings } = await import("../../../../shared/parentalControls/read");
  // The draft has no edits, so this read may replace it, and "Off" is shown instead of Teen.
  await app.finish(readSettings());
  await app.tap("Got it");
  await app.sees("Swipe or tap the arrow");
});
