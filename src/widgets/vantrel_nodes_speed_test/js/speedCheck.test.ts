import { expect, test } from "vitest";
import { orders } from "../../../../simulator/orders";
import { speedCheckOf } from "../../../../simulator/router/actions/healthcheck";
import { type App, startApp } from "../../../../testing/startApp";

const check = "vantrel_nodes_speed_test";
const figures = (app: App) => app.texts(".figures .number");
const count = (app: App, action: string) =>
  app.world.log.entries.filter(({ what }) => what === `/healthcheck/${action}`).length;
const wasChecked = () => sessionStorage.getItem("troubleshooting_isSpeedTestChecked") === "true";

async function disabledRows(app: App) {
  await app.tap("Menu");
  const rows = app.all(".menuItem:disabled").map((row) => row.dataset["path"]);
  await app.back();
  return rows;
}

test("from the menu a check runs step by step, and again in another unit", async () => {
  const app = await startApp({ signedIn: "local" });
  orders.lineMeasures(app.world, { ping: 0, download: 1200, upload: 40 });
  for (const name of ["Menu", "Speed Check", "Router to Internet", "Start Speed Check"]) await app.tap(name);
  await app.back();
  expect(app.path).toBe(check);

  await app.until("Testing download speed...");
  expect(figures(app)).toEqual(["<1", "", "---"]);
  await app.until("multiple Ultra HD movies");
  expect(figures(app)).toEqual(["<1", "1.2", "0.04"]);
  await app.sees("Gbps");
  expect(wasChecked()).toBe(true);

  orders.lineMeasures(app.world, { ping: 30, download: 24, upload: 8.5 });
  await app.tap("Test again");
  await app.until("a few HD videos");
  expect(figures(app)).toEqual(["30", "24", "8.5"]);
  await app.seesNo("Gbps");

  orders.lineMeasures(app.world, { ping: 30, download: 0.3, upload: 0.1 });
  await app.tap("Test again");
  await app.until("stay below what you pay for");
  await app.back();
  expect(await disabledRows(app)).toEqual([]);
});

const general = "There was an error running the speed check.";
test.each([
  ["StartHealthCheck", { result: "ErrorHealthCheckAlreadyRunning" }, "Speed check is busy right now."],
  ["GetHealthCheckProgress", { silent: true }, general],
  ["GetHealthCheckProgress", { result: "OK", output: { stepName: "latency" } }, general],
  [
    "GetHealthCheckProgress",
    { result: "OK", output: { allStepsDone: true, speedTestResult: { exitCode: "NoInternet" } } },
    general,
  ],
])("%s answered with %j is a failure, not a speed", async (action, staged, message) => {
  const app = await startApp({ signedIn: "local" });
  app.world.staging.add(`/healthcheck/${action}`, { ...staged, times: "always" });
  await app.open(check);
  await app.until(message, 240);
  expect(figures(app)).toEqual(["--", "---", "---"]);
  expect(wasChecked()).toBe(false);
  await app.back();
  expect(await disabledRows(app)).toEqual([]);
});

test("a check whose start was not answered is followed, not taken for another one", async () => {
  const app = await startApp({ signedIn: "local" });
  app.world.staging.add("/healthcheck/StartHealthCheck", { cut: "answer" });
  await app.open(check);
  await app.until("Results");
  expect(figures(app)).toEqual(["11", "312", "42"]);
});

test.each([false, true])("leaving stops the check and frees the menu; the stop fails: %s", async (fails) => {
  const app = await startApp({ signedIn: "local", screen: check });
  if (fails)
    app.world.staging.add("/healthcheck/StopHealthCheck", { result: "_ErrorUnexpected", times: "always" });
  await app.until("Testing download speed...");
  await app.back();
  await app.wait(3);
  expect(speedCheckOf(app.world.router).progress?.stopped).toBe(!fails);
  expect(await disabledRows(app)).toEqual([]);
});

test("a page that is left before its check has begun leaves none running", async () => {
  const app = await startApp({ signedIn: "local", screen: check });
  await app.open("vantrel_homescreen");
  await app.wait(5);
  expect(count(app, "StartHealthCheck")).toBe(0);

  app.world.staging.add("/healthcheck/StartHealthCheck", { delay: 4000 });
  await app.open(check);
  await app.until("Testing ping...");
  await app.open("vantrel_homescreen");
  await app.wait(8);
  expect(speedCheckOf(app.world.router).progress?.stopped).toBe(true);
  expect(await disabledRows(app)).toEqual([]);
});

test("for the troubleshooter a failed check counts, and testing again keeps the way back", async () => {
  const app = await startApp({
    signedIn: "local",
    screen: [`${check}/selection`, { troubleshooting: true }],
  });
  const refusal = { result: "ErrorHealthCheckAlreadyRunning", times: 2 };
  app.world.staging.add("/healthcheck/StartHealthCheck", refusal);
  await app.tap("Router to Internet");
  await app.tap("Start Speed Check");
  await app.until("Try again in a bit.");
  expect(wasChecked()).toBe(true);
  await app.tap("Test again");
  await app.tap("Start Speed Check");
  await app.until("Results");
  await app.tap("Done");
  expect(app.path).not.toContain(check);
});

test.each([true, false])(
  "an outside test leads back only to the troubleshooter: %s",
  async (troubleshooting) => {
    const app = await startApp({
      signedIn: "local",
      screen: [`${check}/introThirdParty`, { troubleshooting }],
    });
    await app.seesNo("Back to Troubleshooter");
    await app.tap("Test with CloudFlare");
    expect(app.all(".backToWizard")).toHaveLength(troubleshooting ? 1 : 0);
    expect(wasChecked()).toBe(troubleshooting);
  },
);

test("from away a router without the module says that the check needs the home", async () => {
  const app = await startApp({ signedIn: "cloud", away: true, scene: "withoutSpeedTest" });
  await app.tap("Menu");
  await app.tap("Speed Check");
  await app.until("Can't run Speed Check");
  await app.tap("Ok");
  expect(app.path).toBe("vantrel_homescreen");
});

test("an iPhone's host is told the result", async () => {
  const app = await startApp({ signedIn: "local", platform: "iPhone", screen: check });
  await app.until("Results");
  expect(JSON.stringify(app.world.log.entries)).toContain('"uploadMbps":"42","downloadMbps":"312"');
});

test.each(["Testing download speed...", "Results"])(
  "a few minutes in another app start no new check (%s)",
  async (text) => {
    const app = await startApp({ signedIn: "local", screen: "vantrel_nodes_speed_test" });
    await app.until(text);
    app.world.phone.pause();
    await app.wait(130);
    app.world.phone.resume();
    await app.wait(10);
    await app.until("Results");
    const starts = app.asked().filter((action) => action.endsWith("/StartHealthCheck"));
    expect(starts).toHaveLength(1);
  },
);
