/*
 * Checks what arriving pushes do to the running app, with a simulated phone, router and cloud
 * around it. The first test sends each kind of push twice in each state of the app; effects turns
 * the outcome into one text, which is compared with a table. The app and its stores live on
 * through all deliveries of one state, so effects counts only what is new and closes what was
 * opened. The later tests follow single cases, such as malformed pushes, floods, restarts, the
 * iPhone host and a router that goes offline.
 */
import * as v from "valibot";
import { describe, expect, test, vi } from "vitest";
import { aboutNode, subscribedTypes } from "../../../simulator/cloud/pushes";
import { orders } from "../../../simulator/orders";
import { pushClientOf } from "../../../simulator/phone/plugins/push";
import type { World } from "../../../simulator/world";
import type { StartOptions } from "../../../testing/arrange";
import type { App } from "../../../testing/startApp";
import { reports, startOptedIn, startRegistered, tray } from "./testing";

type Fields = Record<string, unknown>;

/**
 * Taken from the simulated router's own device, so the push agrees with what the app learns when
 * it asks the router.
 */
const office = ({ router }: World) => aboutNode(router, router.devices.find("Office"));
const dialogs = (app: App) => app.texts(".notification .title");
/**
 * A read that fails counts as an empty list, so callers can take its length before anything has
 * been stored.
 */
const held = (app: App) =>
  app.finish(
    app.sandbox.storage.get("notifications.notificationsPayload", v.array(v.unknown())).catch(() => []),
  );
const send = ({ world }: App, additionalData: Fields) => orders.pushArrives(world, { additionalData });

/**
 * The order of the keys matters: the test walks through them with Object.keys, and each row of the
 * expected table lists its results in the same order.
 */
const fieldsOf = {
  ROUTER_OFFLINE: ({ router }) => aboutNode(router),
  DEVICE_LEFT_NETWORK: office,
  MOTION_SENSE_EVENT: ({ router }) => aboutNode(router),
  // This kind and the three after it name no network device, so the state "about another network"
  // sends them unchanged.
  ROUTER_WAN_STATUS_CHANGE: () => ({ status: "DOWN" }),
  VANTREL_PRECURSOR: () => ({}),
  VREX_REBOOT: () => ({}),
  WEB: () => ({ url: "https://news.example/" }),
} satisfies Record<string, (world: World) => Fields>;
type Type = keyof typeof fieldsOf;

/** Everything that a push has done, as one text. Afterwards the popup and the page are closed. */
async function effects(app: App, deliver: () => Promise<void>): Promise<string> {
  // Held pushes and reports pile up over the deliveries of one app, so their numbers are noted
  // first and only the surplus counts as this push's effect.
  const before = { held: (await held(app)).length, reports: reports(app, "Notification:").length };
  const paths: string[] = [];
  await deliver();
  // Attached after the delivery, to the sandbox the app has by then, because startsApp restarts
  // the app on the way. Navigations made before deliver resolves are therefore not recorded.
  const stop = app.sandbox.globalEvent.on("navigate", (path) => void paths.push(path));
  await app.wait(8);
  stop();
  // The order of the parts is fixed: held, reports, pages, dialog titles, browser page. A tapped
  // VANTREL_PRECURSOR, for example, gives one report and one page and so reads "report,
  // vantrel_tallyo".
  const seen = [
    ...((await held(app)).length > before.held ? ["held"] : []),
    ...reports(app, "Notification:")
      .slice(before.reports)
      .map(() => "report"),
    ...paths.filter((path) => /monitoring|tallyo|router_admin|networkSelect/.test(path)),
    ...dialogs(app),
    app.world.phone.browser,
  ];
  // Goes back only if a dialog, a browser page or the list of networks is open, so that a push
  // without effect leaves the screen, and a form on it, as it was.
  if (dialogs(app).length > 0 || app.world.phone.browser || app.path === networks) await app.back();
  // Empty parts are dropped, so a push that did nothing gives an empty text.
  return seen.filter(Boolean).join(", ");
}

