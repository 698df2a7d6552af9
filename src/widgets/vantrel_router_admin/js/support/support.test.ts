/*
 * Walks the support screens in a simulated world: the report and its message, the consent switch,
 * the contact page and the lists of phone numbers. Every test starts an app of its own, uses
 * orders to make the simulated router, phone or cloud misbehave at a chosen moment, and then
 * compares what the screen shows with what the simulation has received.
 */
import { describe, expect, test } from "vitest";
import { reportsOf } from "../../../../../simulator/cloud/reports";
import { orders } from "../../../../../simulator/orders";
import { startApp } from "../../../../../testing/startApp";

const message = /Include a message/;
const diagnostics = "vantrel_router_admin/diagnostics";

/**
 * Goes through the diagnostics screen instead of opening the report directly, so that Back has a
 * screen to return to.
 */
async function atReport() {
  const app = await startApp({ signedIn: "local", screen: diagnostics });
  await app.tap(/^Send network logs$/);
  return app;
}

test("the details say how one is signed in and connected, also before the first report", async () => {
  const app = await startApp({ signedIn: "local", screen: "vantrel_router_admin/reportPreview" });
  await app.sees(/Login Type\s*local/);
  await app.sees(/WAN Connection\s*wifi/);
});

describe("the report screen", () => {
  test("keeps the message through Details and a failed send, and forgets it once it is sent", async () => {
    const app = await atReport();
    await app.type(message, "Büro is slow");
    await app.tap("Details");
    await app.sees("Login Type");
    await app.back();
    // Ordered just before the tap, and spent by it: the second Send below goes through without
    // another order.
    orders.answer(app.world, { action: "POST /storage-service/rest/deviceuploads", result: "STORAGE_FULL" });
    await app.tap("Send");
    await app.until("Your report was not sent");
    await app.back();
    expect(await app.valueIn(message)).toBe("Büro is slow");

    await app.tap("Send");
    await app.until("Thanks for your feedback!");
    await app.until(() => app.path === diagnostics);
    // A single entry shows that the refused attempt left no upload behind and that the message,
    // umlaut included, arrived unchanged.
    expect(reportsOf(app.world.cloud).uploads.map(({ meta }) => meta["userInput"])).toEqual(["Büro is slow"]);
    // Null means that the key itself is gone, not merely emptied, so a later report can't pick the
    // message up.
    expect(localStorage.getItem("cache.userInput")).toBeNull();
    await app.back();
    await app.sees("Harbour Home is Online");
  });

  test("takes 3000 characters and no more, and Back gives the message up", async () => {
    const app = await atReport();
    await app.type(message, "a".repeat(3000));
    expect(app.all(".send:disabled")).toHaveLength(0);
    // One character past the limit: the counter shows 3000 - 3001 = -1, Send is disabled and
    // Details disappears.
    await app.type(message, "a".repeat(3001));
    expect(app.all(".send:disabled")).toHaveLength(1);
    await app.sees("-1");
    await app.seesNo("Details");
    await app.back();
    await app.tap(/^Send network logs$/);
    // Back from the report itself drops the text, whereas Back from Details or from the failure
    // screen keeps it.
    expect(await app.valueIn(message)).toBe("");
  });

  test("sends the last known values when the router cannot be read", async () => {
    const app = await startApp({ signedIn: "local", screen: diagnostics });
    // Leaves the app time to read from the router first; from then on both actions fail for good.
    await app.wait(5);
    for (const action of ["/router/GetWANStatus", "/nodes/diagnostics/UploadSysinfoData"]) {
      orders.answer(app.world, { action, result: "_ErrorUnknownAction", times: "always" });
    }
    // Without its cache the connection type has to be read again, so the report really meets the
    // failing answer.
    (await import("../../../../extensions/models/connectionTypeModel")).connectionTypeModel.deleteCache();
    await app.tap(/^Send network logs$/);
    await app.tap("Send");
    await app.until("Thanks for your feedback!");
    const [upload] = reportsOf(app.world.cloud).uploads;
    expect(upload?.meta).toMatchObject({ serialNo: app.world.router.node.serialNumber, userInput: "" });
    expect(upload?.meta["macAddress"]).not.toMatch(/^99:/);
    // The failed reads must not make the app start over.
    expect(app.restarts).toBe(0);
  });

  test("is reached from the topics without an old message", async () => {
    const app = await startApp({ signedIn: "local" });
    // Planted after the start, so an empty field later proves that the way through the topics
    // ignores what was kept.
    localStorage.setItem("cache.userInput", "old");
    const selections = [{ optVal: "hardware", value: "Hardware Issues" }];
    await app.open("vantrel_router_admin/reportTopics", {
      title: "I want to report:",
      requestId: "1",
      selections,
    });
    await app.tap("Hardware Issues");
    expect(await app.valueIn(message)).toBe("");
    await app.open("vantrel_router_admin/reportPreviewHelp");
    await app.sees("System information");
  });
});

