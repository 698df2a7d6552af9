/*
 * Starts the whole app in a simulated world where a second device answers beside the home's
 * router, and checks which router the app takes for its own. Tables of world changes and of ways
 * to sign in are crossed into test cases; a change is a function on the world that `startApp` is
 * given as `arrange`. Most tests then drive the app and read its path and the serial number in its
 * credentials. The last ones run searches directly and look at the routers found and the size of
 * what was stored.
 */
import { expect, test } from "vitest";
import { orders } from "../../../simulator/orders";
import type { World } from "../../../simulator/world";
import { type App, startApp } from "../../../testing/startApp";

/**
 * The serial number that sign-ins and searches must end up with. One trick below also hands it to
 * a made-up node.
 */
const ours = "47A1C0003001";

/** Another device of the make on the home's network, with a serial number and a password of its own */
const strangers: Record<string, (world: World) => void> = {
  "answers first"({ router, clock }) {
    // The method is bound and kept before it is replaced; the new one would otherwise call itself.
    const answer = router.answer.bind(router);
    router.answer = async (...request) => {
      // Any other device gets its answer in first. The search goes on meanwhile, as it does not
      // end while a question is open.
      await clock.sleep(600);
      return answer(...request);
    };
  },
  /** As the parent of a mesh of older firmware does with its nodes */
  "calls the home's router its child"({ router, routers }) {
    // The last router of the world is the stranger, here and in the tests further down.
    const { services, devices } = routers.at(-1)!;
    services.switch("/nodes/smartmode/SmartMode", false);
    devices.addNode({ name: "Office", modelNumber: "QX300", serialNumber: ours });
    // The search drops an address that another router lists as its child, unless it is the gateway
    // or knows itself to be a parent.
    for (const connection of devices.nodes.at(-1)!.connections) connection.ipAddress = router.address;
  },
  "does both"(world) {
    // Takes the two entries above by their order. Without the slice this entry would call itself
    // without end, and a new trick placed before it would change what "both" means.
    for (const trick of Object.values(strangers).slice(0, 2)) trick(world);
  },
};

/**
 * Each way ends with the tap on the button. The tests themselves wait for what comes of it.
 */
const signIns: Record<string, (app: App) => Promise<void>> = {
  async "with the account"(app) {
    await app.open("vantrel_login/login2", { loginType: "cloud" });
    await app.type("Email", "owner@example.com");
    await app.type("Password", "Harbour-2026!");
    await app.tap(/^Log in$/);
  },
  async "with the router's password"(app) {
    await app.open("vantrel_login/login2", { loginType: "local" });
    // The next step reads the list at once, so it must be on the screen by then.
    await app.until("Routers");
    // The home's own router stands first.
    await app.tap(app.texts(".router")[0]!);
    await app.type("Enter router password", "Harbour-2026!");
    await app.tap(/^Log in$/);
  },
};

/** The home's mesh is in bridge mode, behind the router of another maker. */
function bridge(world: World): void {
  const networks = world.networks.bind(world);
  // Works on copies and at each call, so networks that are added or changed later get the other
  // gateway too. The home's router no longer has the gateway's privilege in the search.
  world.networks = () => networks().map((network) => ({ ...network, gateway: "192.168.1.254" }));
}

/**
 * Two platforms times three tricks make six cases; the tests that use them double these to twelve.
 */
const cases = (["Android", "iPhone"] as const).flatMap((platform) =>
  Object.entries(strangers).map(([trick, arrange]) => ({ platform, trick, arrange })),
);

test.each(cases.flatMap((one) => Object.entries(signIns).map(([way, signIn]) => ({ ...one, way, signIn }))))(
  "a device that $trick gets nothing from who signs in $way ($platform)",
  async ({ platform, arrange, signIn }) => {
    const app = await startApp({ platform, scene: "secondRouter", arrange });
    await signIn(app);
    await app.until(() => app.path === "vantrel_homescreen");
    // The final path would not show a detour, so the screens passed on the way are checked as
    // well.
    expect(app.visited).not.toContain("vantrel_login/confirmRouterAssociation");
    expect(app.credentials.serialNumber).toBe(ours);
  },
);

test.each(["Android", "iPhone"] as const)(
  "a device that answers first is not offered to the account beside the home's mesh in bridge mode (%s)",
  async (platform) => {
    const arrange = (world: World) => {
      bridge(world);
      strangers["answers first"]?.(world);
    };
    const app = await startApp({ platform, scene: "secondRouter", arrange });
    await signIns["with the account"]?.(app);
    // Waits for any other screen, not for the right one: a wrong turn then fails at the comparison
    // below.
    await app.until(() => app.path !== "vantrel_login/login2");
    expect(app.path).toBe("vantrel_homescreen");
    expect(app.credentials.serialNumber).toBe(ours);
  },
);

test("a device is not offered to the account while the home's router is slow to answer", async () => {
  const arrange = ({ router }: World) => {
    // Just over the 2000 that the search allows for the first announcements. Only the question
    // still open to this router keeps the search from ending without it.
    router.timing.answer = 2100;
  };
  const app = await startApp({ scene: "secondRouter", arrange });
  await signIns["with the account"]?.(app);
  await app.until(() => app.path !== "vantrel_login/login2");
  expect(app.path).toBe("vantrel_homescreen");
  expect(app.credentials.serialNumber).toBe(ours);
});

/**
 * The opposite cases: these routers are new to the user and must be offered, so a rule that simply
 * hid unknown devices would fail here.
 */
