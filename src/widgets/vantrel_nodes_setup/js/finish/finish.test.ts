/*
 * Plays the end of setup against a simulated router and home, apart from the first test, which
 * checks the merging of child lists directly. The other tests walk to a given screen, order a
 * failure where they need one, and then look at the screen, the simulated router's settings or the
 * stored data. They cover refused consent, the time zone, failing children and the naming of
 * nodes.
 */
import { expect, onTestFinished, test, vi } from "vitest";
import { orders } from "../../../../../simulator/orders";
import { type App, startApp } from "../../../../../testing/startApp";
import { goThroughSetup, newcomer } from "../../../../../testing/throughSetup";
import { childrenOfNetwork } from "./childrenOfNetwork";

const consent = "/core/SetDataUploadUserConsent";
const parentOf = ({ world }: App) => (world.newNodes[0] as App["world"]["newNodes"][number]).router;

// Node "a" has no name at all, "b" has also joined under its second MAC address, and "C" is not
// listed.
test("listed and joined children are shown once each, by name, and the unlisted ones wait", () => {
  const listed = (deviceID: string, deviceName: string, macAddress: string) => ({
    ...{ deviceID, deviceName, deviceLocation: "" },
    ...{ model: { modelNumber: "QX300" }, knownInterfaces: [{ macAddress: "other" }, { macAddress }] },
  });
  const { all, waiting } = childrenOfNetwork(
    [listed("a", "", "A"), listed("b", "Vantrel4002", "B")],
    [
      { macAddress: "B", deviceLocation: "Attic" },
      { macAddress: "C", modelNumber: "TR40s", pin: "1234" },
    ],
  );
  // Node "b" takes the joined location Attic over its own name. Of the unnamed ones, the listed
  // "a" is counted first and gets 1, and the waiting "C" gets 2.
  expect(all.map(({ name }) => name)).toEqual(["Attic", "Child node 1", "Child node 2"]);
  // "C" has no deviceID, so its MAC address stands in. Its hardware version falls back to "1", and
  // its model TR40s is turned into TR410.
  expect(waiting).toEqual([
    {
      ...{ deviceID: "C", macAddress: "C", deviceName: "Child node 2", deviceLocation: "Child node 2" },
      model: { modelNumber: "TR410", hardwareVersion: "1" },
    },
  ]);
});

test("a refusal of diagnostic data outlasts the side screens, and a router that does not take it hears it later", async () => {
  const app = await startApp({ scene: "newHome" });
  await goThroughSetup(app, { to: "Help us help you" });
  // Starts the router from consent given, so that a later false can only come from the refusal.
  parentOf(app).settings.userConsent = true;
  await app.toggle(/^Send diagnostic data/);
  // Opens and closes both linked texts, which must not bring the checkbox back to its ticked
  // default.
  await app.tap("Privacy Pledge");
  await app.tap("Continue");
  await app.tap("diagnostic data");
  await app.tap("Close");
  expect(await app.isOn(/^Send diagnostic data/)).toBe(false);

  // Three errors use up all the tries that the last screen makes, so the refusal has to be kept
  // and sent later.
  orders.answer(app.world, { action: consent, result: "_ErrorUnexpected", times: 3 });
  await goThroughSetup(app, { from: "Help us help you" });
  await app.wait(1);
  app.all('[data-event="DASHBOARD"]')[0]?.click();
  await app.until(`${newcomer.ssid} is Online`);
  // The refusal arrives after the dashboard is up. Once the router has taken it, the stored copy
  // must be gone too.
  await app.until(() => !parentOf(app).settings.userConsent);
  await app.wait(1);
  expect(app.restarts).toBe(1);
  expect(app.stored()).not.toContain("refusedConsent");
});

