/*
 * Tests external storage, from the arithmetic of sizes to the running app with a simulated router.
 * Most tests open the storage screen with the usbDrives scene, and some begin at the tile or at
 * another screen. The arrange option prepares the simulated world, and orders change it while the
 * app runs: drives come and go, ejects hang, answers are lost. Results are checked on the screen
 * and often also in the router's state or its log, since a message alone does not prove what the
 * router did.
 */
import { expect, test } from "vitest";
import { orders } from "../../../../simulator/orders";
import { storageOf } from "../../../../simulator/router/actions/storage";
import type { World } from "../../../../simulator/world";
import type { StartOptions } from "../../../../testing/arrange";
import { startApp } from "../../../../testing/startApp";
import { drivesOfRouter, partitionOf } from "../../../extensions/models/externalStorage/drives";

const screen = "vantrel_external_storage";
const safe = "can now be safely removed";
const single: StartOptions = { scene: ["plainRouter", "usbDrives"] };

/**
 * Options come last and replace the defaults. With single, the scene becomes the pair plainRouter
 * and usbDrives.
 */
const start = (options: StartOptions = {}) =>
  startApp({ signedIn: "local", scene: "usbDrives", screen, ...options });
/**
 * The label of each drive's first partition as the router holds it, so an ejected drive is missing
 * here whatever the screen says.
 */
const mounted = ({ router }: World) => storageOf(router).drives.map(({ partitions }) => partitions[0]?.label);
/**
 * Compares the end of the logged action, so the path before it does not matter.
 */
const count = ({ log }: World, action: string) =>
  log.entries.filter(({ what }) => what.endsWith(action)).length;

// With 1 kB used and 3 free, the total is 4 kB and the share 25 percent. With 0 and 0 the share
// must be 0, not the NaN of a division by zero. In the last row the free part is 1024 to the
// fourth less the 1024 used, so the total is 1024 to the fourth kB, which is 1024 TB: the largest
// unit goes on counting.
test.each([
  [1, 3, "1.00 kB", "4.00 kB", 25],
  [0, 0, "0 kB", "0 kB", 0],
  [1024, 1024 ** 4 - 1024, "1.00 MB", "1024.00 TB", 100 / 1024 ** 3],
])("a partition with %i kB used and %i free", (usedKB, availableKB, used, total, percentage) => {
  const names = { partitionName: "", storageDeviceName: "", label: "", fileSystem: "" };
  expect(partitionOf({ ...names, usedKB, availableKB })).toMatchObject({ used, total, percentage });
});

test("a drive can be ejected by its name although the router tells none for its first partition", () => {
  const port = { storageType: "USB", portId: "1" };
  // Both entries are partitions on the same port, so they must become one drive, named by the
  // second entry since the first has no name.
  expect(drivesOfRouter([port, { ...port, storageDeviceName: "sda" }])).toMatchObject([
    { deviceName: "sda" },
  ]);
});

test("lists the drives by node, the last first, with their partitions by label", async () => {
  const app = await start();
  await app.until("Scans");
  // The two names of Office come before those of the living room. Under USB-1, Backups stands
  // before Photos, by label.
  expect(app.texts(".externalStorage .storageEntry :is(h2, h3, .name)")).toEqual([
    ...["Office", "Scans"],
    ...["Living room", "USB-2", "Music", "USB-1", "Backups", "Photos"],
  ]);
  // The second class of a usage bar is its level. In the order of the list, these are Scans,
  // Music, Backups and Photos.
  expect(app.all(".externalStorage .usage").map(({ classList }) => classList[1])).toEqual([
    "low",
    "low",
    "medium",
    "high",
  ]);
  await app.sees(`IP address for SMB access: ${app.world.router.address}`);
});