const inFront = async (app: App, push: Fields) => send(app, push);
/**
 * The app is paused before the push arrives, so the push lands as a notification and the tap is
 * what brings it to the app.
 */
const tapped = async (app: App, push: Fields) => {
  orders.phonePauses(app.world);
  send(app, push);
  orders.notificationIsTapped(app.world);
};
/**
 * The app is closed before the push arrives and restarted after the tap, so the new start has to
 * pick up the tapped notification.
 */
const startsApp = async (app: App, push: Fields) => {
  orders.appIsClosed(app.world);
  send(app, push);
  orders.notificationIsTapped(app.world);
  await app.restart();
};

/**
 * The office node is offline in the simulated router as well, which bears out a push about it.
 * Without this scene the same push has no effect, as a later test shows.
 */
const scene: StartOptions["scene"] = ["motionAlerts", "officeOffline"];
const account = () => startOptedIn({ scene });
/**
 * Each state pairs a way to start the app with a way to deliver the push. The start runs once per
 * state, the delivery twice for each kind.
 */
const states = {
  "in front": [account, inFront],
  "in the background": [account, tapped],
  closed: [account, startsApp],
  "signed in locally": [() => startRegistered({ signedIn: "local", scene }), inFront],
  "signed out": [() => startRegistered({ scene }), tapped],
  "in setup": [
    async () => {
      const app = await account();
      await app.open("vantrel_nodes_setup/startSetup");
      return app;
    },
    inFront,
  ],
  "editing a form": [
    async () => {
      const app = await account();
      await app.open("vantrel_wireless");
      // This entry is never saved. The table test reads the field again at the end to prove that
      // no push, tap or closed dialog has thrown it away.
      await app.type("Wi-Fi Name", "Sea breeze");
      return app;
    },
    tapped,
  ],
  "about another network": [
    account,
    (app, push) => {
      // Only the two identifying fields are replaced; name and model stay those of the user's own
      // device, so the app must tell the networks apart by these fields.
      const other = { networkId: "elsewhere", serialNumber: "47A1C0009999" };
      const { networkDevice } = push;
      return tapped(app, networkDevice ? { ...push, networkDevice: { ...networkDevice, ...other } } : push);
    },
  ],
} satisfies Record<string, [() => Promise<App>, (app: App, push: Fields) => Promise<void>]>;

const child = "Office node offline";
const restart = "Devices will disconnect";
const page = "https://news.example/";
/**
 * This and the motion text below are whole results of effects, with their parts in its order.
 */
const news = "report, vantrel_tallyo";
const networks = "vantrel_login/networkSelectPage";
const motion = "vantrel_monitoring, Welcome to Vantrel Vigil!";

/** In the order of `fieldsOf`: router offline, node offline, motion, line, news, restart, web page */
const expected: Record<keyof typeof states, string[]> = {
  "in front": ["held", child, "", "", "", restart, page],
  "in the background": ["held", child, motion, "report", news, restart, page],
  closed: ["held", child, motion, "report", news, restart, page],
  "signed in locally": ["Wi-Fi offline", child, "", "", "", restart, page],
  "signed out": ["held", "", "", "report", "", "", ""],
  "in setup": ["held", "", "", "", "", "", ""],
  "editing a form": ["held", child, "", "report", "report", restart, page],
  "about another network": [`held, ${networks}`, networks, networks, "report", news, restart, page],
};

