/*
 * Walks the product setup twice, once for a new home and once for a third node in an existing
 * mesh. The shared setup helpers answer the screens, and the tests step in where an answer differs
 * or time has to pass. At the end the simulated routers and cloud are compared with what was
 * entered, so a friendly last screen alone does not pass.
 */
import { expect, test } from "vitest";
import { answer, goThroughSetup, newcomer } from "../testing/throughSetup";
import { person } from "./person";

test("a newcomer sets up a mesh of two with a new account", { timeout: 240_000 }, async () => {
  const user = await person({ scene: "newHome" });
  // The access check runs through onEach, so it covers the screens on the way and not just the
  // last one.
  await goThroughSetup(user, { onEach: () => user.checkAccess() });
  await user.until(`${newcomer.ssid} is Online`);
  await user.until("1 Device");

  const { cloud, newNodes } = user.world;
  const { settings, devices, networkId } = (newNodes[0] as (typeof newNodes)[number]).router;
  // Each radio has to carry the same name and passphrase. A loop shows a band that was left out,
  // which a look at the first radio would miss.
  for (const radio of settings.radios.radios) {
    expect(radio.settings).toMatchObject({
      ssid: newcomer.ssid,
      wpaPersonalSettings: { passphrase: newcomer.passphrase },
    });
  }
  const names = devices.nodes.map(
    ({ properties }) => properties.find(({ name }) => name === "userDeviceName")?.value,
  );
  expect(names).toEqual(["Living Room", "Office"]);
  expect(settings.userConsent).toBe(true);
  // The list must hold exactly one network, and its id must be the router's own, which ties the
  // cloud's record to the node that was set up.
  expect(cloud.networks).toMatchObject([{ networkId, friendlyName: newcomer.ssid }]);
  expect(cloud.accounts.get(newcomer.username)?.password).toBe(newcomer.password);
  expect(user.errors).toEqual([]);
});

test("the owner adds a third node from the menu", { timeout: 240_000 }, async () => {
  const user = await person({ scene: "newNode", signedIn: "local" });
  await answer(user, ["Menu", "Set Up a New Product", /^Add a node to Harbour Home/, "Agree"]);
  // The setup is walked in two stretches, since the placing of the node between them is answered
  // by hand: the light, the long search and the room.
  await goThroughSetup(user, { from: "Plug additional nodes", to: "Make sure everything" });
  await user.wait(10);
  await user.tap("Node light is solid");
  await user.until("Where is this node?", 600);
  await answer(user, ["Garage", "Next"]);
  await goThroughSetup(user, { from: "Add more nodes", to: "Go ahead and move" });
  await user.tap("Finish");
  await user.until("Harbour Home is Online");

  // Index 2 is the third node, behind the two that the mesh had before.
  expect(user.world.router.devices.nodes[2]?.properties).toContainEqual({
    name: "userDeviceName",
    value: "Garage",
  });
  expect(user.errors).toEqual([]);
});
