/*
 * Exercises the device list and the pages behind it: renaming, reserving an address, following
 * arrivals and departures, and clearing devices that are offline. openDevices starts the app on a
 * given home and opens the list; the tests then act on the page or on the simulated home and
 * compare the two. looksRight is called at many stops to check layout and accessibility. All
 * helpers work on the shared owner, so openDevices must come first and the tests cannot overlap.
 */
import { expect, test } from "vitest";
import { crowdedHome, harbourHome } from "../simulator/home";
import { orders } from "../simulator/orders";
import type { World } from "../simulator/world";
import { type Person, person } from "./person";

let owner: Person;

/** The owner has signed in on an earlier day. */
async function openDevices(home = harbourHome(), arrange: (world: World) => void = () => {}) {
  owner = await person({ signedIn: "local", home, arrange });
  await owner.tap(/Devices/);
  await owner.sees("Connected Devices");
}

/**
 * Passes over pages that are inert or hidden, so that a row on a page beneath is not taken for one
 * the user can reach.
 */
const shown = (selector: string) => owner.page.locator(`.page:not([inert]):not([hidden]) ${selector}`);
const row = (name: string) => shown(".device").filter({ hasText: name });
/**
 * Looks the device up by its present name: after a rename the new name has to be asked for, and a
 * cleared device gives undefined.
 */
const entry = (name: string) => owner.world.router.devices.find(name);
const arrived = () => owner.wait(0.5);

/** Scrolls on until the device is there: rows far from the screen are not drawn. */
async function scrollTo(name: string) {
  // Gives up after 20 screens. The line after the loop then fails for want of the row, instead of
  // the scrolling going on forever.
  for (let screens = 0; (await row(name).count()) === 0 && screens < 20; screens++) {
    await shown(".content").evaluate((content) => content.scrollBy(0, content.clientHeight));
    await owner.wait(0.2);
  }
  await row(name).evaluate((element) => element.scrollIntoView({ block: "center" }));
}

/** What reaches over the screen's edge, or scrolls sideways */
const outside = () =>
  owner.page.evaluate(() =>
    [...document.querySelectorAll<HTMLElement>(".page:not([hidden]) *")]
      .filter((element) => {
        const { left, right, width } = element.getBoundingClientRect();
        // Allows a pixel for rounding: on a screen 320 wide a right edge at 320.8 passes and one
        // at 321.5 is reported. Elements no wider than a pixel and everything inside .choices are
        // left out.
        return width > 1 && !element.closest(".choices") && (left < -1 || right > window.innerWidth + 1);
      })
      .map((element) => element.outerHTML.slice(0, 100)),
  );

/** The router has its new addresses, and says so for five seconds. */
async function done(title: string) {
  await owner.until(() => owner.page.locator("dialog").getByText(title, { exact: true }).count());
  await owner.wait(5);
}

async function looksRight() {
  await arrived();
  expect(await outside()).toEqual([]);
  await owner.checkAccess();
}

