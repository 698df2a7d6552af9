/*
 * Follows an owner through the dashboard: start, menu, tiles, and the states in which the internet
 * or a feature is missing. A test arranges the simulated home, starts or restarts the app, and
 * then looks at the page, the router's log or both. Delayed answers stretch the moment between
 * what the app has stored and what it reads afresh, so that this moment can be examined. The tests
 * share the variable owner, so they must run one after the other.
 */
import { expect, test } from "vitest";
import { orders } from "../simulator/orders";
import { type Person, person } from "./person";

/**
 * Set at the start of each test, before says or any other helper reads it.
 */
let owner: Person;

const says = (text: string) => owner.sees(owner.page.locator(".networkName").filter({ hasText: text }));

test("a start shows the home as it was left, and reads the router once", async () => {
  owner = await person({ signedIn: "local" });
  // Answers are stored a second after they came.
  await owner.wait(2);
  // Forgets the requests of the first start, so that the counts below belong to the restart alone.
  owner.world.log.clear();
  // Holds the password check back for four seconds. Meanwhile the page can show only what it had
  // stored, which the count of 0 device reads confirms.
  orders.answer(owner.world, { action: "/core/CheckAdminPassword", delay: 4000 });
  await owner.restart();
  await says("Harbour Home is Online");
  await owner.sees("12");
  await owner.sees("Guest Access");
  expect(owner.world.log.count("/devicelist/GetDevices")).toBe(0);

  await owner.until(() => owner.page.locator(".homescreen.live").count());
  // Transactions share one name, so size tells them apart: one with 12 actions becomes "start-up",
  // one with 3 keeps its name and does not disturb the count.
  const asked = owner.world.log.entries.map(({ what, detail }) =>
    what === "/core/Transaction" && (detail as unknown[]).length > 10 ? "start-up" : what,
  );
  for (const read of [
    ...["start-up", "/devicelist/GetDevices", "/wirelessap/GetRadioInfo"],
    "/guestnetwork/GetGuestNetworkSettings",
  ]) {
    // The name is compared along with the count, so that a failure tells which read was missing or
    // repeated.
    expect([read, asked.filter((what) => what === read).length]).toEqual([read, 1]);
  }
  await owner.checkAccess();
  expect(owner.errors).toEqual([]);
});

test("the menu leads to a feature and the back key to the dashboard", async () => {
  owner = await person({ signedIn: "local" });
  await owner.tap("Menu");
  await owner.sees("Skylane Tools");
  await owner.checkAccess();

  owner.world.phone.pressBack();
  await owner.seesNo(owner.page.locator("#menuComponent"));
  await owner.tap("Menu");
  await owner.sees("Skylane Tools");
  await owner.tap("Guest Access");
  // The dashboard has the words "Guest Access" too, so the heading is looked for on the page that
  // is not inert.
  await owner.sees(owner.page.locator(".page:not([inert]) h1").filter({ hasText: "Guest Access" }));
  await owner.seesNo(owner.page.locator("#menuComponent"));
  await owner.tap("Back");
  await says("Harbour Home is Online");
  expect(owner.errors).toEqual([]);
});

test("rows that unfold at the menu's foot come into sight", async () => {
  owner = await person({ signedIn: "local" });
  await owner.tap("Menu");
  await owner.tap("Advanced Settings");
  const last = owner.page.locator(".subMenu li").last();
  // The row's lower edge must not lie below the window's. This is polled, as unfolding and
  // scrolling take time.
  const isInSight = () => last.evaluate((row) => row.getBoundingClientRect().bottom <= innerHeight);
  await owner.poll(isInSight).toBe(true);
});

test("a title that was too long for a narrow screen grows when the phone is turned", async () => {
  owner = await person({ signedIn: "local", language: "de-DE" });
  await owner.page.setViewportSize({ width: 320, height: 568 });
  await owner.open("vantrel_local_network_settings");
  const title = owner.page.locator(".page:not([inert]) h1", { hasText: "Lokales Netzwerk" });
  const ownSize = () => title.evaluate((h1) => h1.style.fontSize);
  // A size in the element's own style means that the title was shrunk; an empty one means that the
  // style sheet's size applies again.
  await owner.poll(ownSize).not.toBe("");
  await owner.page.setViewportSize({ width: 568, height: 320 });
  await owner.poll(ownSize).toBe("");
});

test("who goes on without the internet sees that it is gone", async () => {
  owner = await person({ signedIn: "local" });
  orders.internetDown(owner.world, {});
  // The outage comes before the restart, so that the app meets it while starting.
  await owner.restart();
  await owner.until("Continue without internet");
  await owner.tap("Continue without internet");
  await says("Harbour Home is Offline");
  await owner.checkAccess();
});

test("in bridge mode the dashboard says so, and why a feature rests", async () => {
  owner = await person({
    signedIn: "local",
    arrange({ router }) {
      router.settings.wan.wanType = "Bridge";
    },
  });
  await owner.sees("Bridge Mode");
  await owner.tap("Your router is in bridge mode.");
  await owner.sees("This feature is unavailable when your router is in bridge mode.");
  expect(await owner.page.locator(".unavailableFeature h1").textContent()).toBe("Bridge Mode");
  await owner.checkAccess();
  await owner.tap("Back");
  await says("Harbour Home is Online");
});

test("the tiles keep their places from the start on, while the controlled devices are still being read", async () => {
  owner = await person({ signedIn: "local", scene: "bedtime" });
  await owner.until("Leo's tablet");
  await owner.wait(6);
  // Keeps the router's data away long enough to measure the tile before the tablet appears.
  // Without the delay both measurements could fall after it.
  orders.answer(owner.world, { action: "/core/CheckAdminPassword", delay: 4000 });
  await owner.restart();
  const slow = owner.page.locator(".tile.vantrel_troubleshooting");
  await owner.sees(slow);
  await owner.sees("Guest Access");
  await owner.seesNo("Leo's tablet");
  const before = await slow.boundingBox();
  await owner.until("Leo's tablet");
  // Compares position and size together, so a tile that only grew would fail as well.
  expect(await slow.boundingBox()).toEqual(before);
});

test("a tap that was meant for one tile hits no other when a banner moves them", async () => {
  owner = await person({ signedIn: "local" });
  await owner.wait(5);
  // Asks which element a tap at this point would hit. It has to be a tile at first, or the later
  // false would prove nothing.
  const isTileInReach = () =>
    owner.page.evaluate(() => document.elementFromPoint(195, 500)?.closest(".tile") != null);
  expect(await isTileInReach()).toBe(true);
  const atOnce = await owner.page.evaluate(
    () =>
      new Promise<boolean>((resolve) => {
        // Looks from within the page, right after the banner enters the document. A question from
        // the test would need a round trip and could come after the tiles are in reach again.
        new MutationObserver((_, observer) => {
          if (!document.querySelector(".dashboardHerald")) return;
          observer.disconnect();
          resolve(document.elementFromPoint(195, 500)?.closest(".tile") != null);
        }).observe(document.body, { childList: true, subtree: true });
        // Sent only once the observer is in place, or the banner's arrival could be missed.
        window.sandbox?.globalEvent.emit("heralds:fwUpdate");
      }),
  );
  expect(atOnce).toBe(false);
  await owner.poll(isTileInReach).toBe(true);
});
