import { expect, it } from "vitest";
import { type App, startApp } from "../../../../testing/startApp";
import { Emitter } from "../../../runtime/emitter";

it("behind the iPhone's own dashboard every arrival starts the polling again", async () => {
  const app = await startApp({
    signedIn: "local",
    platform: "iPhone",
    screen: "vantrel_homescreen/helpInfo",
  });
  await app.wait(5);
  app.world.log.clear();
  await app.open("vantrel_homescreen");
  await app.wait(2);
  expect(JSON.stringify(app.world.log.entries.filter(({ to }) => to === "host"))).toContain("startPolling");
}, 60_000);

/** What the host was told since the last call, without the records */
function wordsToHost({ world }: App): unknown[] {
  const words = world.log.entries.filter(({ to, detail }) => to === "host" && typeof detail === "string");
  world.log.clear();
  return words.map(({ detail }) => detail);
}

it("the host hears of the dashboard, and gives way to what opens over its own screen", async () => {
  const app = await startApp({ signedIn: "local", platform: "iPhone" });
  const { host } = app.world.phone;
  const { globalEvent } = app.sandbox;
  await app.wait(5);
  expect(wordsToHost(app)).toContain("dashboardLoaded");
  globalEvent.emit("heralds:validateAccount");
  host.send("storageChange", { storageType: "sessionStorage", key: "isNativeView", value: "true" });
  await app.until(() => app.world.log.entries.some(({ detail }) => Object(detail).type === "herald"));

  const openings = {
    "Troubleshooting Tips": () => host.send("TroubleShootNodes"),
    "We sent you an email": () =>
      host.send("heraldEvent", { type: "validateAccount", key: "displayMessage" }),
    "Restart Router": () =>
      globalEvent.emit("FATALERROR", { event: new Emitter(), hasShownFatalErrorCount: 0 }),
  };
  for (const [text, open] of Object.entries(openings)) {
    open();
    await app.sees(text);
    expect(wordsToHost(app), text).toEqual(["show"]);
    await app.tap("Close");
    await app.wait(1);
    await app.seesNo(text);
    expect(wordsToHost(app), text).toEqual(["hide"]);
  }
}, 60_000);

it("the router's answers that the host sends are not sent back to it; later changes are told", async () => {
  const app = await startApp({ signedIn: "local", platform: "iPhone" });
  await app.wait(10);
  const { vrex } = await import("../../../corvex-lib/corvex-vrex");
  const told = () => app.world.log.entries.filter(({ detail }) => Object(detail).key === "dataCache").length;
  const { world, credentials } = app;
  const answers = structuredClone(vrex.cache.data);
  const list = answers["/devicelist/GetDevices"]?.output as { devices: { friendlyName: string }[] };
  world.log.clear();
  for (const place of ["at sea", "in port", "ashore"]) {
    for (const device of list.devices) device.friendlyName += ` ${place}`;
    const value = JSON.stringify({ [credentials.serialNumber ?? ""]: answers });
    world.phone.host.send("storageChange", { storageType: "localStorage", key: "dataCache", value });
  }
  await app.wait(10);
  expect(localStorage.getItem("dataCache")).toContain(list.devices[0]?.friendlyName);
  expect(told()).toBe(0);

  vrex.cache.merge("/devicelist/GetDevices", { revision: 1805 });
  await app.wait(10);
  expect(told()).toBe(1);
});

it("a mesh is one from the second start on too, though its host keeps only the devices", async () => {
  const app = await startApp({ signedIn: "cloud", platform: "iPhone" });
  await app.wait(5);
  const { serialNumber = "" } = app.credentials;
  const list = "/devicelist/GetDevices";
  const { [list]: devices } = JSON.parse(localStorage.getItem("dataCache") ?? "{}")[serialNumber];
  localStorage.setItem("dataCache", JSON.stringify({ [serialNumber]: { [list]: devices } }));
  await app.restart();
  await app.wait(5);
  await app.open("vantrel_add_devices");
  await app.sees("Add a node to Harbour Home");
});

const fatalError = ({ sandbox }: App) =>
  sandbox.globalEvent.emit("FATALERROR", { event: new Emitter(), hasShownFatalErrorCount: 0 });
const tips = ({ world }: App) => world.phone.host.send("TroubleShootNodes");
const alert = ({ sandbox }: App) =>
  void sandbox.dialog.alert({ message: "Something else", buttonLabels: { cancel: "Close" } });

it.each([
  { name: "a popup closes over the tips", steps: [tips, fatalError, (app: App) => app.tap("Close")] },
  { name: "another alert replaces the popup", steps: [fatalError, alert] },
  {
    name: "an overlay goes from under the tips",
    steps: [
      ({ sandbox }: App) => sandbox.connectivity.manageAlertView("noWanConnection"),
      tips,
      ({ sandbox }: App) => sandbox.connectivity.clearAlertUI(),
    ],
  },
  {
    name: "a connection check ends under the tips",
    steps: [tips, ({ sandbox }: App) => sandbox.connectivity.iceMachine?.service.send("START")],
  },
])("the host's screen returns only after the last popup: $name", async ({ steps }) => {
  const app = await startApp({ signedIn: "local", platform: "iPhone" });
  await app.wait(10);
  app.world.phone.host.send("storageChange", {
    storageType: "sessionStorage",
    key: "isNativeView",
    value: "true",
  });
  wordsToHost(app);
  for (const step of steps) {
    await step(app);
    await app.wait(10);
  }
  expect(wordsToHost(app)).not.toContain("hide");
  await app.tap("Close");
  await app.wait(1);
  expect(wordsToHost(app)).toEqual(["hide"]);
});

it("who types a changed password on the host's own sign-in is asked for it no second time", async () => {
  const app = await startApp({ signedIn: "local", platform: "iPhone" });
  const { phone, router } = app.world;
  router.account.change("Changed-2026!", "");
  // After the refusal it draws a sign-in of its own.
  phone.host.hasScreens = true;
  app.sandbox.connectivity.failUnknownSession();
  await app.until(() => app.restarts === 1);
  await app.wait(5);
  phone.host.hasScreens = false;
  const { serialNumber } = router.node;
  phone.host.send("showLocalLoginDashboard", { serialNumber, adminPassword: "Changed-2026!" });
  await app.until(() => app.path === "vantrel_homescreen");
  await app.wait(10);
  expect(app.path).toBe("vantrel_homescreen");
});

it.each(["vantrel_router_admin/nodes", "vantrel_help/about"])(
  "the arrow on %s leads back to the host's dashboard, from which it was opened",
  async (path) => {
    const app = await startApp({ signedIn: "cloud", platform: "iPhone" });
    await app.wait(5);
    app.world.phone.host.send("navigateFromNative", { path: `page/${path}` });
    await app.until(() => app.path === path);
    await app.tap("Back");
    expect(app.path).toBe("vantrel_homescreen");
  },
);

it("a return to the host's own sign-in, behind which the app shows nothing, does not start the app anew", async () => {
  const app = await startApp({
    platform: "iPhone",
    atOnce: true,
    arrange({ phone }) {
      phone.host.hasScreens = true;
    },
  });
  const { host } = app.world.phone;
  host.send("storageChange", { storageType: "sessionStorage", key: "isNativeView", value: "true" });
  await app.wait(5);
  app.world.phone.pause();
  await app.wait(5);
  app.world.phone.resume();
  await app.wait(30);
  expect(app.restarts).toBe(0);
});