test.each(Object.keys(states) as (keyof typeof states)[])(
  "every push with the app %s, and its duplicate",
  async (state) => {
    const [start, deliver] = states[state];
    const app = await start();
    const first: string[] = [];
    const second: string[] = [];
    for (const eventType of Object.keys(fieldsOf) as Type[]) {
      // All kinds share the timestamp "1", yet each must have its own effect the first time. A
      // push is therefore not a duplicate merely because its time was seen before.
      const push = { eventType, utcTimestamp: "1", ...fieldsOf[eventType](app.world) };
      first.push(await effects(app, () => deliver(app, push)));
      // The same object goes out again, unchanged. By now effects has closed whatever the first
      // copy opened, so anything seen here comes from the second.
      second.push(await effects(app, () => deliver(app, push)));
    }
    expect(first).toEqual(expected[state]);
    // An ignored duplicate gives an empty text, so the joined texts are empty only if all seven
    // kinds were ignored.
    expect(second.join("")).toBe("");
    // VREX_REBOOT opens a question, which effects closes by going back. That must not count as a
    // yes.
    expect(app.asked()).not.toContain("/core/Reboot");
    if (state === "editing a form") expect(await app.valueIn("Wi-Fi Name")).toBe("Sea breeze");
  },
);

test.each([
  ["DEVICE_LEFT_NETWORK", "cloud", "/devicelist/GetDevices", child],
  ["ROUTER_OFFLINE", "local", "/router/GetWANStatus", "Wi-Fi offline"],
] as const)(
  "%s says nothing of what is back, and is believed if the router refuses to tell",
  async (eventType, signedIn, action, message) => {
    const app = await startRegistered({ signedIn });
    const push = { eventType, ...fieldsOf[eventType](app.world) };
    // No offline scene is set up, so the router's answer contradicts the push and nothing is
    // shown.
    expect(await effects(app, () => tapped(app, { ...push, utcTimestamp: 1 }))).toBe("");
    // From here on the router answers with an error and can no longer contradict the push. The new
    // timestamp below keeps the second push from being dropped as a copy of the first.
    orders.answer(app.world, { action, result: "ErrorBusy", times: "always" });
    expect(await effects(app, () => tapped(app, { ...push, utcTimestamp: 2 }))).toBe(message);
  },
);

// Null stands in fields of the push itself and of its device. The push must still be understood
// and open the node's dialog.
test("a push may leave fields open", async () => {
  const app = await account();
  const { networkDevice } = office(app.world);
  const push = {
    ...{ eventType: "DEVICE_LEFT_NETWORK", utcTimestamp: "1", url: null, status: null },
    networkDevice: { ...networkDevice, ssid: null, hwVers: null },
  };
  expect(await effects(app, () => inFront(app, push))).toBe(child);
});

test("two copies that arrive at once are handled once, and only the last five are remembered", async () => {
  const app = await account();
  const line = (utcTimestamp: number) => ({
    eventType: "ROUTER_WAN_STATUS_CHANGE",
    status: "UP",
    utcTimestamp,
  });
  // Traced with a memory of five: 1 is handled and its copy dropped, then 2 to 6 are handled,
  // which pushes 1 out. The second 2 is still remembered and dropped, while the last 1 is handled
  // again. That makes 1 + 5 + 1 = 7 reports.
  for (const time of [1, 1, 2, 3, 4, 5, 6, 2, 1]) {
    // The loop does not wait between the pushes, so a copy arrives before any asynchronous work on
    // the first can have finished.
    pushClientOf(app.world.phone).emit?.({ name: "notification", data: { additionalData: line(time) } });
  }
  await app.wait(1);
  expect(reports(app, "Notification: WAN Up")).toHaveLength(7);
});

