import { afterEach, beforeEach, expect, it, vi } from "vitest";
import { ended, type SignedInHome, signedInHome } from "../../../simulator/signedIn";

let home: SignedInHome;
const written = new Map<string, string>();

beforeEach(async () => {
  home = await signedInHome();
  written.clear();
  const shell = window.nativeShell!;
  window.nativeShell = {
    ...shell,
    exec(onSuccess, onFailure, service, action, args) {
      if (service !== "FilesPlugin") return shell.exec(onSuccess, onFailure, service, action, args);
      written.set(args[0] as string, args[1] as string);
      onSuccess(undefined);
    },
  };
});
afterEach(() => {
  home.end();
  vi.useRealTimers();
});

async function turnOn(settings: object): Promise<void> {
  localStorage.setItem("mockData", JSON.stringify(settings));
  (await import("../../runtime/device")).refreshDevice();
  const { followSends } = await import("./mockData");
  followSends();
}

it("records what the router answers, without anything secret", async () => {
  await turnOn({ record: true });
  const reads = home.vrex.transaction().add("/wirelessap/GetRadioInfo").add("/router/GetLANSettings");
  await ended(reads.send({ noCaching: true }));
  await ended(reads.send({ noCaching: true }));
  const recorded = written.get("_core_Transaction_GetRadioInfo_GetLANSettings.json") ?? "";
  expect(JSON.parse(recorded)).toHaveLength(2);
  expect(recorded).toContain('"passphrase":"******"');
  expect(recorded).not.toContain("sail-away-2026");
});

it("replays its recordings one after the other, and repeats the last", async () => {
  const answers = [{ result: "OK", output: { currentTime: "1" } }, { result: "_ErrorUnexpected" }];
  const read = vi.spyOn(window, "fetch").mockImplementation(async () => Response.json(answers));
  await turnOn({ replay: ["_locale_GetLocalTime"] });
  const outcome = () =>
    home.vrex.send("/locale/GetLocalTime").then(
      ({ output }) => output.currentTime,
      ({ result }) => result,
    );
  expect([await outcome(), await outcome(), await outcome()]).toEqual([
    "1",
    "_ErrorUnexpected",
    "_ErrorUnexpected",
  ]);
  expect(read).toHaveBeenCalledWith("mocks/_locale_GetLocalTime.json");
  expect(home.asked()).not.toContain("/locale/GetLocalTime");
});
