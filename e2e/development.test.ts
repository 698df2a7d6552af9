import { spawn } from "node:child_process";
import { once } from "node:events";
import { chromium } from "playwright-core";
import { expect, test } from "vitest";

/** The development server loads every module by itself, and forgives no circle as the build does. */
test("npm start opens the app, and Ctrl-C ends it", async () => {
  const server = spawn("node", ["scripts/run.mjs", "start"], { env: { ...process.env, PORT: "5197" } });
  const browser = await chromium.launch({ executablePath: process.env["CHROMIUM"] ?? "/usr/bin/chromium" });
  try {
    let said = "";
    for await (const part of server.stdout) {
      said += part;
      if (said.includes("http://localhost:5197")) break;
    }
    const page = await browser.newPage();
    const errors: string[] = [];
    page.on("pageerror", ({ message }) => errors.push(message));
    await page.goto("http://localhost:5197");
    // At home the sign-in follows by itself.
    await page
      .getByText(/Already using a Vantrel product\?|Router Password/)
      .first()
      .waitFor();
    expect(errors).toEqual([]);
  } finally {
    await browser.close();
    server.kill("SIGINT");
  }
  await once(server, "exit");
});
