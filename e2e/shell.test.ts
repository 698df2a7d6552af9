/*
 * Tests the frame around the screens: navigation, starting, failed loads, broken storage, messages
 * from a native host and the on-screen keyboard. Each test assigns the shared owner before it uses
 * any helper, because history reads whichever page the owner has at that moment. Faults go in
 * through the simulated world when they concern the phone, and through page routes when they
 * concern files that the page loads. Where a fault is temporary, the test takes it away again and
 * expects the same page to recover.
 */
import { expect, test } from "vitest";
import { orders } from "../simulator/orders";
import { iPhone } from "../simulator/phone/phone";
import { World } from "../simulator/world";
import { type Person, person } from "./person";

let owner: Person;

const landing = "Already using a Vantrel product?";
/**
 * The stored history is read inside the page, and a missing entry counts as an empty list.
 */
const history = () =>
  owner.page.evaluate(() => JSON.parse(sessionStorage.getItem("navigationHistory") ?? "[]"));

test("a screen leads to the next and back, and a new start finds the way again", async () => {
  // Anybody may name a device. This one would like to run a script in the app.
  const arrange = (world: World) =>
    orders.deviceRenames(world, { name: "Vacuum", to: "<img src=x onerror=alert(1)>" });
  owner = await person({ signedIn: "local", screen: "vantrel_devicelist", arrange });
  // The name has to be found as visible text, brackets and all. Had it been put in as markup,
  // there would be an image element here and no text to tap.
  await owner.tap(/<img src=x onerror=alert\(1\)>/);
  await owner.sees("192.168.1.");
  await owner.checkAccess();

  // One return goes by the owner's back() and the next by the Back button on the screen, so both
  // ways have to lead to the list.
  await owner.back();
  await owner.tap(/Living room TV/);
  await owner.sees("192.168.1.");
  await owner.tap("Back");
  await owner.sees("Maya's phone");

  await owner.restart();
  await owner.until(/Harbour Home is Online/);
  // A restart begins with a fresh history, so Back cannot lead into a screen from before it.
  expect(await history()).not.toContain("vantrel_devicelist");
  expect(owner.errors).toEqual([]);
});

test("at home the sign-in opens by itself, and the landing screen is one step back", async () => {
  owner = await person({ isIdle: true });
  await owner.sees("Router Password");
  // The landing screen is not in the history although Back leads to it. Code that counts entries
  // must not take a single one to mean that there is nowhere to go back to.
  expect(await history()).toEqual(["vantrel_login"]);
  await owner.tap("Back");
  await owner.sees(landing);
});

test("a screen whose code does not load is said so, and opens at the next try", async () => {
  owner = await person();
  await owner.sees(landing);
  const code = "**/assets/vantrel_parts.js";
  // The abort is set before the screen is opened, since its code is fetched at that point. The app
  // must say so and stay on the landing screen.
  await owner.page.route(code, (route) => route.abort());
  await owner.open("vantrel_parts");
  await owner.sees("This screen could not be opened");
  await owner.checkAccess();
  await owner.tap("OK");
  await owner.sees(landing);

  // With the route gone the second try has to fetch the code afresh. A failed load that was
  // remembered would make this step fail.
  await owner.page.unroute(code);
  await owner.open("vantrel_parts");
  await owner.sees("Hostile names");
});

test.each(["missing", "failing", "silent"] as const)(
  "a phone whose plugins are all %s still gets its first screen",
  async (fault) => {
    const world = new World();
    // The faults are set before the person starts, because the first screen must come up without a
    // single working plugin.
    for (const service of world.phone.services) world.phone.faults.set(service, fault);
    owner = await person({ world });
    await owner.sees(landing);
    await owner.tap("Log in");
    await owner.sees("Use router password");
    expect(owner.errors).toEqual([]);
  },
);

test("an app that could not start offers another try", async () => {
  owner = await person();
  const { page } = owner;
  const phone = "**/__home/phone.js";
  await page.route(phone, async (route) => {
    const response = await route.fetch();
    // Only the list of services is broken, and the rest of the script stays as served. For
    // example, "services":["a","b"] becomes "services":null. The pattern ends at the first closing
    // bracket, so the list may not contain nested ones.
    const body = (await response.text()).replace(/"services":\[[^\]]*\]/, '"services":null');
    await route.fulfill({ response, body });
  });
  await page.reload();
  await owner.sees(page.getByText("The app could not start."));
  await owner.checkAccess();
  // The route has to go before the tap, or the next try would get the same broken script.
  await page.unroute(phone);
  await owner.tap(page.getByRole("button", { name: "Try again" }));
  await owner.sees(landing);
});