describe("a hostile push", () => {
  test("that is malformed or names a strange address does nothing", async () => {
    const app = await account();
    // Seven web pushes with an address that is not plain http or https text, eight offline pushes
    // whose device is absent, null, a text or empty, and four with no usable event type: 19 in
    // all.
    const pushes: Fields[] = [
      ...["javascript:alert(1)", "file:///etc/passwd", "intent://x", " https://x", "//x", 7, undefined].map(
        (url) => ({ eventType: "WEB", url }),
      ),
      ...[undefined, null, "text", {}].flatMap((networkDevice) =>
        ["ROUTER_OFFLINE", "DEVICE_LEFT_NETWORK"].map((eventType) => ({ eventType, networkDevice })),
      ),
      ...[{}, { eventType: 7 }, { eventType: "REBOOT" }, { verificationToken: "../../accounts/self" }],
    ];
    const seen = await effects(app, async () => {
      // The index serves as the timestamp, from 0 to 18, so that no push is passed over just
      // because it looks like a copy of an earlier one.
      for (const [utcTimestamp, push] of pushes.entries()) send(app, { utcTimestamp, ...push });
    });
    // A list with one empty text means both that nothing was seen and that the app recorded no
    // error.
    expect([seen, ...app.errors]).toEqual([""]);
  });

  test("that asks to restart another network does not restart this one", async () => {
    const app = await account();
    // The strange network id alone must be enough to keep even the question about the restart from
    // opening.
    const push = { eventType: "VREX_REBOOT", networkDevice: { networkId: "elsewhere" } };
    expect(await effects(app, () => inFront(app, push))).toBe("");
  });

  test("shows markup as text, and cannot point the help at another device", async () => {
    const app = await account();
    const { networkDevice } = office(app.world);
    const friendlyName = "<img src=x onerror=alert(1)>";
    const uuid = app.world.router.devices.find("Vacuum")?.deviceID;
    const opened = vi.fn();
    app.sandbox.globalEvent.on("navigate", opened);
    // The push keeps the office node's serial number but carries the vacuum's uuid and a name made
    // of markup.
    send(app, { eventType: "DEVICE_LEFT_NETWORK", networkDevice: { ...networkDevice, friendlyName, uuid } });
    // The name is found letter for letter only if it was shown as text; had it been parsed as
    // markup, the tag itself would not be readable on the screen.
    await app.sees(`${friendlyName} node offline`);
    await app.tap("Let's Fix It");
    // The uuid handed to the help page must be the office node's, so it cannot have been copied
    // from the push.
    expect(opened.mock.calls[0]).toMatchObject([
      "vantrel_nodes_child_troubleshooting",
      { networkDevice: { uuid: networkDevice.uuid } },
    ]);
  });

  test.each([
    ["at home", {}],
    ["on another Wi-Fi", { arrange: (world: World) => world.phone.joinAsUser("Quayside Café") }],
  ])("that names no node but by its serial number leads to the help for that node: %s", async (_, place) => {
    const app = await startOptedIn({ scene, ...place });
    const { serialNumber } = office(app.world).networkDevice;
    // The push gives neither the node's name nor the home's, so the texts below prove that the app
    // found both by the serial number.
    send(app, { eventType: "DEVICE_LEFT_NETWORK", networkDevice: { serialNumber } });
    await app.sees("Your Office node can't connect to the rest of Harbour Home.");
    await app.tap("Let's Fix It");
    await app.sees("Your Office node can't connect to Harbour Home.");
  });

  test("in a flood of 100 of each kind opens one page and one popup, and fills no store", async () => {
    const app = await account();
    // 100 rounds with 7 kinds and one made-up router each give 800 pushes. The timestamp changes
    // with each round, so the check for duplicates does not thin them out.
    for (let utcTimestamp = 0; utcTimestamp < 100; utcTimestamp++) {
      for (const eventType of Object.keys(fieldsOf) as Type[])
        send(app, { eventType, utcTimestamp, ...fieldsOf[eventType](app.world) });
      // Each round names a different network, so these pushes cannot replace one another as news
      // about the same router.
      send(app, {
        eventType: "ROUTER_OFFLINE",
        networkDevice: { model: "QX300", networkId: `made-up-${utcTimestamp}` },
      });
    }
    await app.wait(10);
    expect(app.world.log.entries.filter(({ what }) => what === "InAppBrowserPlugin.open")).toHaveLength(1);
    expect(dialogs(app)).toHaveLength(1);
    // The made-up networks alone number 100, so the store has to stop at 50.
    expect(await held(app)).toHaveLength(50);
    expect(app.asked()).not.toContain("/core/Reboot");
  });
});

