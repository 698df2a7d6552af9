import { expect, it } from "vitest";
import { startApp } from "../../../../testing/startApp";

it("behind the iPhone's own dashboard every arrival starts the polling again", async () => {
  const app = await startApp({
    signedIn: "local",
    platform: "iPhone",
    screen: "vantrel_homescreen/helpInfo",
  });
  await app.wait(5);
  app.world.log.clear();
  await app.open("vantrel_homescreen");
  await app.wait(2);
  expect(JSON.stringify(app.world.log.entries.filter(({ to }) => to === "host"))).toContain("startPolling");
}, 60_000);
