/*
 * Runs the administration page inside the whole app against a simulated router and cloud. startApp
 * signs in and can open a screen, while scene and arrange shape the simulated world and orders
 * changes how it answers single actions. The tests then tap through the app as a user would, and
 * look either at the text on the screen or at what has reached app.world, which shows that a
 * change was really saved and not merely displayed.
 */
import { expect, test, vi } from "vitest";
import { orders } from "../../../../simulator/orders";
import type { World } from "../../../../simulator/world";
import { startApp } from "../../../../testing/startApp";

const screen = "vantrel_router_admin";

test("the menu leads to the page, which offers what the router's services allow", async () => {
  const app = await startApp({ signedIn: "local" });
  await app.tap("Menu");
  await app.tap("Network Administration");
  for (const text of [
    /Nodes\s+2/,
    "Change Router Password and Hint",
    "HomeKit Integration",
    "Scheduled Restart",
    "Restart Network",
  ]) {
    await app.sees(text);
  }
  await app.back();
  await app.sees("Harbour Home is Online");
  expect(app.errors).toEqual([]);
});

test("a mesh without the optional services has none of their rows", async () => {
  // Two rows hang on these services in opposite ways: the update switch disappears when EasyLink
  // is there, the restart button when a mesh lacks Setup3.
  const arrange = ({ router: { services } }: World) =>
    services.add("/easylink/EasyLink").delete("/nodes/setup/Setup3");
  const app = await startApp({ signedIn: "local", scene: "noOptionalService", arrange, screen });
  await app.sees("Change Router Password");
  for (const text of [
    "and Hint",
    "HomeKit",
    "Scheduled Restart",
    "Restart Network",
    "Automatic Firmware",
    "Transmit Region",
  ]) {
    await app.seesNo(text);
  }
});

test("a router whose region is fixed names none, and the page opens without an error", async () => {
  const app = await startApp({
    signedIn: "local",
    // The answer names neither a country nor a list of countries, so the page must settle on
    // showing no row before it looks for a name.
    arrange: (world) =>
      orders.answer(world, {
        action: "/powertable/GetPowerTableSettings",
        result: "OK",
        output: { isPowerTableSelectable: false },
        times: "always",
      }),
    screen,
  });
  // Gives a late row or error time to turn up. Right after the start the absence of the text would
  // prove little.
  await app.wait(30);
  await app.seesNo("Transmit Region");
  expect(app.errors).toEqual([]);
});

test("a router that only checks for updates shows the switch off, and a tap lets it install", async () => {
  const arrange = ({ router }: World) => {
    // The switch counts as on only for "AutomaticallyCheckAndInstall", so this policy shows as off
    // and a tap asks for the installing one.
    router.settings.firmwareUpdate.updatePolicy = "AutomaticallyCheck";
  };
  const app = await startApp({ signedIn: "local", arrange, screen });
  expect(await app.isOn("Automatic Firmware Update")).toBe(false);
  await app.toggle("Automatic Firmware Update");
  await app.until(
    () => app.world.router.settings.firmwareUpdate.updatePolicy === "AutomaticallyCheckAndInstall",
    5,
  );
});

test("a new time zone is marked as saved, once", async () => {
  const app = await startApp({ signedIn: "local", screen });
  await app.tap("Time Zone");
  await app.until(() => app.all('[role="radio"]').length > 0);
  // Takes whichever zone is not chosen and reads its name from the page, so the test does not
  // depend on the simulator's own zone.
  const other = app.all('[role="radio"][aria-checked="false"]')[0];
  const name = other?.querySelector(".title")?.textContent ?? "";
  other?.click();
  await app.tap("Save");
  await app.until("Restart Network");
  await app.sees("Saved");
  await app.sees(name);
  await app.wait(1);
  // The mark needs the time zone page as the last screen. Coming back from the nodes, the page
  // works it out anew and drops it.
  await app.tap("Nodes");
  await app.sees("Living room");
  await app.back();
  await app.sees("Restart Network");
  await app.seesNo("Saved");
});

