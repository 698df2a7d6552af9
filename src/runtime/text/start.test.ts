/*
 * Starts the whole app on a German phone with a language table that stays pending, to check what
 * the user and the host get meanwhile. The body must stay empty, and the host untold, until the
 * test releases the texts; then the translated first screen appears.
 */
import { expect, test, vi } from "vitest";
import { startApp } from "../../../testing/startApp";

/** The German texts come when the test lets them. */
const german = vi.hoisted(() => ({ arrive: (_: Record<string, string>) => {} }));
vi.mock("virtual:languages", () => ({
  default: {
    "de-DE": () =>
      new Promise((resolve) => {
        // Before the app asks for German, `arrive` does nothing, so it must be called after the
        // start. The leading line break and the tab make each pair a row the table search can
        // find.
        german.arrive = (texts) =>
          resolve({
            default: Object.entries(texts)
              .map((pair) => `\n${pair.join("\t")}`)
              .join(""),
          });
      }),
  },
}));

test.each([
  { platform: "Android", english: "Launch setup" },
  { platform: "Android", signedIn: "local", english: "Devices" },
  { platform: "iPhone", english: "Launch setup" },
] as const)(
  "$platform, signed in: $signedIn: the first screen waits for the language",
  async ({ english, ...start }) => {
    const app = await startApp({ ...start, language: "de-DE", atOnce: true });
    const isHostTold = () =>
      app.world.log.entries.some(({ to, detail }) => to === "host" && detail === "deviceReady");
    await app.wait(3);
    expect(document.body.textContent.trim()).toBe("");
    expect(isHostTold()).toBe(false);

    german.arrive({ [english]: "Auf Deutsch" });
    await app.sees("Auf Deutsch");
    expect(isHostTold()).toBe(start.platform === "iPhone");
  },
);
