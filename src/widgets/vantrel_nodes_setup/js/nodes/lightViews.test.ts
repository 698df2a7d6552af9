/*
 * Taps through the light help in one single run of its machine, checking the meaning and the exact
 * footer buttons for each light. As the rows share the run, each has to end on the color question
 * where the next begins.
 */
import { expect, test } from "vitest";
import { runMachine } from "../../../../../testing/runMachine";
import { startApp } from "../../../../../testing/startApp";

test("each light gets its own meaning and ways on, also after another was looked at", async () => {
  const app = await startApp({ scene: "newHomePluggedIn" });
  const { lightMachine } = await import("../../../../shared/machines/lightMachine");
  const run = await runMachine(app, lightMachine);
  const reset = "Reset your node";
  for (const [taps, meaning, buttons] of [
    [["Blue", "Blinking"], "Your node is starting up.", ["Got it"]],
    [["Blue", "Solid"], "Your node is set up and online.", ["Got it", "Log in", reset]],
    [["Purple", "Blinking"], "Your node is in the middle of a setup.", ["Got it", reset]],
    [["Red", "Blinking"], "Your node has lost its connection.", ["Log in", reset]],
    [["Red", "Solid"], "Your node is set up, but has no internet.", ["Log in", reset]],
    [["Yellow"], "Your node is set up, but its connection is weak.", ["Log in", reset]],
  ] as const) {
    for (const name of taps) await app.tap(name);
    await app.sees(meaning);
    expect(app.texts("footer button")).toEqual(buttons);
    // One step back for each tap: two for most colors, but one for yellow, which is not asked
    // about blinking.
    for (const _ of taps) await app.back();
  }
  // Solid purple is the one pair not in the table. Its "Got it" ends the run, which is why it
  // comes last.
  for (const name of ["Purple", "Solid", "Got it"]) await app.tap(name);
  expect(await run.end()).toBe("FINISHED");
});