test.each<[string, StartOptions, string[]]>([
  ["a mesh", {}, ["Photos", "Scans"]],
  ["a mesh, from away", { signedIn: "cloud", away: true }, ["Photos", "Scans"]],
  ["an iPhone", { platform: "iPhone" }, ["Photos", "Scans"]],
  ["a single router", single, ["Photos"]],
])("one of two drives is called safe only once it is unmounted: %s", async (_, options, left) => {
  const app = await start(options);
  await app.until("Music");
  await app.sees(`IP address for SMB access: ${app.world.router.address}`);
  // Tapped twice, yet the log may hold only one RemoveStorageDevice in the end.
  await app.tap(/Eject.*USB.2/);
  await app.tap(/Eject.*USB.2/);
  await app.until(safe);
  // Checked as soon as the message appears: if the drive were still mounted at that moment, the
  // user would have been told too early.
  expect(mounted(app.world)).toEqual(left);
  expect(count(app.world, "/RemoveStorageDevice")).toBe(1);
  await app.seesNo("Music");
  await app.sees("Photos");
  await app.wait(6);
  await app.seesNo(safe);
});

test("of two drives on a hub one is called safe while the other stays", async () => {
  const app = await start({
    ...single,
    // Without a port on any partition, the port cannot tell the two drives apart. Ejecting Music
    // must still leave Photos mounted and listed.
    arrange: ({ router }) => {
      for (const { partitions } of storageOf(router).drives)
        for (const partition of partitions) delete partition.portId;
    },
  });
  await app.until("Music");
  await app.tap("Eject USB 1 Music");
  await app.until(safe);
  expect(mounted(app.world)).toEqual(["Photos"]);
  await app.seesNo("Music");
  await app.sees("Photos");
});

test("a drive without partitions, port or name hides no other", async () => {
  const app = await start({
    // One drive loses its partitions, another its port and name. The remaining entries must be
    // listed all the same.
    arrange: ({ router }) => {
      const drives = storageOf(router).drives;
      Object.assign(drives[0] ?? {}, { partitions: null });
      Object.assign(drives[1] ?? {}, { portId: null, deviceName: null });
    },
  });
  await app.until("Scans");
  await app.sees("Music");
});

test("an eject that hangs fails after seven polls, and can be tried again", async () => {
  const app = await start({ arrange: (world) => orders.ejectGoes(world, { ending: "hangs" }) });
  await app.until("Scans");
  // Opening the screen has already used the same action, so only the calls after this point are
  // counted as polls.
  const before = count(app.world, "/GetNodesPartitions");
  await app.tap("Eject Office");
  await app.until("Something went wrong");
  expect(count(app.world, "/GetNodesPartitions") - before).toBe(7);
  // The second try must first take away the old failure and then end with its own result.
  orders.ejectGoes(app.world, { ending: "succeeds" });
  await app.tap("Eject Office");
  await app.seesNo("Something went wrong");
  await app.until(safe);
});

// The drive vanishes from the list because its node is gone, which must not be mistaken for a
// finished eject.
test("a drive whose node drops out during the eject is not called safe", async () => {
  const app = await start({ arrange: (world) => orders.ejectGoes(world, { ending: "hangs" }) });
  await app.until("Scans");
  await app.tap("Eject Office");
  orders.deviceLeaves(app.world, { name: "Office" });
  // Waits for either ending, so that a wrong message would be caught by the next line and not run
  // into a timeout.
  await app.until(/safely removed|Something went wrong/);
  await app.seesNo(safe);
  await app.tap("Something went wrong");
  await app.seesNo("Scans");
});

// If the answer is lost, the router has already let go of the drive and the list no longer has it,
// so the eject succeeded. If the request is lost, the drive is still listed and the eject failed.
test.each([
  ["answer", safe],
  ["request", "Something went wrong"],
] as const)("an eject whose %s is lost ends as the list says", async (cut, message) => {
  const app = await start();
  await app.until("Scans");
  orders.answer(app.world, { action: "/nodes/storage/RemoveStorageDevice", cut });
  await app.tap("Eject Office");
  await app.until(message);
});

