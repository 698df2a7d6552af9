/*
 * Takes away the Wi-Fi, the phone's connections, the line, the router or the cloud, alone or
 * together, and checks what the user is told and that it goes away once the loss is over. `losses`
 * holds a way to break and a way to mend for each, and `shown` reduces the page to one word that
 * can be compared. Each test stores its own app in `app`, which `shown` reads, so the app has to
 * be started first. The long waits give the machine several checks to settle.
 */
import { expect, test } from "vitest";
import { orders } from "../../../../simulator/orders";
import type { World } from "../../../../simulator/world";
import { type App, startApp } from "../../../../testing/startApp";

let app: App;

/** What can be gone, and how it comes back */
const losses: Record<string, [lose: (world: World) => void, mend: (world: World) => void]> = {
  wifi: [({ phone }) => phone.leave(), (world) => orders.phoneJoinsWifi(world)],
  phone: [
    ({ phone }) => {
      // Unlike the plain loss of the Wi-Fi, this leaves the phone no way out at all, so the
      // expected screen is a different one.
      phone.mobileData = false;
      phone.leave();
    },
    (world) => {
      world.phone.mobileData = true;
      orders.phoneJoinsWifi(world);
    },
  ],
  line: [(world) => orders.internetDown(world), (world) => orders.internetUp(world)],
  router: [({ router }) => router.restart(Number.POSITIVE_INFINITY), ({ router }) => router.comeBack()],
  cloud: [
    ({ cloud }) => {
      cloud.isUp = false;
    },
    ({ cloud }) => {
      cloud.isUp = true;
    },
  ],
};

const shown = () => {
  // An overlay lies over a page without changing the path, so it is looked for first. One that is
  // fading out no longer counts.
  const overlay = document.querySelector(".connectivity.overlay:not(.leaving)");
  // The third class tells which overlay it is, after `connectivity` and `overlay`:
  // `cloudUnavailable`, for instance.
  if (overlay) return overlay.classList[2];
  // The home screen counts as `nothing`, as no message covers it. A path such as
  // `vantrel_connectivity/offline` becomes `offline`.
  return app.path.replace("vantrel_connectivity/", "").replace("vantrel_homescreen", "nothing");
};

// The sign-in decides what a loss means. Without Wi-Fi a local one has lost its router, while one
// through the cloud goes on over mobile data. If the cloud is gone as well, `decide` finds a
// failed request away from home and a cloud that is not well, and answers `CLOUDDOWN`, hence
// `cloudUnavailable`.
test.each([
  ["local", "wifi", "localNotBehindRouter"],
  ["local", "phone", "errorNoData"],
  ["local", "line", "offline"],
  ["local", "router", "localNotBehindRouter"],
  ["local", "cloud", "nothing"],
  ["local", "line cloud", "offline"],
  ["local", "wifi line", "localNotBehindRouter"],
  ["local", "wifi router", "localNotBehindRouter"],
  ["local", "wifi cloud", "localNotBehindRouter"],
  ["local", "router line", "localNotBehindRouter"],
  ["local", "router cloud", "localNotBehindRouter"],
  ["cloud", "wifi", "nothing"],
  ["cloud", "phone", "errorNoData"],
  ["cloud", "line", "offline"],
  ["cloud", "router", "offline"],
  ["cloud", "cloud", "nothing"],
  ["cloud", "line cloud", "offline"],
  ["cloud", "wifi line", "offline"],
  ["cloud", "wifi router", "offline"],
  ["cloud", "wifi cloud", "cloudUnavailable"],
  ["cloud", "router line", "offline"],
  ["cloud", "router cloud", "cloudUnavailable"],
  ["cloud", "phone line", "errorNoData"],
  ["cloud", "phone cloud", "errorNoData"],
] as const)(
  "signed in through %s, without %s: %s, and back when it is there again",
  async (login, gone, screen) => {
    app = await startApp({ signedIn: login });
    await app.wait(35);
    // Shows that the start itself raised no message, so what comes later is due to the loss.
    expect(shown()).toBe("nothing");

    // `"wifi line"` gives two pairs, which are broken in this order.
    const chosen = gone.split(" ").map((name) => losses[name]!);
    for (const [lose] of chosen) lose(app.world);
    await app.wait(90);
    expect(shown()).toBe(screen);

    // Mended in reverse: for `"wifi line"` the line comes back first and the phone joins the Wi-Fi
    // last.
    for (const [, mend] of chosen.toReversed()) mend(app.world);
    await app.wait(90);
    expect(shown()).toBe("nothing");
    // The screen alone is not enough: the machine's context and the app's error state must have
    // let go of the loss too.
    expect(app.sandbox.connectivity.iceMachine?.context.isOffline).toBe(false);
    expect(app.sandbox.connectivity.inErrorState).toBe(false);
  },
);

