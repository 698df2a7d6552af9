/*
 * Runs the start script as a developer would, in a process of its own. One test reads the address
 * from the server's output, opens it in the shared browser and ends the server with a signal; the
 * other checks how an unknown scene is refused.
 */
import { spawn, spawnSync } from "node:child_process";
import { once } from "node:events";
import { expect, test } from "vitest";
import { sharedBrowser } from "./browser";

const start = ["scripts/run.mjs", "start"];

/** The development server loads every module by itself, and forgives no import cycle as the build does. */
test("npm start opens the app on a scene, and Ctrl-C ends it", async () => {
  // Port 0 lets the system pick a free one, which is why the address has to be read from the
  // output.
  const server = spawn("node", [...start, "cloudDown"], { env: { ...process.env, PORT: "0" } });
  const page = await (await sharedBrowser()).newPage();
  try {
    let url = "";
    for await (const part of server.stdout) {
      url = /http:\/\/localhost:\d+/.exec(part)?.[0] ?? "";
      if (url) break;
    }
    // Shows that the scene's name reached the simulated home.
    expect(await (await fetch(`${url}/__home/state`)).json()).toMatchObject({ cloud: { isUp: false } });

    page.setDefaultTimeout(90_000);
    const errors: string[] = [];
    page.on("pageerror", ({ message }) => errors.push(message));
    await page.goto(url);
    // At home the sign-in follows by itself.
    await page
      .getByText(/Already using a Vantrel product\?|Router Password/)
      .first()
      .waitFor();
    expect(errors).toEqual([]);
  } finally {
    await page.close();
    server.kill("SIGINT");
  }
  // Nothing is awaited between the signal and this line, so the exit it causes cannot slip by
  // unheard.
  await once(server, "exit");
}, 120_000);

test("npm start lists the scenes when it is given an unknown one", () => {
  // Plain objects inherit a toString, so a careless lookup by name would take it for a scene.
  const { status, stderr } = spawnSync("node", [...start, "toString"], { encoding: "utf8" });
  expect(status).toBe(2);
  expect(stderr).toContain("officeOffline");
});