test.each([
  ["vantrel_troubleshooting/unplugYourModem", "local"],
  ["vantrel_add_devices/factoryResetSystem", "local"],
  ["vantrel_nodes_child_troubleshooting", "local"],
  ["vantrel_login/networkSelect", "cloud"],
] as const)("no notification covers %s", async (screen, signedIn) => {
  const app = await startRegistered({ signedIn });
  // The office node's fields go along as the parameters of the screen, whichever screen it is.
  await app.open(screen, office(app.world));
  for (const eventType of ["ROUTER_OFFLINE", "DEVICE_LEFT_NETWORK"] as const)
    send(app, { eventType, utcTimestamp: 1, ...fieldsOf[eventType](app.world) });
  await app.wait(2);
  // The list equals the screen alone only if the path has not changed and no dialog is open.
  expect([app.path, ...dialogs(app)]).toEqual([screen]);
});

test("a tapped alert doesn't cover a wizard that was opened while the router was asked", async () => {
  const app = await account();
  const action = "/devicelist/GetDevices";
  orders.answer(app.world, { action, delay: 3000, times: "always" });
  // The app may have asked for the device list during its start. The number of requests so far is
  // kept, so that the wait below looks only at later ones.
  const asked = app.asked().length;
  await tapped(app, { eventType: "DEVICE_LEFT_NETWORK", ...office(app.world) });
  await app.until(() => app.asked().slice(asked).includes(action));
  // Opened while the router's answer is still held back, so the app was free to show the alert
  // when it asked and no longer is when the answer comes.
  await app.open("vantrel_troubleshooting/unplugYourModem");
  await app.wait(5);
  expect(dialogs(app)).toEqual([]);
});

test("a restart request restarts the router after a yes", async () => {
  const app = await account();
  orders.cloudAsksForRestart(app.world);
  await app.tap("Restart");
  await app.until("Restarted.");
  expect(app.path).toBe("vantrel_router_admin");
  await app.tap("Done");
  // The list of requests is filtered and counted, because a mere check for presence would overlook
  // a second restart.
  expect(app.asked().filter((action) => action === "/core/Reboot")).toHaveLength(1);
  expect(dialogs(app)).toEqual([]);
});

test("no push replaces the progress bar of a restart, or starts a second one", async () => {
  const app = await account();
  await app.open("vantrel_router_admin");
  await app.tap("Restart Network");
  await app.tap("Restart");
  await app.wait(3);
  send(app, { eventType: "DEVICE_LEFT_NETWORK", ...office(app.world) });
  // This one goes to the push client under the event name "reboot", the next one the usual way.
  // Their timestamps differ, so neither is dropped as a copy of the other.
  pushClientOf(app.world.phone).emit?.({
    name: "reboot",
    data: { additionalData: { eventType: "VREX_REBOOT", utcTimestamp: 1 } },
  });
  send(app, { eventType: "VREX_REBOOT", utcTimestamp: 2 });
  await app.wait(3);
  // Exactly one dialog may be open: an alert on top of the progress bar or in its place would
  // change this list.
  expect(dialogs(app)).toEqual(["Restarting..."]);
  await app.until("Restarted.");
  // "Finish" is the title of the message that rebootForce shows at its end, so its absence shows
  // that no restart asked for by a push has run to its end.
  await app.seesNo("Finish");
});

/**
 * Keeps only the texts sent to the host. Objects, such as the message about a finished restart,
 * turn into empty lists, which flatMap drops.
 */
const toldHost = ({ world }: App) =>
  world.log.entries.flatMap(({ to, detail }) => (to === "host" && typeof detail === "string" ? detail : []));

test.each([
  ["DEVICE_LEFT_NETWORK", "Dismiss"],
  ["VREX_REBOOT", "Close"],
] as const)(
  "the question of %s comes before the iPhone host's screen, which returns after a no",
  async (eventType, no) => {
    const app = await startOptedIn({ platform: "iPhone" });
    sessionStorage.setItem("isNativeView", "true");
    // Whatever was sent to the host during the start is cleared, so the comparison below sees only
    // what the push and the answer caused.
    app.world.log.clear();
    send(app, { eventType, ...fieldsOf[eventType](app.world) });
    await app.tap(no);
    // The web view is shown for the question and hidden again after the no, in this order and once
    // each.
    expect(toldHost(app)).toEqual(["show", "hide"]);
  },
);