test("the consent saves at once, and goes back when the router refuses", async () => {
  const app = await startApp({ signedIn: "local", screen: diagnostics });
  // The first toggle is accepted and turns this value round; the second is refused. If it was
  // true, the router then holds false, and the switch has to return to false, which is !before.
  const before = app.world.router.settings.userConsent;
  await app.toggle("Diagnostic Information");
  await app.until(() => app.world.router.settings.userConsent !== before);
  await app.wait(1);
  orders.answer(app.world, { action: "/core/SetDataUploadUserConsent", result: "_ErrorUnexpected" });
  await app.toggle("Diagnostic Information");
  await app.until("Your data has not been saved");
  expect(await app.isOn("Diagnostic Information")).toBe(!before);
});

test.each(["Android", "iPhone"] as const)(
  "closing the contact page leads back on an %s, each time",
  async (platform) => {
    const app = await startApp({ signedIn: "local", platform, screen: diagnostics });
    // The second visit shows that closing the first one left no state behind that stops the page
    // from opening or leading back.
    for (let visit = 0; visit < 2; visit++) {
      await app.open("vantrel_router_admin/chooseRegion");
      await app.until(() => app.world.phone.browser.endsWith("/support/contactus"));
      orders.phoneClosesBrowser(app.world);
      await app.wait(2);
      // Read after a fixed wait rather than awaited, so going back one screen too many would fail
      // as well.
      expect(app.path).toBe(diagnostics);
    }
  },
);

test("a contact page that an offline screen has covered does not open again by itself", async () => {
  const app = await startApp({ signedIn: "local", screen: "vantrel_help" });
  await app.tap("Contact Us");
  orders.routerFallsSilent(app.world);
  await app.until(() => app.path.startsWith("vantrel_connectivity"), 300);
  // The browser closes while the offline screen is on top, so the contact page can't lead back at
  // that moment. Once the router returns, the help screen must show with the browser still shut.
  orders.phoneClosesBrowser(app.world);
  orders.routerComesBack(app.world);
  await app.until(() => app.path === "vantrel_help", 60);
  expect(app.world.phone.browser).toBe("");
});

test("on a dead line, where the contact page can't load, the phone numbers stand in for it", async () => {
  const app = await startApp({ signedIn: "local", screen: diagnostics });
  // Both ways out have to be cut: with mobile data the phone could still load the page without the
  // router's line.
  app.world.phone.mobileData = false;
  orders.internetDown(app.world);
  await app.open("vantrel_router_admin/chooseRegion");
  await app.until("Latin America", 10);
  const links = app.all(".dial").map((link) => link.getAttribute("href"));
  // More than 50 links means that the regions are listed together, and the empty browser that no
  // web page was opened.
  expect([links[0], links.length > 50, app.world.phone.browser]).toEqual(["tel:+18005550161", true, ""]);
  await app.back();
  expect(app.path).toBe(diagnostics);
});

// Without a scene the router is a mesh, so US gets the mesh line, and plainRouter gets the other
// one. The unknown key "constructor" falls back to the US entry as the table holds it, hence a
// third number. The count is that of the links to dial, not of the call centres.
test.each([
  { selectedCountry: "US", scene: undefined, first: "tel:+18005550161", count: 1 },
  { selectedCountry: "US", scene: "plainRouter", first: "tel:+18005550162", count: 1 },
  { selectedCountry: "constructor", scene: undefined, first: "tel:+18005550160", count: 1 },
  { selectedCountry: "LatinAmerica", scene: undefined, first: "tel:+545550110", count: 15 },
] as const)(
  "the numbers of $selectedCountry with $scene begin with $first",
  async ({ selectedCountry, scene, first, count }) => {
    const app = await startApp({ signedIn: "local", ...(scene && { scene }) });
    await app.open("vantrel_router_admin/selectedCountry", { selectedCountry });
    await app.tap("Vantrel support page");
    await app.until(() => app.world.phone.browser.includes("/en/support-article?articleNum="));
    const links = app.all(".dial").map((link) => link.getAttribute("href"));
    expect([links[0], links.length]).toEqual([first, count]);
  },
);