test("a device gets a name, an icon and an address of its own", async () => {
  await openDevices();
  await looksRight();
  await owner.tap(/Leo's tablet/);
  await looksRight();

  await owner.type("Device name", "Leo's telly");
  // The first tap elsewhere only leaves the field.
  await owner.tap("Change Icon");
  await owner.tap("Change Icon");
  await looksRight();
  await owner.tap("TV");
  await arrived();
  // Name and icon are chosen by now, but the router must not hear of them before Save.
  expect(entry("Leo's tablet")?.properties).toEqual([]);
  await owner.tap("Save");
  await owner.sees("Saved");
  expect(entry("Leo's telly")?.properties.map(({ value }) => value)).toEqual(["Leo's telly", "tv-hdtv"]);

  await owner.tap("Reserve DHCP");
  await done("Reserved");
  await owner.tap("Reserved IP");
  await looksRight();
  // The reservation must name the address that the device has at this moment, so the expected
  // values come from its own connection.
  const [connection] = entry("Leo's telly")?.connections ?? [];
  expect(owner.world.router.settings.lan.dhcpSettings.reservations).toEqual([
    { macAddress: connection?.macAddress, ipAddress: connection?.ipAddress, description: "Leo's telly" },
  ]);
  await owner.tap("Remove Reservation");
  await done("Removed");
  await owner.sees("Reserve DHCP");
  expect(owner.world.router.settings.lan.dhcpSettings.reservations).toEqual([]);

  await owner.tap("Back");
  await owner.sees("Leo's telly");
  expect(owner.errors).toEqual([]);
});

test("the open list follows who comes and goes, and stays where it is", async () => {
  // Of this home's devices 57 are connected, and the headings expected below count on from there.
  await openDevices(crowdedHome(60));
  const middle = row("smart-speaker 42");
  await scrollTo("smart-speaker 42");
  await middle.focus();
  await arrived();
  const placeOf = () => middle.evaluate((element) => Math.round(element.getBoundingClientRect().top));
  // Taken once, before anything changes, so that small shifts cannot add up unnoticed from one
  // step to the next.
  const place = await placeOf();
  // However long the list is, only what is near the screen is drawn.
  expect(await shown(".deviceEntry").count()).toBe(57);
  expect(await shown(".device").count()).toBeLessThan(45);
  const isFocused = () => middle.evaluate((element) => element === document.activeElement);

  const { world, page } = owner;
  // Lets time go by until the list shows the sign of a change, then checks that the row in the
  // middle has kept its place and the focus.
  const next = async (sign: RegExp | string) => {
    await owner.skip(121);
    await owner.poll(() => shown(".device, h2").filter({ hasText: sign }).count()).toBeGreaterThan(0);
    // A row's height is no whole number of pixels.
    expect(Math.abs((await placeOf()) - place)).toBeLessThan(3);
    expect(await isFocused()).toBe(true);
  };
  // One more than the 57 makes 58. The rename that follows changes the order but not the count.
  orders.deviceJoins(world, { name: "A new watch", kind: "smart-watch" });
  await next(/Connected Devices \(58\)/);
  // From above the screen to right before the focused one
  orders.deviceRenames(world, { name: "A new watch", to: "smart-speaker 4, Zoe's" });
  await next("smart-speaker 4, Zoe's");
  // Two leave before the next look, one just before the focused row and one elsewhere, so 58
  // becomes 56.
  orders.deviceLeaves(world, { name: "smart-speaker 4, Zoe's" });
  orders.deviceLeaves(world, { name: "Front door" });
  await next(/Connected Devices \(56\)/);
  expect(await row("smart-speaker 4, Zoe's").count()).toBe(0);

  // Also when the focused one itself goes to another place
  orders.deviceRenames(world, { name: "smart-speaker 42", to: "A speaker" });
  // The helper above cannot be used here, because its locator still looks for the old name.
  await owner.skip(121);
  await owner.poll(() => row("A speaker").count()).toBeGreaterThan(0);
  expect(await row("A speaker").evaluate((element) => element === document.activeElement)).toBe(true);

  // And after a look at a device
  await owner.tap(row("smart-speaker 37"));
  await owner.sees("MAC Address");
  const before = await page.evaluate(() => document.querySelector(".devicelist .content")?.scrollTop);
  world.phone.pressBack();
  await owner.sees("smart-speaker 37");
  expect(await page.evaluate(() => document.querySelector(".devicelist .content")?.scrollTop)).toBe(before);
  expect(owner.errors).toEqual([]);
});

test("devices that are gone for good are taken off the list", async () => {
  await openDevices();
  await owner.tap(/Offline Devices/);
  await looksRight();
  await owner.tap("Edit");
  await owner.tap(shown(".device").filter({ hasText: "Old phone" }));
  await looksRight();
  await owner.tap("Clear");
  await owner.sees("Offline Devices (2)");
  // One device was marked, so it alone must be gone from the router while the others stay.
  expect(entry("Old phone")).toBeUndefined();
  expect(entry("Holiday projector")).toBeDefined();

  await owner.tap("Edit");
  await owner.tap("Clear All");
  await owner.sees(/Are you sure/);
  await looksRight();
  await owner.tap(owner.page.locator("dialog .confirm"));
  await owner.sees("Offline Devices (0)");
  await looksRight();
  owner.world.phone.pressBack();
  await owner.sees("Connected Devices");
  await owner.seesNo(shown(".offline"));
  expect(owner.errors).toEqual([]);
});

/**
 * Without a blank there is no natural place to break the line, so a layout that does not break
 * inside words would be pushed over the edge.
 */
const endless = "Theveryendlessnameofadevicethatsomebodytypedwithoutasingleblankbecausetheycould";

test.each([false, true])(
  "on a small phone every screen keeps its place, right to left: %s",
  async (isRightToLeft) => {
    // The difficult names are in place before the app starts, so the list shows them from its
    // first drawing on.
    await openDevices(harbourHome(), (world) => {
      world.router.settings.guestNetwork.isGuestNetworkEnabled = true;
      orders.deviceRenames(world, { name: "Front door", to: endless });
      orders.deviceRenames(world, { name: "Office", to: `${endless} too` });
      orders.deviceRenames(world, { name: "Old phone", to: `${endless} long ago` });
      // Must appear as plain text. Read as markup, it would close the list item and add an element
      // of its own.
      orders.deviceJoins(world, {
        name: "</li><b onclick=alert(1)>Guest",
        kind: "smartphone",
        isGuest: true,
      });
    });
    const { page, world } = owner;
    await page.setViewportSize({ width: 320, height: 568 });
    if (isRightToLeft) {
      await page.evaluate(() => {
        // Turns only the direction and leaves the language alone, so both runs can look for the
        // same English texts.
        document.documentElement.dir = "rtl";
        document.documentElement.classList.add("rightToLeft");
      });
    }
    await looksRight();
    for (const name of [endless, "Guest"]) {
      // The first match is taken because the long name is also the beginning of the one given to
      // "Office".
      await owner.tap(row(name).first());
      await owner.sees("MAC Address");
      await looksRight();
      world.phone.pressBack();
      await owner.sees("Connected Devices");
      await arrived();
    }
    await owner.tap(/Learn more/);
    await looksRight();
    world.phone.pressBack();
    await arrived();
    await owner.tap(/Offline Devices/);
    await looksRight();
    await owner.tap("Edit");
    await looksRight();
    expect(owner.errors).toEqual([]);
  },
);
