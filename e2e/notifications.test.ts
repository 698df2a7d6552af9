/*
 * Follows a notification from permission to repair: the phone is registered, the office node
 * leaves, the tapped notification opens the matching help, and the node's return ends it.
 * Afterwards one kind of notification is switched off, and the cloud's subscriptions are compared.
 */
import { expect, test } from "vitest";
import { subscribedTypes } from "../simulator/cloud/pushes";
import { orders } from "../simulator/orders";
import { pushClientOf } from "../simulator/phone/plugins/push";
import { person } from "./person";

test("Maya allows notifications, hears that the office node is unplugged, and brings it back", async () => {
  const maya = await person({ signedIn: "cloud", isNewPhone: true });
  const { world } = maya;
  await maya.until("Get notified of connectivity issues");
  await maya.checkAccess();
  await maya.tap("Allow");
  await maya.until(() => [...world.cloud.messages.phones.values()].some(({ isVerified }) => isVerified));
  await maya.until(() => subscribedTypes(world).includes("DEVICE_LEFT_NETWORK"));

  // The app is paused before the node leaves, so that the message lands in the phone's tray, where
  // it can be tapped.
  orders.phonePauses(world);
  orders.deviceLeaves(world, { name: "Office" });
  await maya.until(() => pushClientOf(world.phone).tray.length === 1);
  orders.notificationIsTapped(world);
  await maya.until("Office node offline");
  await maya.tap("Let's Fix It");
  await maya.tap("Light Is Not Red");
  await maya.tap("I've Done This");
  orders.deviceJoins(world, { name: "Office" });
  await maya.until("Office is back in business.");

  await maya.tap("Menu");
  await maya.tap("Notifications");
  // The switch has to show the subscribed state first; toggled earlier, it could end up the wrong
  // way round.
  await maya.until(() => maya.isOn("A child node is offline"), 10);
  await maya.checkAccess();
  await maya.toggle("A child node is offline");
  await maya.until(() => subscribedTypes(world).length === 2);
  expect(subscribedTypes(world)).toEqual(["VANTREL_PRECURSOR", "VREX_REBOOT"]);
});
