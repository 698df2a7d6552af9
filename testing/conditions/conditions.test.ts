/*
 * Puts a signed-in app through trouble with the line or the token service, and checks that its
 * screens stay truthful and that it recovers. A row of the table picks a condition, which changes
 * the simulated world, and a course, which decides what the user is doing when it begins. The
 * course gets the beginning as a callback and calls it at its own moment. The screen is then
 * watched before and after the condition's end, and the kind of sign-in must not have changed.
 */
import { expect, test } from "vitest";
import { orders } from "../../simulator/orders";
import type { World } from "../../simulator/world";
import { type App, startApp } from "../startApp";
import { watch } from "./truth";

/** What real homes do to the app for a while */
interface Condition {
  begin(world: World): void;
  end(world: World): void;
}

/**
 * Routing is set before the line goes down, so the phone already has its route when the trouble
 * starts. Mobile data is there unless a row passes false.
 */
const deadLine = (by: "wifi" | "both" | "one", mobileData = true): Condition => ({
  begin(world) {
    orders.phoneHas(world, { mobileData });
    orders.phoneRoutes(world, { by });
    orders.internetDown(world);
  },
  end: orders.internetUp,
});

const conditions = {
  "a dead line beside mobile data": deadLine("both"),
  "a dead line and all by mobile data": deadLine("one"),
  "a dead line and Wi-Fi alone": deadLine("wifi", false),
  "a dead line that swallows requests": {
    begin(world) {
      orders.phoneHas(world, { mobileData: false });
      orders.internetDown(world);
      orders.connectionIs(world, { to: "cloud", goneFor: 80 });
    },
    // Two orders were given on top of the phone's, so both the line and the connection to the
    // cloud are put back.
    end(world) {
      orders.internetUp(world);
      orders.connectionIs(world);
    },
  },
  "refused tokens": {
    begin(world) {
      orders.routerTakes(world, { wan: 0, tokens: 90 });
      world.router.renewLine();
    },
    // Nothing is undone by hand here, but `Condition` asks for an `end`, and the test calls it in
    // every row.
    end: () => {},
  },
  "a token service in maintenance": {
    begin: (world) => orders.cloudIsMaintained(world, { service: "/authorization-service" }),
    end: orders.cloudComesBack,
  },
} satisfies Record<string, Condition>;

/** What somebody does when the condition begins */
const courses = {
  async "a start"(app, begin) {
    await begin();
    await app.restart();
  },
  async "a start, and the help"(app, begin) {
    await begin();
    await app.restart();
    await app.until("Troubleshoot");
    await app.tap("Troubleshoot");
    await app.tap("Check internet");
    await app.until("No internet connection detected.");
  },
  // The condition begins while the app is paused, so the app first meets it on resuming.
  async "a return"(app, begin) {
    app.world.phone.pause();
    await app.wait(130);
    await begin();
    app.world.phone.resume();
  },
  "the dashboard in use": (_, begin) => begin(),
  // The screen is opened before the trouble begins, so that only the save has to cope with it.
  async "a save"(app, begin) {
    await app.open("vantrel_router_admin");
    await begin();
    await app.toggle("Automatic Firmware Update");
  },
} satisfies Record<string, (app: App, begin: () => Promise<void>) => Promise<void>>;

type Row = [
  condition: keyof typeof conditions,
  course: keyof typeof courses,
  signedIn: "local" | "cloud",
  platform: "Android" | "iPhone",
];

test.each<Row>([
  ["a dead line beside mobile data", "a start", "cloud", "Android"],
  ["a dead line beside mobile data", "a start", "cloud", "iPhone"],
  ["a dead line beside mobile data", "a return", "cloud", "Android"],
  ["a dead line beside mobile data", "the dashboard in use", "cloud", "Android"],
  ["a dead line beside mobile data", "a save", "cloud", "Android"],
  ["a dead line beside mobile data", "a save", "cloud", "iPhone"],
  ["a dead line and all by mobile data", "a start", "cloud", "Android"],
  ["a dead line that swallows requests", "a start", "cloud", "Android"],
  ["a dead line that swallows requests", "a start", "cloud", "iPhone"],
  ["a dead line that swallows requests", "a return", "cloud", "Android"],
  ["a dead line that swallows requests", "a save", "cloud", "Android"],
  ["refused tokens", "a start", "cloud", "Android"],
  ["refused tokens", "a start", "cloud", "iPhone"],
  ["refused tokens", "a save", "cloud", "Android"],
  ["a dead line and Wi-Fi alone", "a save", "cloud", "Android"],
  ["a dead line and Wi-Fi alone", "a save", "cloud", "iPhone"],
  ["a dead line and Wi-Fi alone", "a start, and the help", "cloud", "Android"],
  ["a token service in maintenance", "a start", "cloud", "Android"],
])("%s, %s, signed in through %s (%s)", async (condition, course, signedIn, platform) => {
  const app = await startApp({ signedIn, platform });
  // The sign-in is no news any more.
  await app.wait(65);
  const { begin, end } = conditions[condition];
  // The extra second lets the condition take hold before the course restarts, resumes or taps
  // anything.
  await courses[course](app, async () => {
    begin(app.world);
    await app.wait(1);
  });
  await watch(app, 80);
  // A false message may last 35 seconds. One that outlives the end of the condition reaches a
  // count of 36 within the 40 seconds watched next, and fails.
  end(app.world);
  await watch(app, 40);
  expect(app.credentials.loginType).toBe(signedIn);
  // The course with a save leaves the app on an inner screen, while the closing check needs the
  // dashboard.
  if (app.path !== "vantrel_homescreen") await app.back();
  await app.sees(/Harbour Home is Online/);
});
