/*
 * Drives the app through its screens against a simulated router and checks what the user sees and
 * what the router holds afterwards. `edit` opens the filter screen in editing mode and returns
 * helpers that work on that running app. Cases for a second phone change the router's settings
 * directly, behind the app's back, between opening the editor and saving.
 */
import { expect, test } from "vitest";
import { orders } from "../../../../simulator/orders";
import { startApp } from "../../../../testing/startApp";

const lockOut = "This will deny access for the device you are currently using.";
const wpsQuestion = "Enabling MAC filtering will disable WPS.";
const listed = "AA:BB:CC:DD:EE:01";

/**
 * `filter` is merged into the router's filter settings before the app starts. `more` is spread
 * last, so a case that brings its own `arrange` replaces that step and its `filter` has no effect.
 */
async function edit(filter: object = {}, more: Parameters<typeof startApp>[0] = {}) {
  const app = await startApp({
    signedIn: "local",
    screen: "vantrel_mac_filtering",
    arrange: ({ router }) => void Object.assign(router.settings.macFilter, filter),
    ...more,
  });
  await app.tap("Edit");
  const add = async (address: string) => {
    await app.type("MAC address", address);
    await app.tap("Add a Rule");
  };
  // Reaches the mode screen by the row titled "Off", so it works only while the draft's mode is
  // "Disabled".
  const choose = async (mode: RegExp) => {
    await app.tap("Off");
    await app.tap(mode);
  };
  // A function, so that each check reads the router's settings at that moment.
  return { app, add, choose, settings: () => app.world.router.settings };
}

test("typed addresses are checked and formatted, and the filter turns WPS off", async () => {
  const { app, add, choose, settings } = await edit();
  // Three pairs are too few for an address, so the field shows an error and nothing is added.
  await add("aa-bb-cc");
  expect(app.texts(".error-macAddress")).toEqual([expect.stringMatching(/MAC address/i)]);
  await add("aa-bb-cc-dd-ee-01");
  // The same address without separators. Both spellings become AA:BB:CC:DD:EE:01, so the second
  // counts as a duplicate.
  await add("aabbccddee01");
  await app.sees("This MAC Address already exists in the list.");
  await choose(/^Deny Access/);
  await app.tap("Save");
  // The phone is not on this Deny list, so the question about WPS is the only one.
  await app.sees(wpsQuestion);
  await app.tap("Yes");
  await app.until("Saved");
  expect(settings().macFilter).toMatchObject({ macFilterMode: "Deny", macAddresses: [listed] });
  expect(settings().wps.enabled).toBe(false);
  await app.sees("Edit");
  await app.open("vantrel_wireless/wps");
  await app.until("MAC filter enabled");
});

test("a typed address is saved with the mode, or its error shown, unless the filter is turned off", async () => {
  const { app, choose, settings } = await edit();
  await choose(/^Deny Access/);
  // The text is never added by hand: Save tries to add it and stops at the error, because the mode
  // is not "Disabled".
  await app.type("MAC address", "aa-bb-cc");
  await app.tap("Save");
  await app.until(() => app.all(".error-macAddress").length > 0);
  expect(settings().macFilter.macFilterMode).toBe("Disabled");
  await app.type("MAC address", listed);
  await app.tap("Save");
  await app.tap("Yes");
  await app.until("Saved");
  expect(settings().macFilter).toMatchObject({ macFilterMode: "Deny", macAddresses: [listed] });

  await app.tap("Edit");
  await app.type("MAC address", "aa-bb-cc");
  await app.tap("Deny Access");
  // With the filter off, the same unfinished address no longer holds up the save, and no question
  // comes.
  await app.tap(/^Off/);
  await app.tap("Save");
  await app.until(() => settings().macFilter.macFilterMode === "Disabled");
});

test("a laptop that was first seen by cable counts with its Wi-Fi address", async () => {
  const name = "Family photos";
  const { app, choose } = await edit(
    {},
    { arrange: (world) => orders.deviceJoins(world, { name, wired: false }) },
  );
  await choose(/^Allow Access/);
  await app.tap("Select from device list");
  for (const chosen of [name, "Maya's phone"]) await app.toggle(chosen);
  await app.tap("Done");
  await app.sees(name);
  await app.tap("Save");
  // One Yes is enough: the phone is on the Allow list, so there is no lock-out to confirm.
  await app.tap("Yes");
  await app.until("Saved");
  // In Allow mode the laptop keeps its connection only if the listed address is the one it uses on
  // Wi-Fi.
  expect(app.world.router.devices.find(name)?.connections).toHaveLength(1);
});

// The lock-out question comes when the phone is missing from an Allow list or present on a Deny
// list. In the middle case it is allowed, so the WPS question comes first.
test.each([
  [/^Allow Access/, false, lockOut],
  [/^Allow Access/, true, wpsQuestion],
  [/^Deny Access/, true, lockOut],
])("%s, with the phone listed %s, asks: %s", async (mode, isListed, question) => {
  const { app, choose, settings } = await edit();
  await choose(mode);
  if (isListed) {
    await app.tap("Select from device list");
    await app.toggle("Maya's phone");
    await app.tap("Done");
  }
  await app.tap("Save");
  await app.until(question, 5);
  // Going back from a question counts as a no: the editor stays open and the router is unchanged.
  await app.back();
  await app.sees("Add a Rule");
  expect(settings().macFilter.macFilterMode).toBe("Disabled");
});