test("the network is restarted after a question", async () => {
  const app = await startApp({ signedIn: "local", screen });
  await app.tap("Restart Network");
  await app.tap("Restart");
  await app.until("Restarted.");
  // The log counts what arrived at the router, so a restart ordered twice would fail here although
  // the screen looks the same.
  expect(app.world.log.count("/core/Reboot")).toBe(1);
});

test("a phone that has slept during the restart looks for the router on, before it calls it lost", async () => {
  const app = await startApp({ signedIn: "local", screen });
  await app.tap("Restart Network");
  await app.tap("Restart");
  await app.wait(8);
  // Moves the clock ten minutes on without running the timers in between, as a sleeping phone
  // does. A deadline taken from the clock alone would already have passed.
  vi.setSystemTime(Date.now() + 10 * 60_000);
  await app.until("Restarted.");
});

// Whether the order or its answer gets lost, the app hears the same nothing, so both cases must
// end in the same message.
test.each(["request", "answer"] as const)(
  "a restart whose %s is lost does not end in silence",
  async (cut) => {
    const app = await startApp({ signedIn: "local", screen });
    orders.answer(app.world, { action: "/core/Reboot", cut });
    await app.tap("Restart Network");
    await app.tap("Restart");
    await app.sees("We can't tell whether your router is restarting.");
    await app.seesNo("Restarting...");
  },
);

test("a single router has a row of its own, and is renamed on its details", async () => {
  const app = await startApp({ signedIn: "local", scene: "plainRouter", screen });
  await app.sees("Router IP Details");
  await app.tap("Living room");
  await app.sees("Internet source");
  await app.type("Name", "Hallway");
  await app.tap("Save");
  await app.until("Saved");
  // The name alone could have landed on another device; isAuthority shows that the router itself
  // carries it.
  expect(app.world.router.devices.find("Hallway")?.isAuthority).toBe(true);
  await app.back();
  await app.sees("Restart Network");
  await app.sees("Hallway");
});

test("a single router on a line with IPv6 alone can be updated", async () => {
  // The update row is disabled while hasLine finds no line in the WAN status, so a line with IPv6
  // alone has to count as one.
  const arrange = (world: World) => orders.lineIs(world, { kind: "IPv6" });
  const app = await startApp({ signedIn: "local", scene: ["plainRouter", "updateAvailable"], arrange });
  await app.until("Important update available.");
  await app.open(screen);
  await app.wait(5);
  await app.tap("Update");
  await app.until("Update Now");
});

test("a single router's new name reaches the account although the router's answers are lost", async () => {
  const app = await startApp({ signedIn: "cloud", scene: "plainRouter", screen });
  await app.tap("Living room");
  // Placed once the details are open, so that it meets the saving. The router's answer is lost
  // four times in a row, and the new name must still get to the cloud.
  orders.answer(app.world, { action: "/devicelist/SetDeviceProperties", cut: "answer", times: 4 });
  await app.type("Name", "Hallway");
  await app.tap("Save");
  await app.until("Saved");
  await app.until(() => app.world.cloud.networks[0]?.friendlyName === "Hallway", 5);
});

test.each([screen, `${screen}/nodeNames`])("%s takes a phone's properties off a node", async (path) => {
  const app = await startApp({
    signedIn: "local",
    // The node gets a property that belongs to a phone. void drops the new length that push
    // returns.
    arrange: ({ router }) =>
      void router.devices.find("Office")?.properties.push({ name: "userDeviceOS", value: "Android" }),
  });
  const names = () => app.world.router.devices.find("Office")?.properties.map(({ name }) => name);
  expect(names()).toContain("userDeviceOS");
  await app.open(path);
  await app.wait(5);
  // The whole list is compared, so the repair must remove the foreign property and keep the node's
  // own name and location.
  expect(names()).toEqual(["userDeviceName", "userDeviceLocation"]);
});