test("the router gets the phone's time zone", async () => {
  const app = await startApp({ scene: "newHome" });
  await goThroughSetup(app, { to: "Help us help you" });
  // getTimezoneOffset counts minutes from local time to UTC, so nine hours ahead is -540, which is
  // Japan's time. The mock is set only now, as the zone is read when Next is tapped.
  vi.spyOn(Date.prototype, "getTimezoneOffset").mockReturnValue(-9 * 60);
  onTestFinished(() => void vi.restoreAllMocks());
  await app.tap("Next");
  await app.until(() => parentOf(app).settings.clock.timeZoneID.startsWith("JST"), 10);
});

test("a child that fails is reported with its help, and after a second failure with the tips", async () => {
  const app = await startApp({ scene: "newHome" });
  // Makes the join of node 2 fail while it is being onboarded.
  const failJoin = () => orders.joinGoes(app.world, { node: 2, failsIn: "Onboarding" });
  failJoin();
  await goThroughSetup(app, { to: "Adding your child nodes" });
  await app.until("Your network", 900);
  await app.tap(/^There was a problem adding child nodes/);
  await app.tap("I've done this");

  failJoin();
  await app.tap("Add more nodes");
  await app.tap("Next");
  await app.tap("Node light is solid");
  await app.until("Some nodes are having trouble joining", 900);
  await app.tap("I'll add later");
  await app.until("Customize your transmit region?");
});

test("a node's own name that was not saved is still there at the second try", async () => {
  const app = await startApp({ scene: "newHome" });
  await goThroughSetup(app, { to: "Where is this node?" });
  await app.tap("Name it something else");
  await app.type("Name", "Sail loft");
  // Only the first save fails, so the typed name has to come from what the app kept and not from
  // the router.
  orders.answer(app.world, {
    action: "/devicelist/SetDeviceProperties",
    result: "_ErrorUnexpected",
    times: 1,
  });
  await app.tap("Next");
  await app.until("The name was not saved");
  await app.tap(/^(OK|Ok|Try Again|Close)$/);
  await app.until("Name it something else");
  await app.tap("Name it something else");
  // The name was never saved, yet the field is filled in with it.
  expect(await app.valueIn("Name")).toBe("Sail loft");
});

test("the chosen room outlives a look at the own names, also after a failed save", async () => {
  const app = await startApp({ scene: "newHome" });
  const lookAtOwnNames = async () => {
    await app.tap("Name it something else");
    await app.back();
    await app.until("Name it something else");
  };
  // Reads the titles of the ticked rooms as a list, so that two ticked rooms would fail the test
  // as well as none.
  const chosen = () => app.texts("[aria-checked=true] .title");

  await goThroughSetup(app, { to: "Where is this node?" });
  await app.tap("Office");
  await lookAtOwnNames();
  expect(chosen()).toEqual(["Office"]);
  orders.answer(app.world, { action: "/devicelist/SetDeviceProperties", result: "_ErrorUnexpected" });
  await app.tap("Next");
  await app.until("The name was not saved");
  await app.tap(/^(OK|Ok|Try Again|Close)$/);
  await app.until("Name it something else");
  expect(chosen()).toEqual(["Office"]);
  // A room chosen after the failed save must replace the kept one, or the first choice would come
  // back.
  await app.tap("Kitchen");
  await lookAtOwnNames();
  expect(chosen()).toEqual(["Kitchen"]);
});

test("an unsent refusal does not outlast a later setup of that router with consent", async () => {
  const app = await startApp({ scene: "newHome" });
  await goThroughSetup(app, { to: "Help us help you" });
  // Plants refusals for this router and for another one, as if earlier setups could not deliver
  // them.
  localStorage.setItem("refusedConsent", JSON.stringify([parentOf(app).node.serialNumber, "another"]));
  await goThroughSetup(app, { from: "Help us help you" });
  await app.until(`${newcomer.ssid} is Online`);
  // Leaves time for a kept refusal to be sent, since something that must not happen cannot be
  // waited for.
  await app.wait(10);
  // Only this router's entry is dropped. The other router has still to hear its refusal.
  expect([parentOf(app).settings.userConsent, localStorage.getItem("refusedConsent")]).toEqual([
    true,
    '["another"]',
  ]);
});