test.each(["local", "cloud"] as const)(
  "signed in through %s, the phone is back on the Wi-Fi before the router answers: it is found when it does",
  async (login) => {
    app = await startApp({ signedIn: login });
    const { world } = app;
    const { discoveredRouters } = app.sandbox;
    world.phone.mobileData = false;
    world.phone.leave();
    await app.wait(60);
    // The phone gets its Wi-Fi back while the router does not answer, so the moment of joining
    // passes without a router being found. Later looks have to make up for it.
    world.router.state = "silent";
    orders.phoneJoinsWifi(world);
    await app.wait(60);
    expect(shown()).not.toBe("nothing");
    expect(discoveredRouters.getLocal()).toBeUndefined();

    orders.routerComesBack(world);
    await app.wait(90);
    expect(shown()).toBe("nothing");
  },
);

test("the overlay for a cloud that is down stays through a change of network, and returns after another", async () => {
  app = await startApp({ signedIn: "cloud" });
  app.world.cloud.isUp = false;
  app.world.phone.leave();
  await app.wait(90);
  // The phone has a network again, but not the one at home, so the router can still be reached
  // only through the cloud.
  orders.phoneJoinsWifi(app.world, { name: "Quayside Café" });
  const seen = new Set();
  for (let second = 0; second < 90; second++) {
    await app.wait(1);
    // Looking every second catches an overlay that flickers: anything else seen in between would
    // be a second member of the set.
    seen.add(shown());
  }
  expect([...seen]).toEqual(["cloudUnavailable"]);

  // Another alert comes and goes on top. Clearing it must uncover the one for the cloud and leave
  // the error state on, as that loss still lasts.
  app.sandbox.connectivity.failWanConnection();
  app.sandbox.connectivity.clearAlertUI("noWanConnection");
  expect([shown(), app.sandbox.connectivity.inErrorState]).toEqual(["cloudUnavailable", true]);
});

test.each([
  ["local", "/core/CheckAdminPassword"],
  ["cloud", "POST /authorization-service/oauth/v2/token"],
  ["cloud", "/core/GetDeviceInfo"],
] as const)(
  "after a first start (%s) without any connection the dashboard waits for the sign-in, here for %s",
  async (signedIn, slow) => {
    const arrange = (world: World) => {
      losses["phone"]?.[0](world);
      // Each of these requests takes four seconds, so a dashboard that opened before the sign-in
      // was through would have nothing to show.
      world.staging.add(slow, { delay: 4000, times: "always" });
    };
    app = await startApp({ signedIn, atOnce: true, arrange });
    await app.until("Your device has no internet connection");
    losses["phone"]?.[1](app.world);
    await app.until(() => app.path === "vantrel_homescreen");
    // The path alone could be right too early. The tile proves that the dashboard has its data.
    await app.sees(/^Nodes/);
  },
);

test("who goes on without internet is never told that the home is online, until it is", async () => {
  app = await startApp({ signedIn: "local", atOnce: true, arrange: orders.internetDown });
  await app.until("Continue without internet");
  // Until the start's network report has been announced
  await app.wait(7);
  await app.tap("Continue without internet");
  // The dashboard has to say so itself, since the machine's screen is gone by the user's own
  // choice.
  await app.sees("Harbour Home is Offline");
  orders.internetUp(app.world);
  await app.until("Harbour Home is Online");
});

test.each([
  ["local", false],
  ["cloud", false],
  ["cloud", true],
] as const)(
  "signed in through %s (away: %s), a line with IPv6 alone is one, until nothing answers there",
  async (signedIn, away) => {
    app = await startApp({ signedIn, away, arrange: (world) => orders.lineIs(world, { kind: "IPv6" }) });
    await app.wait(90);
    // A check that looked for an IPv4 connection alone would have raised a message by now.
    expect(shown()).toBe("nothing");
    await app.sees("Harbour Home is Online");
    orders.internetDown(app.world, { wan: true });
    await app.until("Harbour Home has no internet connection", 240);
    orders.internetUp(app.world);
    await app.until("Harbour Home is Online", 90);
  },
);

test("an iPhone that keeps pictures is told of a dead line, not of a cloud that is down", async () => {
  app = await startApp({ signedIn: "cloud", platform: "iPhone" });
  orders.phoneHas(app.world, { mobileData: false });
  await app.wait(65);
  // At home and without mobile data, the phone loses the cloud together with the line. The message
  // has to name the line, which is the cause.
  orders.internetDown(app.world);
  await app.until("Harbour Home has no internet connection", 90);
});
