/*
 * Runs random walks through the app in one of two modes. By default six fixed pairs of seed and
 * start take 60 steps each; with CHANCE_SEEDS set, each listed seed gets a test of its own and
 * also chooses its start.
 */
import { afterAll, describe, expect, test } from "vitest";
import type { Start } from "./starts";
import { startWalk } from "./walk";

const { CHANCE_SEEDS, CHANCE_STEPS = "200" } = process.env;

describe("walks", CHANCE_SEEDS ? longWalks : shortWalks);

function shortWalks() {
  const scene = "everyService";
  test.each<[seed: number, start: Start]>([
    [1, { signedIn: "local", scene, screen: "vantrel_router_admin" }],
    [2, { signedIn: "cloud", scene, away: true, screen: "vantrel_devicelist" }],
    [3, { signedIn: "local", scene, platform: "iPhone", screen: "vantrel_wireless" }],
    [4, { signedIn: "cloud", scene, platform: "iPhone", away: true, screen: "vantrel_advanced_settings" }],
    [5, { scene: "codeByEmail" }],
    [6, { scene: "newHomePluggedIn", setupScreen: "doneBooting" }],
  ])("seed %i from %j", { timeout: 180_000 }, async (seed, start) => {
    const walk = await startWalk(seed, start);
    await walk.go(60);
    // At least three different screens must have been shown, or the walk has hardly moved.
    expect(walk.screens.size).toBeGreaterThan(2);
  });
}

function longWalks() {
  // "3,10-12" gives 3, 10, 11 and 12.
  const seeds = (CHANCE_SEEDS ?? "").split(",").flatMap((range) => {
    // A single number has no second part, so last takes the value of first and the range holds one
    // seed.
    const [first = 0, last = first] = range.split("-").map(Number);
    return Array.from({ length: last - first + 1 }, (_, index) => first + index);
  });
  // Shared by all the seeds, so that the closing line counts each screen once.
  const screens = new Set<string>();
  afterAll(() => void process.stdout.write(`The walks have reached ${screens.size} screens.\n`));

  // A timeout of 0 lifts Vitest's limit, since CHANCE_STEPS may ask for walks of any length.
  test.each(seeds)("seed %i", { timeout: 0 }, async (seed) => {
    const walk = await startWalk(seed);
    await walk.go(Number(CHANCE_STEPS));
    for (const screen of walk.screens) screens.add(screen);
  });
}
