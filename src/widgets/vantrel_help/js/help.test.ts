import { expect, test, vi } from "vitest";
import { orders } from "../../../../simulator/orders";
import { reported } from "../../../../testing/account";
import { startApp } from "../../../../testing/startApp";

const site = "https://www.vantrel.example";

test("one topic is open at a time, and none at the next visit", async () => {
  const app = await startApp({ signedIn: "local", screen: "vantrel_help" });
  const openTopics = () => app.texts(".helpCenter details[open] summary");
  await app.tap("Setup");
  await app.tap("Hardware");
  expect(openTopics()).toEqual(["Hardware"]);
  await app.tap("Node keeps restarting");
  expect(app.world.phone.browser).toBe(`${site}/us/support-article?articleNum=333429#Restarting`);
  orders.phoneClosesBrowser(app.world);
  await app.tap("Contact Us");
  expect(app.path).toBe("vantrel_router_admin/chooseRegion");
  await app.open("vantrel_help");
  expect(openTopics()).toEqual([]);
});

test("the help leads to the page on drives, reports that, and comes back", async () => {
  const app = await startApp({ signedIn: "local", scene: "usbDrives", screen: "vantrel_help" });
  const logView = vi.spyOn(app.sandbox.mintReport, "logView");
  await app.tap("External Storage");
  await app.until(() => app.path === "vantrel_external_storage/helpInfo");
  expect(logView).toHaveBeenCalledWith("Help: Browse by - External Storage");
  await app.back();
  expect(app.path).toBe("vantrel_help");
});

test.each([
  ["Dashboard", "Tiles for your nodes"],
  ["Network Administration", "We use this information only"],
  ["Speed Check", "What do the results mean?"],
  ["Devices", "a snapshot of your home network"],
  ["Guest Access", "gives your visitors the internet"],
  ["Mobile Gaming", "reduces lag"],
])("the help leads to the page on %s", async (title, text) => {
  const app = await startApp({ signedIn: "local", scene: "mobileGaming", screen: "vantrel_help" });
  await app.tap(title);
  await app.sees(new RegExp(text));
});

test("a router without Mobile Gaming has an article on priority in its place", async () => {
  const app = await startApp({ signedIn: "local", screen: "vantrel_help" });
  await app.tap("Priority");
  expect(app.world.phone.browser).toBe(`${site}/us/support-article?articleNum=203482`);
  await app.seesNo("Mobile Gaming");
});

test("the sign-in leads to the help and back", async () => {
  const app = await startApp({ screen: "vantrel_login/login2" });
  await app.tap("Help");
  await app.sees("Password & Access");
  await app.seesNo("External Storage");
  await app.tap(/^Vantrel Vigil$/);
  await app.sees("Will my pets set it off?");
  await app.back();
  await app.back();
  expect(app.path).toBe("vantrel_login");
});

test("the menu leads to the legal pages and to the store, whose red dot then goes", async () => {
  const app = await startApp({ signedIn: "local" });
  await app.tap("Menu");
  await app.tap("About");
  await app.sees(app.world.phone.installed.version);
  await app.tap("Privacy Pledge");
  await app.tap("Read the full pledge");
  expect(app.world.phone.browser).toMatch(/^https:.*privacy/i);
  orders.phoneClosesBrowser(app.world);
  await app.back();
  await app.tap("Legal");
  for (const [name, url] of [
    ["Terms of Use", `${site}/embed/tovn/en-us/terms/`],
    ["Third Party Licenses", "https://support.vantrel.example/support-article?articleNum=155199"],
  ] as const) {
    await app.tap(name);
    expect(app.world.phone.browser).toBe(url);
    orders.phoneClosesBrowser(app.world);
  }
  await app.back();
  await app.back();

  await app.tap("Menu");
  expect(app.all(".redDot")).toHaveLength(1);
  await app.tap(/Vantrel Store/);
  await app.tap("View product");
  const url = app.world.phone.browser;
  expect(url).toMatch(/^https:\/\/shop\.vantrel\.example\/.*utm_medium=referral.*utm_id=app_rev_tracking$/);
  expect(reported(app.world, "Store - View Product")).toMatchObject([{ productName: "Nimbra Mesh" }]);
  orders.phoneClosesBrowser(app.world);
  await app.back();
  await app.tap("Menu");
  expect(app.all(".redDot")).toHaveLength(0);
});
