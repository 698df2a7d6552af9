import { expect, test } from "vitest";
import { orders } from "../../../../simulator/orders";
import type { SceneName } from "../../../../simulator/scenes";
import { type App, startApp } from "../../../../testing/startApp";

const wizard = "vantrel_nodes_child_troubleshooting";
const office = ({ world }: App) => world.router.devices.find("Office");

async function start(friendlyName = "Office", scene: SceneName[] = ["officeOffline"]) {
  const app = await startApp({ signedIn: "local", scene });
  await app.open(wizard, {
    networkDevice: { friendlyName, ssid: "Harbour Home", uuid: office(app)?.deviceID },
  });
  return app;
}

test("a node that comes back during the check is announced on the dashboard", async () => {
  const app = await start();
  await app.sees("Your Office node can't connect to Harbour Home.");
  await app.tap("Light Is Not Red");
  await app.tap("I've Done This");
  await app.wait(20);
  await app.sees("Waiting for node");
  orders.deviceJoins(app.world, { name: "Office" });
  await app.until("Office is back in business.", 10);
  expect(app.path).toBe("vantrel_homescreen");
  await app.seesNo("1 offline");
});

test("a node that only had no power is noticed at the first question, but not in a list older than its message", async () => {
  const app = await start("Office", []);
  await app.wait(10);
  orders.deviceLeaves(app.world, { name: "Office" });
  await app.wait(30);
  await app.sees("Is its light red?");
  orders.deviceJoins(app.world, { name: "Office" });
  await app.until("Office is back in business.", 20);
  expect(app.path).toBe("vantrel_homescreen");
});

test("a check that runs out says so once, and looks only now and then from there", async () => {
  const app = await start("<b>Den</b>");
  await app.tap("Light Is Red");
  await app.tap("Okay, Try It Now");
  await app.wait(47);
  await app.sees("Just a few more seconds");
  await app.until("<b>Den</b> is still offline.", 46);
  await app.sees("Need help? Contact Vantrel Support");
  const asked = app.asked().length;
  await app.wait(10);
  expect(app.asked().slice(asked)).not.toContain("/devicelist/GetDevices");

  await app.tap("Light Is Red");
  await app.back();
  await app.sees("Your <b>Den</b> node can't connect");
  await app.seesNo("Need help?");
});

test("a node that takes longer than the check is still noticed, but no question is taken away for it", async () => {
  const app = await start();
  await app.tap("Light Is Not Red");
  await app.tap("I've Done This");
  await app.until("Office is still offline.", 93);
  await app.wait(60);
  await app.tap("Remove this node from my network");
  orders.deviceJoins(app.world, { name: "Office" });
  await app.wait(30);
  await app.tap("Keep this node");
  await app.until("Office is back in business.", 20);
  expect(app.path).toBe("vantrel_homescreen");
});

test("the message about a second node brings its help in place of the first one's", async () => {
  const app = await start("Den");
  await app.tap("Light Is Red");
  await app.tap("Okay, Try It Now");
  await app.until("Den is still offline.", 93);
  await app.wait(1);
  await app.open(wizard, { networkDevice: { friendlyName: "Office", ssid: "Harbour Home" } });
  await app.sees("Your Office node can't connect to Harbour Home.");
  await app.seesNo("Need help?");
  await app.tap("Light Is Red");
  await app.sees("Move nodes");
});

test("the node is removed only after a yes", async () => {
  const app = await start();
  await app.tap("Remove this node from my network");
  await app.tap("Keep this node");
  expect(office(app)).toBeDefined();
  await app.tap("Remove this node from my network");
  await app.tap("Remove this node");
  await app.until("Your Office node has been removed from your network.");
  expect(office(app)).toBeUndefined();
});

test("a node that is online again stays, and the user is told", async () => {
  const app = await start();
  orders.deviceJoins(app.world, { name: "Office" });
  await app.tap("Remove this node from my network");
  await app.tap("Remove this node");
  await app.sees("Removing node...");
  await app.until("Only a node that is offline can be removed");
  await app.seesNo("Removing node...");
  expect([app.path, office(app) !== undefined]).toEqual([wizard, true]);
});

test.each([
  [{ cut: "answer" }, "Your Office node has been removed"],
  [{ result: "Error" }, "Something went wrong"],
] as const)("a removal that meets %j says what has happened", async (fault, message) => {
  const app = await start();
  orders.answer(app.world, { action: "/devicelist/DeleteOfflineDevices", ...fault });
  await app.tap("Remove this node from my network");
  await app.tap("Remove this node");
  await app.until(message);
});

test.each([wizard, "vantrel_nodes_parent_troubleshooting"])(
  "%s without a node leads to the dashboard",
  async (path) => {
    const app = await startApp({ signedIn: "local", screen: path });
    await app.until(() => app.path === "vantrel_homescreen", 2);
  },
);
