import { expect, test } from "vitest";
import { orders } from "../../../../simulator/orders";
import { type App, startApp } from "../../../../testing/startApp";
import { goThroughSetup } from "../../../../testing/throughSetup";

async function openFromMenu(app: App): Promise<void> {
  await app.tap("Menu");
  await app.tap("Set Up a New Product");
  await app.sees("Create Another Network");
}

async function goToFirstStep(app: App): Promise<void> {
  await app.until("Terms and Conditions");
  await app.tap("Agree");
}

test.each(["local", "cloud"] as const)(
  "signed in (%s), a node is added and given a name of its own",
  async (signedIn) => {
    const app = await startApp({ scene: "newNode", signedIn });
    await openFromMenu(app);
    await app.tap(/^Add a node to Harbour Home/);
    await goToFirstStep(app);
    await app.until("Plug additional nodes");
    await app.seesNo("skip this step");
    await app.wait(2);
    await app.tap("Next");
    await app.wait(10);
    await app.tap("Node light is solid");
    await app.until("Office 2", 600);

    await app.tap("Name it something else");
    for (const [name, message] of [
      ["  ", "Please enter a name"],
      ["Office", "The name has already been used"],
    ] as const) {
      await app.type("Name", name);
      await app.tap("Next");
      await app.sees(message);
      await app.wait(1);
    }
    await app.type("Name", " <b>Shed</b> ");
    await app.tap("Next");
    await app.until("Your network");
    await app.wait(1);
    expect(app.texts(".network li")).toEqual(["Living room", "<b>Shed</b>", "Office"]);

    await app.tap("Next");
    await app.tap("Finish");
    await app.until("Harbour Home is Online");
    expect(app.world.router.devices.nodes).toHaveLength(3);
    expect(app.errors).toEqual([]);
  },
);

test("nodes whose firmware differs are updated before the dashboard", async () => {
  const app = await startApp({ scene: ["newNodePluggedIn", "twoUpdates"], signedIn: "local" });
  const { setupMachine } = await import("../../../shared/machines/setupMachine");
  setupMachine.send("CHILD");
  await goToFirstStep(app);
  await goThroughSetup(app, { from: "Plug additional nodes", to: "Make sure everything" });
  await app.tap("Node light is solid");
  await app.until("Where is this node?", 900);
  await app.tap("Garage");
  await app.tap("Next");
  await goThroughSetup(app, { from: "Add more nodes", to: "Go ahead and move" });
  await app.tap("Finish");
  await app.until("A firmware update is available");
  await app.tap("Update now");
  await app.until(/[1-9]\d?% complete/);
  await app.until("Harbour Home is Online", 900);
});

test("DFS is warned of each time, and the user may go on all the same", async () => {
  const app = await startApp({
    scene: ["newNode", "everyService"],
    signedIn: "local",
    arrange: ({ router }) => Object.assign(router.settings.dfs, { isDFSSupported: true, isDFSEnabled: true }),
  });
  await app.wait(3);
  await openFromMenu(app);
  await app.tap(/^Add a node to/);
  await app.tap("Continue Anyway");
  await app.until("Terms and Conditions");
  await app.tap("Disagree");
  await app.tap("To extend my Wi-Fi with a new child node");
  await app.sees("Turn off DFS to add a node");
});

test.each([
  { scene: "plainRouter", taps: [/^Set Up a New Mesh WiFi System/], text: "What are you setting up?" },
  { scene: "plainRouter", taps: ["Create Another Network"], text: "Get ready for setup" },
  { scene: "newNode", taps: ["Create Another Network", "Let's Go"], text: "Terms and Conditions" },
  { scene: "newNode", taps: [/^Replace Vantrel router/], text: "Terms and Conditions" },
] as const)(
  "$taps leads to '$text', and the back key to the sign-in from before",
  async ({ scene, taps, text }) => {
    const app = await startApp({ scene, signedIn: "local" });
    const { adminPassword } = app.sandbox.connectivity.getCredentials();
    await openFromMenu(app);
    for (const name of taps) await app.tap(name);
    await app.until(text);
    await app.back();
    await app.until(() => app.path.startsWith("vantrel_add_devices"), 10);
    expect(app.sandbox.connectivity.getCredentials().adminPassword).toBe(adminPassword);
  },
);

test("the instructions for a reset stay while the network is down, and while the phone is put away", async () => {
  const app = await startApp({ signedIn: "local", screen: "vantrel_add_devices/setupSelection" });
  await app.wait(10);
  await app.tap("To improve my network by replacing the parent node");
  await app.tap("Got It");
  orders.routerFallsSilent(app.world);
  await app.wait(150);
  orders.phonePauses(app.world);
  await app.wait(150);
  orders.phoneResumes(app.world);
  await app.wait(60);
  await app.sees("press the reset button on each node");

  await app.back();
  await app.until("You aren't connected to Harbour Home");
});

test("a second choice, made before the first has opened its screen, does not count", async () => {
  const app = await startApp({ signedIn: "local", screen: "vantrel_add_devices" });
  const [addNode, replace] = app.all(".content [data-event]");
  replace?.click();
  addNode?.click();
  await app.until("Terms and Conditions");
  const { setupMachine } = await import("../../../shared/machines/setupMachine");
  expect(setupMachine.context).toMatchObject({ upgradeNetwork: true, fromDashboard: false });
});
