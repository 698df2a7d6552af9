/*
 * Drives the app through the texts, fields and buttons that a user sees, against a simulated
 * world. The tests arrange rules in that world, open the websites page for the tablet and compare
 * the rows on the page with the sites held for the device. The two are read apart because they can
 * differ, in order and while a save is under way; hence the waits before the comparisons.
 */
import { expect, test } from "vitest";
import { orders } from "../../../../../simulator/orders";
import type { World } from "../../../../../simulator/world";
import { startOnTablet, tabletAccess } from "../../../../../testing/parentalControls";
import type { App } from "../../../../../testing/startApp";

const field = "Enter site address";
const blocks = (world: World, name: string, ...sites: string[]) =>
  orders.deviceGetsRule(world, { name, sites });
const start = (arrange: (world: World) => void) => startOnTablet("editWebsites", { arrange });
const listed = (app: App) => app.texts(".site bdi");
const held = (app: App) => tabletAccess(app).blockedSites;

test("an address is blocked by its host, beside what another phone has blocked meanwhile", async () => {
  const app = await start(() => {});
  await app.seesNo("Choose from sites already entered");
  // Comes after the page has opened, so the other phone's change falls between opening and saving.
  blocks(app.world, "Leo's tablet", "videos.example");
  await app.type(field, "HTTPS://www.Games.example:8080/play?x=1");
  await app.tap("Save");
  await app.until(() => listed(app).length === 2);
  await app.wait(3);
  // changeSites() puts the new site behind those it keeps, whereas the page sorts them, so the two
  // lists differ in order.
  expect(held(app)).toEqual(["videos.example", "games.example"]);
  expect([listed(app), await app.valueIn(field)]).toEqual([["games.example", "videos.example"], ""]);
  expect(app.texts(".site:has([aria-label=Saved]) bdi")).toEqual(["games.example"]);
  expect(app.texts(".field .error").join("")).toBe("");
});

test("a name with other letters is blocked in the form in which devices look it up", async () => {
  const app = await start(() => {});
  // Pasted with the space behind it
  await app.type(field, `https://www.Bücher.example:443/${"neu".repeat(20)} `);
  // 92 characters have been typed, 60 of them in the path, yet no error may appear: the length
  // that counts is that of the trimmed address.
  await app.wait(2);
  expect(app.texts(".field .error").join("")).toBe("");
  // Leaving the field must not bring up an error either.
  document.querySelector<HTMLInputElement>(".field input")?.blur();
  await app.wait(1);
  expect(app.texts(".field .error").join("")).toBe("");
  await app.tap("Save");
  await app.until(() => listed(app).length === 1);
  // The host's ü is held in Punycode, the ASCII form that the DNS uses for such names.
  expect(held(app)).toEqual(["xn--bcher-kva.example"]);
});

/**
 * 68 characters of host alone, so trimming cannot shorten it.
 */
const long = `${"x".repeat(60)}.example`;
// Each row gives what is typed, what the field holds afterwards and the message. The first address
// is trimmed and then found to be a duplicate; the others stay as typed.
test.each([
  ["www.GAMES.example", "games.example", "This website already exists in this list."],
  [
    "games.example/a tiktok.example",
    "games.example/a tiktok.example",
    "Enter a website address, such as example.com.",
  ],
  ["games", "games", "Enter a website address, such as example.com."],
  ["http:/games.example", "http:/games.example", "Enter a website address, such as example.com."],
  [long, long, /characters/],
])("%s is refused at the field, which then holds %s", async (address, kept, message) => {
  const app = await start((world) => blocks(world, "Leo's tablet", "games.example"));
  await app.type(field, address);
  await app.tap("Save");
  // Leaves time for a wrongly sent save to show up in the held sites.
  await app.wait(3);
  await app.sees(message);
  expect([await app.valueIn(field), held(app)]).toEqual([kept, ["games.example"]]);
});

test("a refused site is not listed and stays in the field; a refused removal brings its row back", async () => {
  const app = await start((world) => blocks(world, "Leo's tablet", "games.example"));
  // The failure has to last, since both the addition and the removal below must be refused.
  orders.scene(app.world, { name: "parentalControlFails", always: true });
  await app.type(field, "videos.example");
  // The typed address must outlast both rounds, and the row must be back after the second.
  for (const taps of [["Save"], ["Remove games.example", "Delete"]]) {
    for (const name of taps) await app.tap(name);
    await app.until("Your data has not been saved");
    await app.tap("Close");
    expect([listed(app), await app.valueIn(field)]).toEqual([["games.example"], "videos.example"]);
  }
});

test("sites of other devices are chosen up to the limit, and a removal brings the field back", async () => {
  const app = await start((world) => {
    // A limit of 2 with three sites in the world, so that the limit can be reached by ticking.
    world.router.settings.parentalControl.maxRuleBlockedURLs = 2;
    blocks(world, "Leo's tablet", "a.example");
    blocks(world, "Game console", "b.example", "c.example");
  });
  await app.type(field, "half.typ");
  await app.tap("Choose from sites already entered");
  await app.tap("Cancel");
  expect(await app.valueIn(field)).toBe("half.typ");

  await app.tap("Choose from sites already entered");
  await app.sees("Select up to 2");
  await app.toggle("b.example");
  // The tablet's own a.example is ticked from the start. With b.example that makes two, so only
  // the unticked c.example is disabled.
  expect(app.texts(".row:has(input:disabled)")).toEqual(["c.example"]);
  await app.toggle("a.example");
  // Unticking a.example has freed a place, so this box can be ticked now.
  await app.toggle("c.example");
  await app.tap("Save");
  await app.until("Maximum number of sites added");
  expect(held(app)).toEqual(["b.example", "c.example"]);

  await app.tap("Remove b.example");
  await app.tap("Delete");
  // One site of two is left, so the field takes the place of the notice again.
  await app.until(field);
  expect(held(app)).toEqual(["c.example"]);
  await app.back();
  expect(app.path).toBe("vantrel_parental_controls/deviceHandle");
});

test("a router of the Ardent line only lists and removes sites", async () => {
  const app = await startOnTablet("editWebsites", { scene: "ardentWithSites" });
  expect([listed(app), app.all(".save, .field")]).toEqual([["games.example", "videos.example"], []]);
});
