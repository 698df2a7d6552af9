/*
 * Walks a parent through a device's rule in the parental controls, and an owner through the log of
 * network threats. The two rule tests get to a device with openRule, save on the page, and then
 * wait until accessOf shows the change in the simulated router. The log test changes nothing and
 * watches how many rows are there. No test relies on what another has left behind, since each
 * makes its own person.
 */
import { expect, test } from "vitest";
import { orders } from "../simulator/orders";
import { accessOf } from "../simulator/router/rules";
import { type Person, person } from "./person";

const tablet = "Leo's tablet";

async function openRule(parent: Person, name: string) {
  await parent.open("vantrel_parental_controls");
  await parent.tap(name);
}

/** Drags slowly and rests before it lets go, so that only the distance counts. */
async function swipe(user: Person, pixels: number) {
  const { page } = user;
  // Starts at 195, which the centre check further down also takes as the middle; a negative
  // distance drags to the left.
  await page.mouse.move(195, 190);
  await page.mouse.down();
  await page.mouse.move(195 + pixels, 190, { steps: 8 });
  await user.wait(0.4);
  await page.mouse.up();
}

test("a parent swipes to an age preset and blocks games as well", async () => {
  const parent = await person({ signedIn: "local", scene: ["contentFilter", "bedtime"] });
  await openRule(parent, tablet);
  await parent.tap("Block by Category");
  await parent.tap("Got it");
  await parent.sees("Swipe or tap the arrow");
  await parent.wait(1);
  await swipe(parent, -50);
  await parent.sees("Adult Topics");
  await parent.tap("Leisure/Entertainment");
  await parent.toggle("Block Games");
  await parent.checkAccess();
  await parent.tap("Save");

  // Reads the router anew at each call, because the rule arrives there some time after the tap on
  // Save.
  const blocked = () => accessOf(parent.world.router, tablet).blockedCategories;
  await parent.until(() => blocked().length > 0);
  expect(blocked()).toHaveLength(45);
  expect(blocked()).toContain(33);
  await parent.until("Pause Internet Access");
  await parent.sees("Child");

  // At the next visit the saved preset stands in the middle.
  await parent.tap("Block by Category");
  // Distance of the active slide's centre from the middle: one at x 20 that is 350 wide has its
  // centre at 195 and gives 0.
  const offCenter = async () => {
    const { x, width } = (await parent.page.locator(".slide:not([inert])").boundingBox()) as DOMRect;
    return Math.abs(x + width / 2 - 195);
  };
  await parent.wait(1);
  await parent.poll(offCenter).toBeLessThan(2);
});

test("a site is blocked for the tablet and copied to the console", async () => {
  const parent = await person({
    signedIn: "local",
    scene: "bedtime",
    // Gives the console a rule before the app starts, so that openRule finds it in the list.
    arrange: (world) => orders.deviceGetsRule(world, { name: "Game console" }),
  });
  const isBlockedFor = (name: string) => () =>
    accessOf(parent.world.router, name).blockedSites.includes("videos.example");
  await openRule(parent, tablet);
  await parent.tap(/websites/i);
  // Typed with scheme, www and path; the router must end up with the bare videos.example.
  await parent.type("Enter site address", "https://www.videos.example/cats");
  await parent.tap("Save");
  await parent.until(isBlockedFor(tablet));
  await parent.sees("Blocked");
  await parent.checkAccess();

  await openRule(parent, "Game console");
  await parent.tap(/websites/i);
  await parent.tap("Choose from sites already entered");
  await parent.toggle("videos.example");
  await parent.tap("Save");
  await parent.until(isBlockedFor("Game console"));
});

test("the owner sees what was stopped, and flings through all 500 entries of a log", async () => {
  const owner = await person({ signedIn: "cloud", scene: "networkSecurity" });
  const { page } = owner;
  await owner.tap("Menu");
  await owner.tap("Network Security");
  await owner.until("1030");
  await owner.wait(3);
  await owner.checkAccess();
  await owner.tap("Network Threats Blocked");
  await owner.until("Threats in the last 30 days: 420");
  await owner.checkAccess();

  const rows = page.locator(".log li");
  // Scrolling to the last row brings the next 50. The loop expects 50, 100 and so on up to 450,
  // and its ninth scroll leads to the 500 checked below.
  for (let shown = 50; shown < 500; shown += 50) {
    await owner.poll(() => rows.count()).toBe(shown);
    await rows.last().evaluate((row) => row.scrollIntoView());
  }
  await owner.poll(() => rows.count()).toBe(500);
  expect(await rows.last().textContent()).toContain("DNS amplification");
});