test("who gets help for an offline parent is asked before the sign-out, and a no leads back to the iPhone host's screen", async () => {
  const app = await startRegistered({ signedIn: "local", platform: "iPhone" });
  sessionStorage.setItem("isNativeView", "true");
  app.world.log.clear();
  // The help is opened twice in this test, so each push needs a timestamp of its own to count as
  // new.
  const openHelp = async (utcTimestamp: number) => {
    send(app, { eventType: "ROUTER_OFFLINE", utcTimestamp, ...aboutNode(app.world.router) });
    await app.tap("Let's Fix It");
    await app.sees("Are you sure you want to log out?");
  };
  await openHelp(1);
  await app.tap("Cancel");
  expect(toldHost(app)).toEqual(["show", "hide"]);
  await openHelp(2);
  // The question is open for the second time, and the user must still be signed in until it is
  // answered with yes.
  expect(app.credentials.loginType).toBe("local");
  await app.tap("Log out");
  await app.until(() => !app.credentials.loginType);
});

test.each([
  [undefined, false],
  ["I'll do it later", false],
  ["Restart Now", true],
])("on an iPhone a restart request with the button %s restarts: %s", async (button, restarts) => {
  const app = await startOptedIn({ platform: "iPhone" });
  orders.phonePauses(app.world);
  orders.cloudAsksForRestart(app.world);
  // Without a button the options stay empty, which stands for a tap on the notification itself.
  // Such a tap must not restart anything.
  orders.notificationIsTapped(app.world, button ? { button } : {});
  await app.wait(100);
  expect(app.asked().includes("/core/Reboot")).toBe(restarts);
  // After a restart only the closing message of rebootForce is left open; without one there is no
  // dialog at all.
  expect(dialogs(app)).toEqual(restarts ? ["Finish"] : []);
  // The details are taken whole here, unlike in toldHost, because the message looked for is an
  // object.
  const toHost = app.world.log.entries.filter(({ to }) => to === "host").map(({ detail }) => detail);
  if (restarts) expect(toHost).toContainEqual({ type: "reboot", key: "finished" });
});

test.each([
  ["the help for that node", {}, "Your Office node can't connect to Harbour Home."],
  ["the list of networks, if it is another home's", { networkId: "elsewhere", serialNumber: "1" }, "Routers"],
])("the button of a node's notification starts the app and opens %s", async (_, other, text) => {
  const app = await startOptedIn({ platform: "iPhone" });
  orders.appIsClosed(app.world);
  // The fields of the table row come last and win: an empty object leaves the office node as it
  // is, while the other row moves it to another network.
  const networkDevice = { ...office(app.world).networkDevice, ...other };
  const additionalData = { eventType: "DEVICE_LEFT_NETWORK", networkDevice };
  orders.pushArrives(app.world, { additionalData, category: "nodes" });
  orders.notificationIsTapped(app.world, { button: "Let's Fix It" });
  await app.restart();
  await app.until(text, 40);
});

test("a tapped notification's page takes the place of the last one, and one that only arrives does not", async () => {
  const app = await account();
  const pages = ["https://news.example/1", "https://news.example/2", "https://news.example/3"];
  for (const [utcTimestamp, url] of pages.entries()) {
    // The first two pages are tapped and the third only arrives with the app in front, so the
    // second must still be open at the end.
    const deliver = utcTimestamp < 2 ? tapped : inFront;
    await deliver(app, { eventType: "WEB", utcTimestamp, url });
    await app.wait(3);
  }
  expect(app.world.phone.browser).toBe(pages[1]);
});