test("a phone that its own filter shuts out is told that it is off the Wi-Fi", async () => {
  const { app, choose } = await edit();
  await choose(/^Allow Access/);
  await app.tap("Save");
  // The first Yes accepts the lock-out, the second the end of WPS.
  await app.tap("Yes");
  await app.tap("Yes");
  await app.until("Saved");
  await app.until("You aren't connected to Harbour Home", 20);
});

test("from away there is no lock-out to ask about", async () => {
  // Away from the router the phone's own address is not looked up, so even an empty Allow list
  // leads straight to the WPS question.
  const { app, choose } = await edit({}, { signedIn: "cloud", away: true });
  await choose(/^Allow Access/);
  await app.tap("Save");
  await app.sees(wpsQuestion);
});

test("a save keeps what another phone has changed in the list meanwhile", async () => {
  const [removed, added] = ["AA:BB:CC:DD:EE:02", "AA:BB:CC:DD:EE:03"];
  const { app, add, settings } = await edit({ macFilterMode: "Deny", macAddresses: [removed] });
  // The other phone swaps the only entry while the editor is open. The save must neither bring
  // back the removed address nor lose the new one: the result is the other phone's list plus the
  // address added here.
  settings().macFilter.macAddresses = [added];
  await add(listed);
  await app.tap("Save");
  await app.until("Saved");
  expect(settings().macFilter.macAddresses).toEqual([added, listed]);
});

test.each([
  ["the present list", "Deny"],
  ["a new one", "Disabled"],
])("an address for %s to deny is not saved when another phone has switched to Allow", async (_, mode) => {
  const { app, add, choose, settings } = await edit({ macFilterMode: mode });
  // In this case Deny is only the draft's choice; in the other it is already the saved mode.
  if (mode === "Disabled") await choose(/^Deny Access/);
  const others = { macFilterMode: "Allow", macAddresses: ["AA:BB:CC:DD:EE:02"] } as const;
  Object.assign(settings().macFilter, others);
  await add(listed);
  await app.tap("Save");
  // Only a changed mode brings up the WPS question, so the case that starts in Deny has nothing to
  // confirm.
  if (mode === "Disabled") await app.tap("Yes");
  await app.until("Your data has not been saved.");
  expect(settings().macFilter).toMatchObject(others);
  if (mode === "Deny") return;
  // The refused save has read the router again, so the app now knows of the Allow mode and a
  // second save is a deliberate switch. The Deny list then holds only the address added here,
  // without the other phone's allowed one.
  await app.tap("Save");
  await app.tap("Yes");
  await app.until("Saved");
  expect(settings().macFilter).toMatchObject({ macFilterMode: "Deny", macAddresses: [listed] });
});

test("the picker stops at the router's limit, and the back key takes each step back", async () => {
  const { app } = await edit({ macAddresses: [listed], maxMACAddresses: 2 });
  await app.tap("Select from device list");
  await app.toggle("Maya's phone");
  await app.wait(1);
  // With a limit of 2 and one address listed there is room for one pick. The row left enabled is
  // the picked one, which can still be tapped off.
  expect(app.all(".tickable:not([disabled])")).toHaveLength(1);
  // The first back only drops the pick and stays in the picker. The next one, on the filter
  // screen, cancels the edit, and the last leaves for the home screen.
  await app.back();
  await app.toggle("Maya's laptop");
  await app.tap("Done");
  await app.sees("Maximum number of MAC addresses added.");
  await app.seesNo("Maya's phone");
  await app.back();
  await app.seesNo("Maya's laptop");
  await app.sees("Unknown device");
  await app.back();
  await app.until(() => app.path === "vantrel_homescreen", 3);
});

test("a removal survives a refused save, and a changed list alone asks nothing", async () => {
  const { app, settings } = await edit({ macFilterMode: "Deny", macAddresses: [listed] });
  // The first click brings out the row's delete button, the second uses it.
  for (const button of [".trash", ".slidingButtons .delete"]) app.all(button)[0]?.click();
  await app.wait(1);
  app.world.staging.add("/macfilter/SetMACFilterSettings", { result: "ErrorInvalidMACAddress" });
  await app.tap("Save");
  await app.until("Your data has not been saved.");
  // The removal is still in the draft after the refusal, so saving again is enough. The mode is
  // the same, so no question comes.
  await app.tap("Save");
  await app.until("Saved");
  expect(settings().macFilter.macAddresses).toEqual([]);
});

test("a save right after a removal holds it", async () => {
  const { app, settings } = await edit({
    macFilterMode: "Deny",
    macAddresses: [listed, "AA:BB:CC:DD:EE:02"],
  });
  // The second round does not pause, so Save follows right on the last removal and has to include
  // it.
  for (const pause of [1, 0]) {
    for (const button of [".trash", ".slidingButtons .delete"]) app.all(button)[0]?.click();
    await app.wait(pause);
  }
  await app.tap("Save");
  await app.until("Saved");
  expect(settings().macFilter.macAddresses).toEqual([]);
});

test("chosen devices outlive a lost Wi-Fi and a long pause", async () => {
  const { app } = await edit();
  const { phone } = app.world;
  await app.tap("Select from device list");
  await app.toggle("Maya's laptop");
  // Losing the Wi-Fi moves the app to another screen, and rejoining brings the picker back. The
  // pick has to last through both that and the pause of 180.
  phone.leave();
  await app.until(() => app.path.startsWith("vantrel_connectivity"));
  orders.phoneJoinsWifi(app.world);
  await app.until(() => app.path === "vantrel_mac_filtering/deviceListView");
  phone.pause();
  await app.wait(180);
  phone.resume();
  await app.wait(10);
  await app.tap("Done");
  await app.sees("Maya's laptop");
});
