/*
 * Plays a home seen from outside, through the cloud, and checks which screens the app opens when
 * the home, the cloud or a single request fails. The tests start the app away from home, mostly
 * change how the simulated world answers, let time pass, and then look at the screens visited, the
 * text shown or the log.
 */
import { expect, test } from "vitest";
import { orders } from "../../../../simulator/orders";
import { startApp } from "../../../../testing/startApp";

const fromAfar = () => startApp({ signedIn: "cloud", away: true });

test("from afar the dashboard learns that the home has gone offline, and that it is back", async () => {
  const app = await fromAfar();
  await app.wait(20);
  orders.internetDown(app.world);
  await app.until(() => app.path.startsWith("vantrel_connectivity/"), 240);
  orders.internetUp(app.world);
  await app.until("Harbour Home is Online", 90);
});

test.each(["/images/online.png", "/status-service/rest/status"])(
  "from afar one lost request for %s does not mean that the cloud is down",
  async (path) => {
    const app = await fromAfar();
    orders.answer(app.world, { action: `GET ${path}`, silent: true });
    await app.restart();
    await app.wait(60);
    // More than one entry proves that the lost request was repeated. Without this line the test
    // would also pass if the path were never asked for.
    expect(app.world.log.entries.filter(({ what }) => what === `GET ${path}`).length).toBeGreaterThan(1);
    expect(app.log.join()).not.toContain("cloudUnavailable");
  },
);

test.each([404, 503])(
  "a cloud that reaches the home is there, though what the check asks for gets a %i",
  async (status) => {
    const app = await startApp({
      signedIn: "cloud",
      away: true,
      arrange(world) {
        // With `times: "always"` a retry meets the same status, so neither path gives the check a
        // good answer.
        for (const action of ["GET /images/online.png", "GET /status-service/rest/status"])
          orders.answer(world, { action, result: "ERROR", status, times: "always" });
      },
    });
    await app.wait(60);
    await app.seesNo("cloud service is unavailable");
  },
);

const relay = { service: "/VREX/" };

test.each([
  ["the dashboard in use", {}],
  ["the dashboard in use", relay],
  ["the dashboard in use", { ...relay, status: 429 }],
  ["a start", relay],
] as const)(
  "from afar, %s: a cloud in maintenance (%j) is not told as the home's fault",
  async (course, outage) => {
    const app = await fromAfar();
    await app.wait(20);
    orders.cloudIsMaintained(app.world, outage);
    if (course === "a start") await app.restart();
    // Screens opened before the outage must not count in the look at `visited` below.
    app.visited.length = 0;
    await app.until("The Vantrel Skylane cloud service is unavailable.", 240);
    // `cloudUnavailable` looks again after 15 seconds, so a minute covers several checks, and the
    // message has to outlast them.
    for (let second = 0; second < 60; second++) {
      await app.wait(1);
      await app.sees("The Vantrel Skylane cloud service is unavailable.");
    }
    expect(app.visited).not.toContain("vantrel_connectivity/offline");
    orders.cloudComesBack(app.world);
    await app.until("Harbour Home is Online", 60);
  },
);

test("from afar a relay that refuses a good token says nothing of the home", async () => {
  const app = await fromAfar();
  await app.wait(20);
  for (const action of ["/core/GetDeviceInfo", "/devicelist/GetDevices"])
    orders.answer(app.world, { action, result: "_ErrorUnauthorized", times: "always" });
  app.visited.length = 0;
  await app.wait(300);
  expect(app.visited).toEqual([]);
});

test("from afar a home that answers its polls is not checked", async () => {
  const app = await fromAfar();
  await app.wait(20);
  const { checkedAt } = app.sandbox.connectivity.iceMachine?.context ?? {};
  // The pause of 30 seconds runs out about 13 times in 400, but without a failed poll `isDue` lets
  // no check begin.
  await app.wait(400);
  // If both reads gave undefined, the comparison below would pass and prove nothing.
  expect(checkedAt).toBeGreaterThan(0);
  expect(app.sandbox.connectivity.iceMachine?.context.checkedAt).toBe(checkedAt);
});
