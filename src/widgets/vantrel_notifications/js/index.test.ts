import { expect, test } from "vitest";
import { subscribedTypes } from "../../../../simulator/cloud/pushes";
import { orders } from "../../../../simulator/orders";
import type { World } from "../../../../simulator/world";
import { isShown } from "../../../../testing/screen";
import { type App, startApp } from "../../../../testing/startApp";
import { startOptedIn, tray } from "../../../extensions/notifications/testing";

const screen = "vantrel_notifications";
const offline = "A child node is offline";
const news = "There are key updates from Vantrel";
const notSaved = "Your data has not been saved";
const permissionPopup = "Notifications from the Vantrel app are turned off on your phone.";
const actionsOf = ({ cloud }: World, type: string) =>
  `/event-service/rest/eventsubscriptions/${cloud.messages.subscriptions.find(({ eventType }) => eventType === type)?.eventSubscriptionId}/actions`;

async function flip(app: App, label: string | RegExp): Promise<void> {
  await app.toggle(label);
  await app.until(() => app.all(".pending").length === 0);
  await app.wait(2);
}

test.each<[string | RegExp, string, (world: World) => void, (world: World) => void]>([
  [
    /no internet connection/,
    "ROUTER_WAN_STATUS_CHANGE",
    (world) => orders.internetDown(world),
    orders.internetUp,
  ],
  [
    offline,
    "DEVICE_LEFT_NETWORK",
    (world) => orders.deviceLeaves(world, { name: "Office" }),
    (world) => orders.deviceJoins(world, { name: "Office" }),
  ],
  ["Motion alerts are triggered", "MOTION_SENSE_EVENT", (world) => orders.somebodyMoves(world), () => {}],
  [news, "VANTREL_PRECURSOR", orders.cloudHasNews, () => {}],
])(
  "%s: the push comes while the switch is on, and no longer once it is off",
  async (label, type, cause, mend) => {
    const app = await startApp({ signedIn: "cloud", away: true, scene: "motionAlerts", screen });
    const countAfterCause = async () => {
      orders.phonePauses(app.world);
      for (const change of [cause, mend]) {
        change(app.world);
        await app.wait(3);
      }
      orders.phoneResumes(app.world);
      await app.wait(5);
      return tray(app).filter((arrived) => arrived === type).length;
    };
    expect(await app.isOn(label)).toBe(false);
    await flip(app, label);
    const count = await countAfterCause();
    expect(count).toBeGreaterThan(0);
    expect(await app.isOn(label)).toBe(true);

    await flip(app, label);
    expect(await countAfterCause()).toBe(count);
    expect(await app.isOn(label)).toBe(false);
    expect(subscribedTypes(app.world)).toEqual([]);
  },
);

test("a single router without motion sensing has two switches", async () => {
  const app = await startApp({ signedIn: "cloud", scene: "plainRouter", screen });
  expect(app.all(".switch").map(({ dataset }) => dataset["notificationType"])).toEqual(["wan", "precursor"]);
});

test("when one of the offline switch's two types fails, the switch stays and says so", async () => {
  const app = await startOptedIn();
  await app.open(screen);
  expect(await app.isOn(offline)).toBe(true);
  app.world.staging.add(`POST ${actionsOf(app.world, "ROUTER_OFFLINE")}`, { result: "NO", status: 400 });
  app.world.staging.add(`POST ${actionsOf(app.world, "DEVICE_LEFT_NETWORK")}`, { delay: 1000 });
  await flip(app, offline);
  await app.sees(notSaved);
  expect(await app.isOn(offline)).toBe(true);
});

test("a row that gets no answer ends by itself, whatever another row does meanwhile", async () => {
  const app = await startOptedIn();
  await app.open(screen);
  app.world.staging.add(`GET ${actionsOf(app.world, "VANTREL_PRECURSOR")}`, {
    silent: true,
    times: "always",
  });
  await app.toggle(news);
  await app.toggle(offline);
  expect(await app.isOn(offline)).toBe(false);
  await app.until("We can't tell", 41);
  expect(await app.isOn(news)).toBe(true);
});

test.each(["missing", "failing", "silent"] as const)(
  "a %s push client fails the tap, and the next one works",
  async (fault) => {
    const app = await startApp({ signedIn: "cloud", screen });
    orders.plugin(app.world, { service: "PushPlugin", fault });
    await flip(app, news);
    await app.sees(notSaved);
    expect(await app.isOn(news)).toBe(false);
    orders.plugin(app.world, { service: "PushPlugin" });
    await flip(app, news);
    expect(await app.isOn(news)).toBe(true);
  },
);

