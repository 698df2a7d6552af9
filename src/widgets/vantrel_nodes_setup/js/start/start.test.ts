/*
 * Drives the whole app through simulated homes and checks the early part of setup: going back,
 * resuming, quitting, and searches that fail. Every test starts its own app. Where the screen in
 * question lies deeper, `goThroughSetup` walks there first, and the test then taps and looks for
 * visible texts. What cannot be seen on the screen is read from the simulated world, the stored
 * data or the log.
 */
import { expect, test } from "vitest";
import { orders } from "../../../../../simulator/orders";
import { startApp } from "../../../../../testing/startApp";
import { goThroughSetup, newcomer } from "../../../../../testing/throughSetup";

test("the back key leads from the search for the node to the first screen, where setup can begin again", async () => {
  const app = await startApp({ scene: "newHome" });
  await goThroughSetup(app, { to: "Make sure everything" });
  // One press of the back key for each text, so the list is the order of the screens in reverse. A
  // screen that is skipped or does not let go fails at its own text.
  for (const text of [
    "Plug additional",
    "Connect the router",
    "Plug in the router",
    "What are you",
    "Launch setup",
  ]) {
    await app.back();
    await app.sees(text);
  }
  // Going forward again shows that the machine followed the back key to the start and still
  // accepts events there.
  await app.tap(/Launch setup/);
  await app.tap("Help me pick");
  await app.tap("Close");
  await app.sees("What are you setting up?");
  expect(app.errors).toEqual([]);
});

test("an interrupted setup is completed from the question whether to quit, which the back key only closes", async () => {
  const app = await startApp({ scene: "newHome" });
  await goThroughSetup(app, { to: "Name your Wi-Fi" });
  await app.restart();
  await app.tap("I don't want to continue setup");
  // The back key must close the dialog without counting as its cancel button, which would quit
  // setup. The question beneath stays, so the same button can be tapped again below.
  await app.back();
  await app.seesNo("Quit setup?");
  await app.wait(1);
  await app.tap("I don't want to continue setup");
  await app.sees("Quit setup?");
  // This confirm button presses YES on the screen beneath, and setup goes on at the step where the
  // restart cut it off.
  await app.tap("Complete setup");
  await goThroughSetup(app, { from: "Name your Wi-Fi", to: "Where is this node?" });
  expect(app.world.newNodes[0]?.router.networkName).toBe(newcomer.ssid);
});

test("a setup that is quit is not offered again", async () => {
  const app = await startApp({ scene: "newHome" });
  await goThroughSetup(app, { to: "Name your Wi-Fi" });
  await app.restart();
  await app.tap("I don't want to continue setup");
  await app.tap("Quit setup");
  await app.until(() => app.restarts > 0 && !app.path.includes("vantrel_nodes_setup"));
  // Judged by what is kept in storage; the app is not started another time to see whether it asks.
  expect(app.stored()).not.toContain("resumeAt");
});

test("an older router that is not found can be looked for again", async () => {
  const app = await startApp({ scene: "newHome" });
  await app.tap(/Launch setup/);
  await app.tap(/^Non-Mesh Routers/);
  // The second round is the real check: it works only if TRYAGAIN has brought the machine back to
  // a state that accepts DISCOVER.
  for (const _ of [1, 2]) {
    await app.tap("Find My Router");
    await app.until("Connection not detected");
    await app.tap("Back");
    await app.seesNo("Connection not detected");
  }
});

test("a stranger behind a mesh is led to the sign-in", async () => {
  const app = await startApp();
  await app.tap(/Launch setup/);
  await app.tap(/^Nimbra and Mesh Routers/);
  await app.until("Log in to expand your network");
  await app.tap("Go to login");
  await app.wait(3);
  // Compared as one pair, so that a failure shows the path and the flag together. Setup must be
  // over as well as out of sight.
  expect([app.path, app.sandbox.connectivity.isSetup]).toEqual(["vantrel_login/login2", false]);
});

// With the cloud up, the link leads to the cloud's terms; with `cloudDown` added to the scene, it
// leads to the page `shared/tos.html`.
test.each([
  { cloud: "answers", scene: [], url: /vantrel\.example\/.*\/terms\// },
  { cloud: "is out of reach", scene: ["cloudDown"], url: /shared\/tos\.html$/ },
] as const)("the terms open from the right place while the cloud $cloud", async ({ scene, url }) => {
  const app = await startApp({ scene: ["newHome", ...scene] });
  await goThroughSetup(app, { to: "Terms and Conditions" });
  await app.tap("Terms of Service");
  await app.until(() => app.log.some((line) => url.test(line.trim())));
});

test("a node that is not found is searched again once both boxes are ticked, and then help is offered", async () => {
  const app = await startApp({ scene: "newHome" });
  // Both nodes are out of reach before setup begins, so neither can end the search early.
  for (const node of [1, 2]) orders.nodeMoves(app.world, { node, inReach: false });
  await goThroughSetup(app, { to: "Getting connected" });
  await app.until("We couldn't find your router", 300);
  await app.toggle(/^Keep your phone near/);
  // With one box of two ticked, neither way on is offered. The second tick brings the new search,
  // and only its failure brings the phone call, in place of a third try.
  await app.seesNo("Search again");
  await app.seesNo("Give us a call");
  await app.toggle(/^Make sure your router's light/);
  await app.tap("Search again");
  await app.until("Give us a call", 300);
  await app.seesNo("Search again");
});
