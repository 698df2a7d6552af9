/*
 * Drives the app on a simulated phone, with several tests that record one run and live on the
 * recordings in the next. `startWith` stores the recorder's settings before the app starts,
 * `serve` answers `fetch` from a set of files, and `replay` joins the two ideas: it serves what
 * the phone has written, empties its storage and restarts the app. The tests at the end call the
 * naming and masking functions directly, without an app.
 */
import { expect, onTestFinished, test, vi } from "vitest";
import { filesOf } from "../../../simulator/phone/plugins/files";
import { sharingOf } from "../../../simulator/phone/plugins/sharing";
import type { StartOptions } from "../../../testing/arrange";
import { type App, startApp } from "../../../testing/startApp";
import { baseUrl } from "../../corvex-lib/corvex-vrex/actions";
import { masked, recordingName } from "./recordings";

/**
 * The recorder reads its settings once, when it is constructed, so they have to be stored before
 * the start.
 */
const startWith = (settings: object, options: StartOptions) =>
  startApp({ ...options, arrange: () => localStorage.setItem("mockData", JSON.stringify(settings)) });

/** Serves files as the app's own folder of recordings. */
function serve(files: Record<string, string>): void {
  const served = vi.spyOn(window, "fetch").mockImplementation(async (url) => {
    // Undoes the folder and the `encodeURI` that the reader adds. A name that is not in `files`
    // gives a response that is not ok, which the reader turns into a `lost` failure.
    const text = files[decodeURI(String(url).replace("mocks/", ""))];
    return { ok: text !== undefined, status: 404, json: async () => JSON.parse(text ?? "") } as Response;
  });
  onTestFinished(() => served.mockRestore());
}

/** Starts the app again with nothing stored, on what it has recorded. */
async function replay(app: App): Promise<void> {
  // The files are copied before the restart, so what the phone writes later cannot change what is
  // served.
  serve({ ...filesOf(app.world.phone) });
  localStorage.clear();
  sessionStorage.clear();
  app.world.phone.secrets.clear();
  localStorage.setItem("mockData", JSON.stringify({ replay: true }));
  // Emptied in place, so that it afterwards holds only what was sent since the restart.
  app.sent.length = 0;
  await app.restart();
}

test.each([
  ["at home", { signedIn: "local" }],
  ["with the account", { signedIn: "cloud" }],
  ["from afar", { signedIn: "cloud", away: true }],
] as const)("the app starts on recordings alone, which hold no secret: %s", async (_, options) => {
  const app = await startWith({ record: true }, options);
  await app.wait(20);
  // Every text contains the empty string, so a missing or empty token is replaced by words that
  // the files do not have; otherwise the check below would fail for no reason.
  const { token = "no token" } = app.sandbox.connectivity.getCredentials();
  const files = filesOf(app.world.phone);
  for (const secret of [
    "sail-away",
    "welcome-aboard",
    "Harbour-2026",
    "owner@",
    "owner%40",
    token || "no token",
  ]) {
    expect(JSON.stringify(files)).not.toContain(secret);
  }
  // Credentials are written with `replaces`, so however often they were saved, the file holds one
  // entry.
  expect(JSON.parse(files["usercredentials.json"] ?? "")).toHaveLength(1);

  await replay(app);
  await app.until("Harbour Home is Online");
  await app.wait(300);
  await app.sees("Harbour Home is Online");
  await app.open("vantrel_devicelist");
  await app.sees("Leo's tablet");
  // One request that slipped past the recordings would show up here.
  expect(app.sent).toEqual([]);
  expect(app.errors).toEqual([]);
});

const time = (currentTime: string) => ({ result: "OK", output: { currentTime } });

// Three requests are made in each case. With a list of two, they take the entries 0, 1 and 1, as
// the index stops at the last one. A `null` recording becomes an OK answer with an empty output,
// hence `undefined` and not a failure.
test.each([
  ["a list, whose last entry stays", [time("1"), time("2")], ["1", "2", "2"]],
  ["a single record", time("1"), ["1", "1", "1"]],
  ["a refusal", [time("1"), { result: "_ErrorUnexpected" }], ["1", "refused", "refused"]],
  ["no record", null, [undefined, undefined, undefined]],
  ["no file", undefined, ["lost", "lost", "lost"]],
])("one request is replayed from %s", async (_, recording, outcomes) => {
  // The slashes of the action become underscores in the file's name, and the same name in `replay`
  // selects this one request.
  serve(recording === undefined ? {} : { "_locale_GetLocalTime.json": JSON.stringify(recording) });
  const app = await startWith({ replay: ["_locale_GetLocalTime"] }, {});
  const { vrex } = await import("../../corvex-lib/corvex-vrex");
  for (const expected of outcomes) {
    // A success gives the time and a failure its kind, so both can be compared with one expected
    // value.
    const outcome = vrex.send("/locale/GetLocalTime").then(
      ({ output }) => output.currentTime,
      ({ kind }) => kind,
    );
    expect(await app.finish(outcome)).toBe(expected);
  }
});