test.each(["this", "another"])(
  "the button of a motion alert turns off the alerts of %s home",
  async (home) => {
    const app = await startOptedIn({
      platform: "iPhone",
      scene: ["motionAlerts", "twoHomes"],
      screen: "vantrel_notifications",
    });
    const { cloud } = app.world;
    const [here = "", elsewhere = ""] = cloud.networks.map(({ networkId }) => networkId);
    // A subscription whose list of actions is empty counts as turned off, even though its entry is
    // still there.
    const alerting = () =>
      cloud.messages.subscriptions
        .filter(({ eventType, actions }) => eventType === "MOTION_SENSE_EVENT" && actions.length > 0)
        .map(({ networkId }) => networkId);
    // Alerts are turned on for both homes first, so the test can show that the button turns off
    // one and spares the other.
    for (const networkId of [here, elsewhere])
      app.sandbox.globalEvent.emit("notifications.enableCurrentNetwork", { networkId }, [
        "MOTION_SENSE_EVENT",
      ]);
    await app.until(() => alerting().length === 2);
    orders.phonePauses(app.world);
    // The first is the home that the push comes from, the second the one whose alerts must stay
    // on.
    const [from, left] = home === "this" ? [here, elsewhere] : [elsewhere, here];
    const additionalData = { eventType: "MOTION_SENSE_EVENT", networkDevice: { networkId: from } };
    orders.pushArrives(app.world, { additionalData, category: "motionSense" });
    orders.notificationIsTapped(app.world, { button: "Turn off motion alerts" });
    await app.until(() => alerting().length === 1);
    await app.wait(2);
    // The switch on the screen belongs to the first home. With "this" the alerts of the second
    // home remain and the switch is off; with "another" those of the first remain and it is on.
    expect([alerting(), await app.isOn("Motion alerts are triggered")]).toEqual([[left], left === here]);
  },
);

test("motion outside the alert schedule sends no push", async () => {
  const app = await startOptedIn({ scene: "motionQuiet" });
  app.sandbox.globalEvent.emit("notifications.enableCurrentNetwork", null, ["MOTION_SENSE_EVENT"]);
  // Without a subscription no push would come anyway, and the empty tray below would prove nothing
  // about the schedule.
  await app.until(() => subscribedTypes(app.world).includes("MOTION_SENSE_EVENT"));
  orders.phonePauses(app.world);
  orders.somebodyMoves(app.world);
  expect(tray(app)).toEqual([]);
});

test("from away the parent's push is held for the list of networks until the router is back", async () => {
  const app = await startOptedIn({ away: true });
  orders.routerFallsSilent(app.world);
  await app.wait(50);
  // The push is kept with the parent's name in it, and the next check makes sure that no offline
  // dialog came up as well.
  expect(await held(app)).toMatchObject([{ networkDevice: { friendlyName: "Living room" } }]);
  expect(dialogs(app)).not.toContain("Wi-Fi offline");
  orders.routerComesBack(app.world);
  await app.wait(60);
  // Opened only after the router is back; by then the held push is out of date and must be gone
  // from the store.
  await app.open("vantrel_login/networkSelect");
  await app.wait(10);
  expect(await held(app)).toEqual([]);
});