test("the next drive on a port does not inherit a failed eject", async () => {
  const app = await start({ arrange: (world) => orders.ejectGoes(world, { ending: "hangs" }) });
  await app.until("Scans");
  await app.tap("Eject Office");
  await app.until("Something went wrong");
  orders.drivePulledOut(app.world, { label: "Scans" });
  // This refresh comes while the port is empty, before another drive is plugged in at the same
  // node. The failure belonged to the drive that left and must not show up beside Stick.
  await app.tap("Refresh");
  await app.wait(10);
  orders.drivePluggedIn(app.world, { node: "Office" });
  await app.tap("Refresh");
  await app.until("Stick");
  await app.seesNo("Something went wrong");
});

test("a refresh that the router refuses raises one alert, and says so in the end", async () => {
  const app = await start();
  await app.until("Scans");
  const action = "/nodes/storage/GetNodesPartitions";
  orders.answer(app.world, { action, result: "_ErrorUnexpected", times: "always" });
  await app.tap("Refresh");
  await app.until("An unexpected error has occurred");
  // Going back closes the alert. The page then tells the failure itself, and the empty list of
  // dialogs shows that no second alert was waiting.
  await app.back();
  await app.until("Something went wrong. Please try again");
  expect(app.all("dialog")).toEqual([]);
});

// The screen still lists the drive when Eject is tapped. It was pulled out and not ejected, so it
// may leave the list but must not be called safe.
test("a drive that was pulled out is reported, then leaves the list", async () => {
  const app = await start();
  await app.until("Scans");
  orders.drivePulledOut(app.world, { label: "Scans" });
  await app.tap("Eject Office");
  await app.until("No storage device was found on Office.");
  await app.wait(11);
  await app.seesNo("Scans");
  await app.seesNo(safe);
});

test("the tile takes over a running eject, and goes with the last drive", async () => {
  const app = await start({
    arrange(world) {
      // Leaves Scans as the last drive, so that its eject empties the list.
      for (const label of ["Photos", "Music"]) orders.drivePulledOut(world, { label });
    },
  });
  await app.until("Scans");
  await app.tap("Eject Office");
  await app.back();
  // The eject was started on the screen, and the tile has to show it as still running.
  expect(app.all(".tile .eject[aria-busy]")).toHaveLength(1);
  await app.until(safe);
  await app.wait(6);
  await app.seesNo("External Storage");
  await app.open(screen);
  await app.until("No connected drives.");
});

test("the tile's refresh finds a new drive, and says what the router cannot read", async () => {
  // No screen is given, so the test stays where the tile is.
  const app = await startApp({ signedIn: "local", scene: "usbDrives" });
  await app.until("Scans");
  orders.drivePluggedIn(app.world, { deviceType: "Unsupported" });
  orders.drivePluggedIn(app.world, { node: "Office" });
  // Neither a label nor sizes
  Object.assign(storageOf(app.world.router).drives.at(-1) ?? {}, {
    partitions: [{ partitionName: "sdb1", fileSystem: "Unsupported" }],
  });
  // The tile has to find both new drives: one of an unsupported type, and one whose only partition
  // has a format that cannot be read and no sizes to calculate with.
  await app.tap("Refresh");
  await app.until("incompatible type of USB device");
  await app.sees("unsupported format or drive mapping");
  await app.tap("Supported usb formats and help");
  await app.until("APFS (read only)");
});

test("a single router's tile shows two partitions; not its title but a button leads to the screen", async () => {
  const app = await startApp({ signedIn: "local", ...single });
  await app.until("FTP: off");
  // Music is the third by label. It is left out of the tile and appears once the screen is open.
  expect(app.texts(".tile .partition .name")).toEqual(["Backups", "Photos"]);
  expect(app.all(".vantrel_external_storage.tile .head button")).toEqual([]);
  await app.tap("See details");
  await app.until("Music");
});

test("a router without storage is not asked for it", async () => {
  const app = await startApp({ signedIn: "local" });
  await app.wait(5);
  await app.seesNo("External Storage");
  // The whole log is searched as text, so a storage request would be found in whichever field it
  // stands.
  expect(JSON.stringify(app.world.log.entries)).not.toContain("/storage/Get");
});