test("a switch that could not be read leaves the others true, and can be read again", async () => {
  const app = await startOptedIn();
  app.world.staging.add(`GET ${actionsOf(app.world, "VANTREL_PRECURSOR")}`, { result: "NO" });
  await app.open(screen);
  await app.until("We couldn't load your notification settings");
  expect([await app.isOn(offline), await app.isOn(news)]).toEqual([true, false]);
  await app.tap("Try again");
  await app.seesNo("We couldn't load your notification settings");
  await app.seesNo("Try again");
  expect(await app.isOn(news)).toBe(true);
});

test("a silent cloud holds the page for a limited time, and hardly at all after a return to the app", async () => {
  const app = await startOptedIn();
  const preferences = "GET /user-service/rest/accounts/self/preferences";
  const isCovered = () => document.querySelector(".waitDialog.showing") !== null;
  app.world.staging.add(preferences, { silent: true, times: 2 });
  await app.open(screen);
  expect(isCovered()).toBe(true);
  await app.until("We couldn't load your notification settings", 41);
  await app.until(() => !isCovered(), 1);
  // The third try is answered at last.
  await app.until(() => !isShown("We couldn't load your notification settings"), 30);
  expect([await app.isOn(offline), await app.isOn(news)]).toEqual([true, true]);

  app.world.staging.add(preferences, { silent: true, times: "always" });
  orders.phonePauses(app.world);
  await app.wait(1);
  orders.phoneResumes(app.world);
  await app.wait(4);
  expect(isCovered()).toBe(false);
  expect(await app.isOn(news)).toBe(true);
});

test("a silent push client does not hold up the switches", async () => {
  const app = await startOptedIn();
  orders.plugin(app.world, { service: "PushPlugin", fault: "silent" });
  await app.restart();
  await app.open(screen);
  await app.wait(3);
  await app.seesNo("We couldn't load your notification settings");
  expect([await app.isOn(offline), await app.isOn(news)]).toEqual([true, true]);
});

test("a late answer to a failed tap does not pass for the next tap's", async () => {
  const app = await startOptedIn();
  await app.open(screen);
  const { staging } = app.world;
  const [ofRouter, ofNode] = ["ROUTER_OFFLINE", "DEVICE_LEFT_NETWORK"].map((type) =>
    actionsOf(app.world, type),
  );
  staging.add(`POST ${ofRouter}`, { result: "NO" });
  staging.add(`POST ${ofRouter}`, { result: "NO", delay: 6000 });
  staging.add(`POST ${ofNode}`, { delay: 3000 });
  await app.toggle(offline);
  await app.sees(notSaved);
  await flip(app, offline);
  await app.sees(notSaved);
  expect(await app.isOn(offline)).toBe(true);
});

test("a read that is answered late does not undo the change of an earlier visit", async () => {
  const app = await startOptedIn();
  await app.open(screen);
  const read = `GET ${actionsOf(app.world, "VANTREL_PRECURSOR")}`;
  for (const delay of [3000, 8000]) app.world.staging.add(read, { delay });
  await app.toggle(news);
  await app.open("vantrel_homescreen");
  await app.open(screen);
  await app.wait(15);
  expect(subscribedTypes(app.world)).not.toContain("VANTREL_PRECURSOR");
  expect(await app.isOn(news)).toBe(false);
});

test("a stored subscription id that the cloud has forgotten is replaced, and another phone's action stays", async () => {
  const app = await startOptedIn();
  const subscription = app.world.cloud.messages.subscriptions.find(
    ({ eventType }) => eventType === "VANTREL_PRECURSOR",
  );
  const other = { payload: '{"type": "PUSH","value": "other"}' };
  Object.assign(subscription ?? {}, { eventSubscriptionId: "renewed", actions: [other] });
  await app.open(screen);
  await flip(app, news);
  expect(subscription?.actions).toHaveLength(2);
  await flip(app, news);
  expect(subscription?.actions).toEqual([
    { ...other, startAt: "2026-10-2T18:30:00Z", endAt: "2036-10-2T18:30:00Z" },
  ]);
});

test("the permission popup leads to the phone's settings, and stays away after the back key", async () => {
  const arrange = (world: World) => orders.phoneAllowsNotifications(world, { allows: false });
  const app = await startApp({ signedIn: "cloud", arrange, screen });
  await app.tap("Go To Settings");
  expect(app.world.phone.browser).toBe("its settings: notification_id");
  arrange(app.world);
  orders.phoneClosesBrowser(app.world);
  await app.until(permissionPopup);
  await app.back();
  await app.open("vantrel_homescreen");
  await app.open(screen);
  await app.wait(3);
  await app.seesNo(permissionPopup);
});