test("new nodes are found and asked from recordings, without the radio", async () => {
  const app = await startWith({ record: true }, { scene: "newHomePluggedIn" });
  // Runs once while recording and once on the recordings; the addresses and the node's answer must
  // come out equal.
  const meetNodes = async () => {
    const { listenForNodes } = await import("../../shared/machines/scanMachine/listen");
    const { send } = await import("../../shared/machines/bluetoothSendMachine");
    const { bluetoothLe } = await import("../../plugins/bluetooth-le");
    await app.finish(bluetoothLe.requestAuthorization());
    const nodes = await app.finish(listenForNodes(false));
    const { output } = await app.finish(send({ ...nodes[0] }, "/nodes/setup/GetDeviceID"));
    return { addresses: nodes.map(({ address }) => address), output };
  };
  const met = await meetNodes();
  expect(met.addresses).toHaveLength(2);
  await replay(app);
  // With the radio's plugin failing, the same result can only come from the recordings.
  app.world.phone.faults.set("BluetoothLePlugin", "failing");
  expect(await meetNodes()).toEqual(met);
});

test("the feedback e-mail carries the recordings with the log, or the log alone if they cannot be packed", async () => {
  const app = await startWith({ record: true }, { signedIn: "local" });
  const attached = async () => {
    app.sandbox.sendFeedback.openEmailForFeedback();
    await app.wait(20);
    return sharingOf(app.world.phone).emails.at(-1)?.attachments ?? {};
  };
  // The simulated phone's archive is JSON text with the file names as keys, so it can be parsed
  // here.
  const packed = Object.keys(JSON.parse((await attached())["bugAssets.zip"] ?? ""));
  expect(packed).toEqual(expect.arrayContaining(["log.txt", "discoveryMock.json"]));
  // Packing now fails, `packWith` gives `undefined`, and the e-mail still goes out with the log.
  app.world.phone.faults.set("FilesPlugin", "failing");
  expect(Object.keys(await attached())).toEqual(["log.txt"]);
});

test("`noPolling` leaves the device list as it was first read", async () => {
  const app = await startWith({ noPolling: true }, { signedIn: "local" });
  await app.wait(20);
  const reads = () => app.asked().filter((action) => action === "/devicelist/GetDevices").length;
  // Counted after the start has had time to read the list, so that only later reads would make a
  // difference.
  const before = reads();
  await app.wait(300);
  expect(reads()).toBe(before);
});

// Both settings are switched on here, yet on iOS the recorder ignores what is stored and takes its
// defaults.
test("an iPhone neither records nor replays", async () => {
  await startWith({ record: true, replay: true }, { platform: "iPhone", signedIn: "local" });
  expect([window.shouldUseMock, window.shouldWriteResponses]).toEqual([false, false]);
});

/**
 * Only the last part of each member's path enters the name, so the base address leaves no trace in
 * it.
 */
const members = (count: number) => Array(count).fill({ action: `${baseUrl}/router/GetA` });

// Nine members are still named one by one, while ten are over the limit and share one name. The
// "PUT" is left out, because a second argument counts only for a transaction. In the query the
// address becomes "xxx" and the page stays.
test.each([
  [["/core/Transaction", members(9)], `_core_Transaction${"_GetA".repeat(9)}`],
  [["/core/Transaction", members(10)], "_core_Transaction_bigTransaction"],
  [["/rest/verifications/a-token/status", "PUT"], "_rest_verifications_xxx_status"],
  [["/rest/accounts?username=owner%40example.com&page=1"], "_rest_accounts_username=xxx&page=1"],
])("a recording is named after its request (%#)", (args, name) => {
  expect(recordingName(args)).toBe(name);
});

// Below a private name each text is masked at any depth, while the number 6 stays as it is. `note`
// is not private by its name, so its text goes through the log's mask instead.
test("a private record is masked and keeps its shape, and so is JSON within a text", () => {
  const answer = { setupAP: { ssid: "a", keys: ["b"], channel: 6 }, note: '{"passphrase":"sail"}' };
  expect(masked(answer)).toEqual({
    setupAP: { ssid: "******", keys: ["******"], channel: 6 },
    note: expect.not.stringContaining("sail"),
  });
});
