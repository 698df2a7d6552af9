/*
 * Two journeys with things linked to the router: a USB drive that is ejected, and Apple Home,
 * which is linked and unlinked. Both wait for the message on the page and then check the simulated
 * router's own state.
 */
import { expect, test } from "vitest";
import { storageOf } from "../simulator/router/actions/storage";
import { person } from "./person";

test("Maya ejects one of the two drives in the living room", async () => {
  const maya = await person({ signedIn: "local", scene: "usbDrives" });
  await maya.until("Scans");
  await maya.checkAccess();
  await maya.tap("External Storage");
  await maya.sees("Network File Sharing (SMB)");
  await maya.checkAccess();
  await maya.tap("Eject Living room USB-2");
  await maya.until("can now be safely removed");
  // Each drive is known here by its first partition's label. The ejected one must be missing and
  // the other two must keep their order.
  const labels = storageOf(maya.world.router).drives.map(({ partitions }) => partitions[0]?.label);
  expect(labels).toEqual(["Photos", "Scans"]);
});

test("Leo links the router to his Home from an iPhone, and unlinks it", async () => {
  const leo = await person({ signedIn: "cloud", platform: "iPhone", screen: "vantrel_homekit" });
  // A function, since the value is read once after linking and again after unlinking.
  const isPaired = () => leo.world.router.settings.homekit.isPaired;
  await leo.wait(7);
  await leo.tap("Connect to Apple Home");
  await leo.until("Harbour Home is currently linked");
  expect(isPaired()).toBe(true);
  await leo.checkAccess();
  await leo.tap("Unlink your mesh router");
  await leo.until("Make your smart home more secure");
  expect(isPaired()).toBe(false);
});