const newcomers: Record<string, (world: World) => void> = {
  "in a second home"(world) {
    orders.scene(world, { name: "neighbour" });
    orders.phoneJoinsWifi(world, { name: "Lighthouse" });
  },
  "that has replaced a dead one under the same Wi-Fi name"(world) {
    orders.scene(world, { name: "routerOfNobody" });
    orders.accountGetsNetwork(world, { name: "Harbour Home" });
  },
};

// Each newcomer comes with and without bridge mode, which makes four tests.
test.each(
  Object.entries(newcomers).flatMap(([which, arrange]) => [
    { which, tricks: [arrange] },
    { which: `${which}, in bridge mode`, tricks: [arrange, bridge] },
  ]),
)("a router $which is offered to the account", async ({ tricks }) => {
  const arrange = (world: World) => {
    for (const trick of tricks) trick(world);
  };
  const app = await startApp({ arrange });
  await signIns["with the account"]?.(app);
  await app.until(() => app.path !== "vantrel_login/login2");
  expect(app.path).toBe("vantrel_login/confirmRouterAssociation");
});

test.each(cases.flatMap((one) => (["cloud", "local"] as const).map((signedIn) => ({ ...one, signedIn }))))(
  "a device that $trick does not part who is signed in from the router ($platform, $signedIn)",
  async ({ platform, arrange, signedIn }) => {
    const app = await startApp({ platform, scene: "secondRouter", arrange, signedIn });
    await app.finish(app.sandbox.discoveredRouters.clearAndSearch());
    // The end of a search starts the check for the way to the router without waiting for it, so
    // time must pass before its result is read.
    await app.wait(30);
    expect(app.sandbox.connectivity.isBehindRouter).toBe(true);
    expect(app.path).toBe("vantrel_homescreen");
    await app.seesNo("You aren't connected to your router");
  },
);

// Both texts are valid JSON, one very long and one very deep, so parsing alone need not reject
// them.
test.each(
  [
    ["5 million characters", JSON.stringify("x".repeat(5_000_000))],
    ["100,000 lists in each other", "[".repeat(100_000) + "]".repeat(100_000)],
  ].flatMap(([what = "", junk = ""]) => [
    { what, junk, platform: "Android" as const },
    { what, junk, platform: "iPhone" as const },
  ]),
)("a device that says $what of itself is no router ($platform)", async ({ junk, platform }) => {
  const arrange = ({ routers }: World) => {
    const stranger = routers.at(-1)!;
    const receive = stranger.receive.bind(stranger);
    const answer = stranger.answer.bind(stranger);
    // An iPhone's host hands on what it has read.
    if (platform === "iPhone") {
      stranger.answer = async (...request) => {
        const { output, ...rest } = await answer(...request);
        return { ...rest, output: { ...(output as object), description: JSON.parse(junk) } };
      };
    }
    stranger.receive = async (request) => {
      const { body, ...rest } = await receive(request);
      // `$&` puts the matched text back, and the junk follows as the first field:
      // `"output":{"more":[[…]],`. The comma at the end needs at least one more field after it.
      // Junk with a dollar sign in it could be changed by `replace`.
      return { ...rest, body: body.replace('"output":{', `$&"more":${junk},`) };
    };
  };
  const app = await startApp({ platform, scene: "secondRouter", arrange });
  const { discoveredRouters } = app.sandbox;
  await app.finish(discoveredRouters.clearAndSearch(), 10);
  expect(discoveredRouters.getAdminable().map(({ info }) => info.serialNumber)).toEqual([ours]);
  // Smaller than either junk text, the shorter of which has 200,000 characters, so storing one
  // even once would fail.
  expect(app.stored().length).toBeLessThan(100_000);
});

test("a device with a serial number of 4 million characters is no router", async () => {
  const arrange = ({ routers }: World) => {
    routers.at(-1)!.node.serialNumber = "x".repeat(4_000_000);
  };
  const app = await startApp({ scene: "secondRouter", arrange });
  const { discoveredRouters } = app.sandbox;
  await app.finish(discoveredRouters.clearAndSearch());
  expect(discoveredRouters.getAdminable().map(({ info }) => info.serialNumber)).toEqual([ours]);
  expect(app.stored().length).toBeLessThan(100_000);
});

test("a device that gives itself ever new serial numbers fills no storage", async () => {
  // Declared outside `arrange` because the changed `receive` reads it at each answer: raising it
  // in the loop renames the device.
  let count = 0;
  const arrange = ({ routers }: World) => {
    const stranger = routers.at(-1)!;
    const receive = stranger.receive.bind(stranger);
    stranger.receive = async (request) => {
      const { body, ...rest } = await receive(request);
      // Two answers of this size already break the limit of 300,000 below, so at most one of the
      // five may stay in storage.
      const more = `$&"more":"${"x".repeat(150_000)}",`;
      const text = body
        .replace('"output":{', more)
        .replaceAll(stranger.node.serialNumber, `stranger ${count}`);
      return { ...rest, body: text };
    };
  };
  const app = await startApp({ scene: "secondRouter", arrange });
  const { discoveredRouters } = app.sandbox;
  for (; count < 5; count++) {
    await app.finish(discoveredRouters.search());
    // The search does not ask again at addresses that are already verified. Without this the later
    // names would not be seen.
    discoveredRouters.verified.clear();
  }
  expect(app.stored().length).toBeLessThan(300_000);
});