test("authentication starts from the router's settings, and passes on its refusal", async () => {
  // Differs from the scene's settings in a way the form can show, and isRunning is a field that
  // the form does not offer.
  const held = { isAnonymousAccessEnabled: false, username: "maya", password: "low-tide", isRunning: true };
  const app = await start({
    screen: `${screen}/authentication`,
    arrange: ({ router }) => Object.assign(router.settings.smbServer, held),
  });
  await app.until("Username");
  expect(await app.valueIn("Username")).toBe("maya");
  await app.type("Password", "");
  await app.tap("Save");
  await app.until("Password is required.");
  await app.sees("has not been saved");
  // The refused save must leave the router's settings exactly as they were, although the form now
  // holds another password.
  expect(app.world.router.settings.smbServer).toEqual(held);
  await app.toggle("Authentication");
  await app.tap("Save");
  await app.until("Saved");
  // After the accepted save the router holds these three settings, without isRunning.
  expect(app.world.router.settings.smbServer).toEqual({
    isAnonymousAccessEnabled: true,
    username: "maya",
    password: "",
  });
});

test("a new user name leaves the password that another phone has set meanwhile", async () => {
  const held = { isAnonymousAccessEnabled: false, username: "maya", password: "low-tide" };
  const app = await start({
    screen: `${screen}/authentication`,
    arrange: ({ router }) => Object.assign(router.settings.smbServer, held),
  });
  await app.type("Username", "ana");
  // The app has already read low-tide. The save may change the name but must not write the older
  // password back.
  Object.assign(app.world.router.settings, { smbServer: { ...held, password: "high-tide" } });
  await app.tap("Save");
  await app.until("Saved");
  expect(app.world.router.settings.smbServer).toMatchObject({ username: "ana", password: "high-tide" });
});

test("a user name that blocks the save can be corrected although authentication is off", async () => {
  const app = await start({ screen: `${screen}/authentication` });
  await app.toggle("Authentication");
  await app.type("Username", "Zoë");
  // Turned off with a wrong name still in the field. The name is checked nevertheless, so the
  // field has to stay visible for the correction.
  await app.toggle("Authentication");
  await app.tap("Save");
  await app.sees("Use only letters");
  await app.type("Username", "Zoe");
  // Shows that the field was not taken away or reset while the name was being corrected.
  expect(await app.valueIn("Username")).toBe("Zoe");
  await app.tap("Save");
  await app.until("Saved");
});

test("the file sharing switch sends nothing, and Cancel puts it back", async () => {
  const app = await start({ screen: `${screen}/networkFileSharing` });
  await app.toggle("Network File Sharing");
  await app.tap("Save");
  await app.seesNo("Saved");
  await app.tap("Cancel");
  // The switch began as off and was turned on, so false here comes from Cancel.
  expect(await app.isOn("Network File Sharing")).toBe(false);
});

test("the help explains the drives of a mesh, and leads back to them", async () => {
  const app = await start();
  await app.tap("Learn more about External Storage");
  await app.sees("What can I connect to the USB port on my node or router?");
  await app.back();
  await app.sees("Eject");
});

test("a late failure of an earlier visit's read is not told over the list that was read since", async () => {
  const app = await start({ screen: "vantrel_homescreen" });
  // The first visit's read fails after 8000 ms, while the second visit reads the list without that
  // delay.
  orders.answer(app.world, {
    action: "/nodes/storage/GetNodesPartitions",
    delay: 8000,
    result: "ErrorNotReady",
  });
  await app.open(screen);
  await app.back();
  await app.open(screen);
  await app.until("Scans");
  // Outlasts the delayed failure, so it has arrived by the time the alerts are checked. With no
  // alert at all, the joined text is empty.
  await app.wait(10);
  expect(app.texts(".externalStorage [role=alert]").join("")).toBe("");
});