describe("a single router's offline push", () => {
  // The name doubles as the serial number, so two routers with different names also differ in
  // their serial numbers.
  const about = (networkId: unknown, friendlyName = "Attic router") => ({
    networkDevice: {
      networkId: String(networkId),
      friendlyName,
      model: "RV7350",
      serialNumber: friendlyName,
    },
  });

  test("opens the offline screens only for the router that is signed in to", async () => {
    const app = await startRegistered({ signedIn: "local", scene: "plainRouter" });
    send(app, { eventType: "ROUTER_OFFLINE", utcTimestamp: 1, ...about("somebody-else") });
    await app.wait(5);
    // The credentials still hold no network id, so nothing of the strange push has found its way
    // into them.
    expect([app.path, app.sandbox.connectivity.getCredentials().networkId]).toEqual([
      "vantrel_homescreen",
      undefined,
    ]);
    send(app, { eventType: "ROUTER_OFFLINE", utcTimestamp: 2, ...about(app.world.router.networkId) });
    await app.until(() => app.path.startsWith("vantrel_connectivity"), 5);

    // Who already looks for the cause is not led away from it.
    await app.tap(/Troubleshoot/);
    // The timestamp is new, so the push is not dropped as a copy. What must hold it back is the
    // troubleshooting screen that is already open.
    send(app, { eventType: "ROUTER_OFFLINE", utcTimestamp: 3, ...about(app.world.router.networkId) });
    await app.wait(5);
    expect(app.path).toBe("vantrel_connectivity/offlineTroubleshooting");
  });

  test("that does not name the other home calls it by no other name", async () => {
    const app = await startRegistered({ signedIn: "cloud", scene: "twoHomes" });
    await app.wait(20);
    const push = about(app.world.cloud.networks[1]?.networkId, "");
    // Emitted as the app's own event, without passing through the phone's push plugin.
    app.sandbox.globalEvent.emit("notifications.routerOffline", push);
    await app.sees("Your Router has no internet connection");
  });

  test("becomes the dashboard's herald for the signed-in router when the machine cannot be loaded", async () => {
    const app = await startRegistered({ signedIn: "local", scene: "plainRouter" });
    // Loading the machine is made to fail, which leaves the herald on the dashboard as the way to
    // tell the user.
    vi.spyOn(app.sandbox.connectivity, "loadIceMachine").mockRejectedValue(new Error("not loaded"));
    // The first check of the connection would clear the herald.
    await app.wait(10);
    send(app, { eventType: "ROUTER_OFFLINE", ...about(app.world.router.networkId) });
    await app.sees("Vantrel03001 has lost connection to the internet.");
  });

  test.each([true, false])(
    "without the machine, a cloud test that gave %s decides on the cloud",
    async (isUp) => {
      const app = await startRegistered({ signedIn: "cloud", scene: "plainRouter", away: true });
      const { connectivity, globalEvent } = app.sandbox;
      const { testCloudAvailability } = await import("../../shared/machines/iceMachine/cloudTests");
      vi.spyOn(connectivity, "loadIceMachine").mockRejectedValue(new Error("not loaded"));
      await app.wait(10);
      // Three requests for the test image are cut off, so the cloud test comes out negative. With
      // isUp they go through.
      if (!isUp) orders.answer(app.world, { action: "GET /images/online.png", cut: "request", times: 3 });
      void testCloudAvailability();
      await app.wait(2);
      globalEvent.emit("notifications.routerOffline", about(app.world.router.networkId));
      await app.until(() => app.log.join().includes("router is back online"));
      // The outcome of the earlier test decides: after a true the cloud stays open, after a false
      // it is blocked.
      expect(connectivity.blockCloud).toBe(!isUp);
    },
  );

  test("becomes a herald when the connection's machine cannot be loaded", async () => {
    const app = await startRegistered({ signedIn: "cloud", scene: "twoHomes" });
    const { connectivity, globalEvent } = app.sandbox;
    const lost = "Attic router has lost connection to the internet.";
    const push = about(app.world.cloud.networks[1]?.networkId);
    vi.spyOn(connectivity, "loadIceMachine").mockRejectedValue(new Error("not loaded"));
    // While an interruption of the user interface lasts, the herald must not appear. The same
    // event is sent again after its end and then shows it.
    globalEvent.emit("uiInterruptionStarted");
    globalEvent.emit("notifications.routerOffline", push);
    await app.wait(5);
    await app.seesNo(lost);
    globalEvent.emit("uiInterruptionFinished");
    globalEvent.emit("notifications.routerOffline", push);
    await app.sees(lost);

    // A message about the signed-in home takes its turn and is cleared, before the other router is
    // reported as back.
    connectivity.failWanConnectionDashboard();
    await app.sees("Harbour Home has lost connection");
    connectivity.clearAlerts();
    connectivity.successRouterOnline(push);
    await app.wait(1);
    // The whole list is compared, so the earlier message about the lost connection must be gone
    // and the new one must stand there once.
    expect(app.texts(".noWanConnection h2")).toEqual([
      "Attic router lost connection to the internet but is back online.",
    ]);
    await app.tap("Close");
    await app.seesNo("Attic router");
  });
});