test("stored values that are broken are dropped, and the app starts", async () => {
  owner = await person();
  await owner.sees(landing);
  for (const key of ["usercredentials", "originalCredentials", "dataCache"]) {
    owner.world.phone.secrets.set(key, "{broken");
  }
  await owner.page.evaluate(() => {
    const keys = ["dataCache", "discoveredRoutersCache", "db.cache", "db.connectivity", "usercredentials"];
    for (const key of keys) localStorage.setItem(key, "{broken");
    for (const key of ["navigationHistory", "setupPage"]) sessionStorage.setItem(key, "{broken");
    for (const store of [localStorage, sessionStorage]) {
      // The named keys above are written even if the app has not stored them yet. This loop then
      // spoils whatever else is there, so a key that is added to the app later is covered once it
      // has been stored.
      for (const key of Object.keys(store)) store.setItem(key, "{broken");
    }
  });
  await owner.restart();
  await owner.tap("Log in");
  await owner.sees("Use router password");
  expect(await history()).toEqual(["vantrel_login"]);
  // Errors are allowed here, but each must be the notice of a dropped value. A failure of another
  // kind still breaks the test.
  for (const error of owner.errors) expect(error).toContain("is broken and was dropped");
});

test("an iPhone's host signs in, sends the user nowhere that does not exist, and switches the network", async () => {
  const world = new World();
  // The device is set on the world before the person starts, so the app comes up as on an iPhone
  // from its first line.
  world.phone.device = iPhone;
  owner = await person({ world });
  const send = (event: string, fields: Record<string, unknown>) => orders.hostSends(world, { event, fields });
  await owner.sees(owner.page.locator(".landing"));
  const serialNumber = "47A1C0003001";
  send("showLocalLoginDashboard", {
    ...{ serialNumber, adminPassword: "Harbour-2026!" },
    ...{ routerFriendlyName: "Harbour Home", ip: "192.168.1.1" },
  });
  await owner.sees(/Harbour Home is Online/);

  send("navigateFromNative", { path: "page/vantrel_nowhere/index" });
  await owner.sees("This screen could not be opened");
  await owner.tap("OK");
  await owner.sees(/Harbour Home is Online/);

  const isRestarted = () => owner.page.evaluate(() => sessionStorage.getItem("restart"));
  expect(await isRestarted()).toBeNull();
  let loads = 0;
  // The listener is added after the first load, so loads stays at 0 until the host's message
  // really reloads the page. Without the count, the dashboard already on the screen would satisfy
  // the next check.
  owner.page.on("load", () => loads++);
  send("RestartNimbra", { serialNumber, networkId: "12" });
  await owner.until(() => loads > 0);
  await owner.sees(/Harbour Home is Online/);
  expect(await isRestarted()).toBe("true");
});

test.each([true, false])(
  "a form has all the room above the keyboard, which resizes the window: %s",
  async (keyboardResizes) => {
    owner = await person({ signedIn: "local", screen: "vantrel_guest_access" });
    orders.phoneHas(owner.world, { hardwareKeyboard: false });
    orders.keyboardResizes(owner.world, { on: keyboardResizes });
    await owner.type("Wi-Fi Password", "row-away-2026");
    await owner.wait(1);
    const form = owner.screen.locator(".inner").filter({ visible: true });
    // The form must end at 544 whether or not the window shrinks. With the keyboard gone it ends
    // at 844 again, so 300 are taken off in between. The value is polled because the layout may
    // settle a moment later.
    await owner.poll(() => form.evaluate((element) => element.getBoundingClientRect().bottom)).toBe(544);
    await owner.tap("Save");
    await owner.until("Saved.");
    await owner.poll(() => form.evaluate((element) => element.getBoundingClientRect().bottom)).toBe(844);
  },
);

test("a tap that is still waiting for its turn does not follow the user to another screen", async () => {
  owner = await person({ signedIn: "local", screen: "vantrel_port_settings" });
  // On a busy phone another navigation can come between a tap and its work.
  await owner.page.evaluate(() => {
    const leave = () => window.sandbox?.globalEvent.emit("navigate", "vantrel_homescreen");
    // The listener sits on the window, so the click reaches it after the elements below have
    // handled it: the tap's own work is begun, and then the user is taken away. It fires once, so
    // that later clicks do not navigate.
    addEventListener("click", leave, { once: true });
  });
  await owner.tap(/Single Port Forwarding/i);
  // The pause gives the late work time to arrive. Checking at once would pass even if it still
  // moved the user afterwards.
  await owner.wait(2);
  expect(await owner.page.evaluate(() => localStorage.getItem("currentPath"))).toBe("vantrel_homescreen");
});
