/*
 * Tests how router answers are checked against their schemas, mostly through a `VrexClient` that
 * talks to a simulated home. A test stages an output for an action, sends the request and looks at
 * the result, the error or the cache. Together they fix which malformed parts fail a read, which
 * are dropped and which pass unchanged. The first and last tests skip the client and check the
 * schema files' layout and the filter for stored answers.
 */
import { afterEach, beforeEach, expect, it, vi } from "vitest";
import { startHome, type TestHome } from "../../../simulator/testing";
import { ended } from "../../../testing/ended";
import { malformedAnswer } from "../../vrex-js/failure";
import { families } from "./actionFamilies";
import { soundAnswers } from "./check";
import { VrexClient } from "./client";

let home: TestHome;
let vrex: VrexClient;

beforeEach(() => {
  vi.useFakeTimers();
  // Rejected outputs are reported with `console.warn`, which these tests provoke on purpose.
  vi.spyOn(console, "warn").mockImplementation(() => {});
  // Answers left in storage by an earlier test must not reach the new client.
  localStorage.clear();
  home = startHome();
  vrex = new VrexClient();
  vrex.setOptions({ route: { address: "192.168.1.1" } });
  vrex.setAuth("Harbour-2026!", home.world.router.node.serialNumber);
});
afterEach(() => {
  home.end();
  vi.useRealTimers();
});

const radios = "/wirelessap/GetRadioInfo";
const devices = "/devicelist/GetDevices";
const ports = "/firewall/GetSinglePortForwardingRules";
const failed = { kind: "lost", result: malformedAnswer };

/**
 * The staged answer has to repeat: a read is tried again after a malformed answer, so one staged
 * only once would be hidden by the simulator's own good answer.
 */
const answers = (action: string, output: unknown) =>
  home.world.staging.add(action, { result: "OK", output, times: "always" });

it("every action stands in the file where the client looks for its schema", async () => {
  for (const [file, load] of Object.entries(families)) {
    // Mirrors the lookup in `check.ts`: `/wirelessap/GetRadioInfo` loses its last segment and
    // becomes `./actions/wirelessap.ts`. An action under another prefix would add a second entry
    // to the set and fail the comparison.
    const services = Object.keys(await load()).map((path) => `./actions${path.replace(/\/\w+$/, "")}.ts`);
    expect([...new Set(services)]).toEqual([file]);
  }
});

// The first output lacks `radios`, the second is no object, and the third has a radio without
// usable settings, which fails the whole list.
it.each([{}, 7, { radios: [{ radioID: "RADIO_5GHz", settings: null }] }])(
  "the output %j is a failed read, and is not cached",
  async (output) => {
    answers(radios, output);
    await expect(ended(vrex.send(radios))).rejects.toMatchObject(failed);
    expect(vrex.cache.data[radios]).toBeUndefined();
  },
);

it("a read is repeated after one malformed answer", async () => {
  home.world.staging.add(radios, { result: "OK", output: {} });
  expect((await ended(vrex.send(radios))).output.radios).not.toHaveLength(0);
});

it("a transaction names its malformed member", async () => {
  answers(radios, {});
  // Members are reported in the order they were added, so the sound port rules come first and the
  // malformed radios second.
  await expect(ended(vrex.transaction().add(ports).add(radios).send())).rejects.toMatchObject({
    ...failed,
    responses: [{ result: "OK" }, { result: malformedAnswer }],
  });
});

it("a bad device is skipped; unknown fields and names pass", async () => {
  const { output } = await ended(vrex.send(devices));
  const [first, second, ...others] = output.devices;
  const newer = { ...first, nodeType: "Relay", colour: "red" };
  answers(devices, {
    ...output,
    extra: 1,
    devices: [newer, { ...second, friendlyName: 7 }, null, ...others],
  });
  // Without `noCaching` the second read could be served from the cache and would prove nothing
  // about a repeated poll.
  const read = () => ended(vrex.send(devices, {}, { noCaching: true }));
  const answer = await read();
  expect(answer.output).toEqual({ ...output, extra: 1, devices: [newer, ...others] });
  // A quiet poll is recognised by identity.
  expect((await read()).output).toBe(answer.output);
});

it.each([[{ description: 7 }], undefined])(
  "a list that is written back whole is not shortened to fit: %j",
  async (rules) => {
    const { output } = await ended(vrex.send(ports, {}, { noCaching: true }));
    answers(ports, { ...output, rules });
    await expect(ended(vrex.send(ports))).rejects.toMatchObject(failed);
  },
);

it.each([[{}], [[]]])(
  "a record that may be left out and arrives as %j is left out",
  async (globalProfile) => {
    const { networkSecurity } = home.world.router.settings;
    const { profiles } = networkSecurity.engineConfigs;
    const engineConfigs = { profiles: { ...profiles, globalProfile } };
    answers("/networksecurity/GetNetworkSecuritySettings", { ...networkSecurity, engineConfigs });
    const { output } = await ended(vrex.send("/networksecurity/GetNetworkSecuritySettings"));
    expect(output.engineConfigs).toEqual({ profiles });
  },
);

it("of stored answers only the sound ones are taken, also from a JSON text", async () => {
  const time = { currentTime: "2026-10-02T18:30:00-0700" };
  const stored = {
    [radios]: { result: "OK", output: {} },
    "/devicelist/allDevices": { result: "OK", output: "{" },
    "/locale/GetLocalTime": { result: "OK", output: JSON.stringify(time) },
  };
  // The radios lack their list and `{` is not valid JSON, so both entries vanish. The time arrives
  // as text and comes out as the parsed object.
  expect(await soundAnswers(stored)).toEqual({ "/locale/GetLocalTime": { result: "OK", output: time } });
});
