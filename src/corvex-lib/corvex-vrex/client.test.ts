/*
 * Runs VrexClient against a simulated home, in which a router, a phone and a cloud keep their own
 * state and a log counts what was asked of them. Each test gets a fresh home and a signed-in
 * client, both on a faked clock, so time passes only when a test advances it or `ended` waits for
 * a request. A test first stages a fault or changes the router or phone, then sends, and then
 * compares the outcome with the log, the cache or the stored data. Staging has to come before the
 * request it is meant to hit.
 */
import { afterEach, beforeEach, describe, expect, it, vi } from "vitest";
import { startHome, type TestHome } from "../../../simulator/testing";
import { ended } from "../../../testing/ended";
import { cloud } from "../../vrex-js/cloud-rest";
import { Failure } from "../../vrex-js/failure";
import { VrexClient } from "./client";

const password = "Harbour-2026!";
let home: TestHome;
let vrex: VrexClient;

// The fake clock has to be in place before the home and the client exist, since timers set earlier
// would run on real time. Local storage is emptied because stored answers would otherwise pass
// from one test to the next.
beforeEach(() => {
  vi.useFakeTimers();
  localStorage.clear();
  home = startHome();
  vrex = signedIn();
});
afterEach(() => {
  home.end();
  vi.useRealTimers();
});

/**
 * Every call builds a client with its own empty cache, so a second call within a test behaves like
 * an app that has just been started. The route carries no serial number, which is why setting it
 * does not assign the cache to a router.
 */
function signedIn(): VrexClient {
  const client = new VrexClient();
  client.setOptions({ route: { address: "192.168.1.1" } });
  client.setAuth(password, home.world.router.node.serialNumber);
  return client;
}

/**
 * Turns a rejection into a value and hands it back only if it is a Failure. An answer that
 * succeeds, or an error of another type, throws here, so a test cannot pass because nothing went
 * wrong.
 */
const failureOf = async (request: Promise<unknown>): Promise<Failure> => {
  const outcome = await ended(request).catch((error) => error);
  if (!(outcome instanceof Failure)) throw new Error(`no failure: ${JSON.stringify(outcome)}`);
  return outcome;
};

const asked = (action: string) => home.world.log.count(action);

/**
 * Builds a write from the router's current radio settings, with one name and passphrase for every
 * radio. With the defaults the phone finds its way back after the Wi-Fi restarts; other values cut
 * it off. The read bypasses the cache, so preparing a write leaves no kept answer behind.
 */
async function radioSettings(ssid = "Harbour Home", passphrase = "sail-away-2026") {
  const { output } = await ended(vrex.send("/wirelessap/GetRadioInfo", {}, { noCaching: true }));
  const radios = output.radios.map(({ radioID, settings }) => ({
    radioID,
    settings: { ...settings, ssid, wpaPersonalSettings: { passphrase } },
  }));
  return { radios };
}

describe("a read", () => {
  it("answers everybody who asks the same thing at that moment", async () => {
    const answers = await ended(Promise.all([1, 2, 3].map(() => vrex.send("/router/GetLANSettings"))));
    expect(answers.map(({ output }) => output.ipAddress)).toEqual(Array(3).fill("192.168.1.1"));
    expect(asked("/router/GetLANSettings")).toBe(1);
  });

  // The early read is held back for 3 s and still reports true, the value from before the write.
  // If the late read joined it, or if its answer were kept on arrival, the client would show a
  // consent that has already been withdrawn.
  it("that left before a write answers nobody who asks after it, and is not kept", async () => {
    const read = "/core/GetDataUploadUserConsent";
    home.world.staging.add(read, { delay: 3000 });
    const early = vrex.send(read);
    await ended(vrex.send("/core/SetDataUploadUserConsent", { userConsent: false }));
    const late = await ended(vrex.send(read));
    expect((await ended(early)).output.userConsent).toBe(true);
    expect(late.output.userConsent).toBe(false);
    // Checked only after the early answer has arrived too, since that is the one that could
    // overwrite the newer entry.
    expect(vrex.cache.data[read]?.output).toEqual({ userConsent: false });
  });

  it("is repeated when the connection breaks, and then given up", async () => {
    // Two cut answers and the one that gets through make 2 + 1 = 3 requests.
    home.world.staging.add("/router/GetLANSettings", { cut: "answer", times: 2 });
    expect((await ended(vrex.send("/router/GetLANSettings"))).result).toBe("OK");
    expect(asked("/router/GetLANSettings")).toBe(3);

    // With every request cut, the count is 3 again: one try and two repeats are the default before
    // a read is given up as lost.
    home.world.staging.add("/router/GetWANSettings", { cut: "request", times: "always" });
    expect(await failureOf(vrex.send("/router/GetWANSettings"))).toMatchObject({ kind: "lost" });
    expect(asked("/router/GetWANSettings")).toBe(3);

    // Silence is costlier than a broken connection, because each try has to run into its timeout;
    // all of them together must still fit into 25 s.
    home.world.staging.add("/router/GetIPv6Settings", { silent: true, times: "always" });
    const start = Date.now();
    expect(await failureOf(vrex.send("/router/GetIPv6Settings"))).toMatchObject({ error: "timeout" });
    expect(Date.now() - start).toBeLessThan(25_000);
  });

  it("goes on until the router reports what is awaited", async () => {
    home.world.router.isCablePlugged = false;
    // Three retries after the first try make 4 requests. The failure counts as refused although
    // the router said OK, because the output still holds the value to be rejected.
    const way = { maxRetries: 3, retryDelay: 1000, rejectResponse: { wanStatus: "Disconnected" } };
    const failure = await failureOf(vrex.send("/router/GetWANStatus", {}, {}, way));
    expect(failure).toMatchObject({ kind: "refused", result: "OK", output: { wanStatus: "Disconnected" } });
    expect(asked("/router/GetWANStatus")).toBe(4);

    const patient = vrex.send("/router/GetWANStatus", {}, {}, way);
    // At 1.5 s the first try has seen the unplugged cable, and with 1 s between tries there are
    // some left to find it plugged in.
    await vi.advanceTimersByTimeAsync(1500);
    home.world.router.isCablePlugged = true;
    expect((await ended(patient)).output.wanStatus).toBe("Connected");
  });
});

describe("a kept answer", () => {
  const lan = "/router/GetLANSettings";

  // Mode false depends on age: this answer is still fresh after 30 s and no longer after 90 s. The
  // two cache modes accept the same 90 s, and `refreshCache` asks even at age 0.
  it.each([
    { mode: false, age: 30_000, asks: 0 },
    { mode: false, age: 90_000, asks: 1 },
    { mode: "useCache", age: 90_000, asks: 0 },
    { mode: "forceCache", age: 90_000, asks: 0 },
    { mode: "refreshCache", age: 0, asks: 1 },
  ] as const)("of $age ms serves in mode $mode: $asks requests", async ({ mode, age, asks }) => {
    await ended(vrex.send(lan));
    // Drops the request that filled the cache, so the count covers only the second send.
    home.world.log.clear();
    await vi.advanceTimersByTimeAsync(age);
    vrex.setOptions({ appCaching: mode });
    const answer = await ended(vrex.send(lan));
    expect(asked(lan)).toBe(asks);
    expect(answer.fromCache).toBe(asks === 0 ? true : undefined);
  });

  // Three sends reach the router: the first, the one without caching although an answer is kept,
  // and the one after the clearing.
  it("is forgotten when its action is cleared, and never serves a request that wants none", async () => {
    await ended(vrex.send(lan));
    await ended(vrex.send(lan, {}, { noCaching: true }));
    vrex.cache.clear(lan);
    await ended(vrex.send(lan));
    expect(asked(lan)).toBe(3);
  });

  it("comes also from a transaction, but not from a request for a part", async () => {
    // A request with `sinceRevision` gets only part of the list. Kept under the action's path,
    // that part would later pass for the whole list.
    const devices = vrex.transaction().add(lan).add("/devicelist/GetDevices", { sinceRevision: 1 });
    await ended(devices.send());
    expect(Object.keys(vrex.cache.data)).toEqual([lan]);
  });

  it("never shows another network's settings", async () => {
    await ended(vrex.send("/core/GetDeviceInfo"));
    await ended(vrex.send(lan));
    // Device information with a different serial number shows that the cache now faces another
    // router, so the answers kept before it must go.
    vrex.cache.keep("/core/GetDeviceInfo", { result: "OK", output: { serialNumber: "another" } });
    expect(vrex.cache.data[lan]).toBeUndefined();

    await ended(vrex.send(lan));
    // Here the route names the new router. This works while the client signs in with a password;
    // with cloud credentials the route's serial number does not assign the cache.
    vrex.setOptions({ route: { address: "192.168.1.1", serialNumber: "a third" } });
    expect(vrex.cache.data).toEqual({});

    // The change from a password to a cloud network clears nothing by itself, because only two
    // differing network ids are compared. The cache is therefore filled after it, and the next
    // `setAuth` has to empty it.
    vrex.setAuth(cloud.getAuth("app", "token", "one network"));
    vrex.cache.keep(lan, { result: "OK", output: {} });
    vrex.setAuth(cloud.getAuth("app", "token", "another network"));
    expect(vrex.cache.data).toEqual({});
  });
});

describe("stored answers", () => {
  const secrets = ["sail-away-2026", "welcome-aboard", password];
  const serialNumber = "47A1C0003001";

  // Runs after the outer setup. The device information comes first, so the cache knows its router,
  // and the 2 s give the delayed write to storage time to happen.
  beforeEach(async () => {
    await ended(vrex.send("/core/GetDeviceInfo"));
    const reads = vrex.transaction().add("/wirelessap/GetRadioInfo").add("/router/GetLANSettings");
    await ended(reads.add("/guestnetwork/GetGuestNetworkSettings").send());
    await vi.advanceTimersByTimeAsync(2000);
  });

  it("keep every secret in the secure store, and come back whole", async () => {
    const plain = JSON.stringify({ ...localStorage });
    expect(plain).toContain("/router/GetLANSettings");
    for (const secret of secrets) expect(plain).not.toContain(secret);
    // Not even the action's name is in plain storage: the whole answer is kept elsewhere, not just
    // its passphrase.
    expect(plain).not.toContain("GetRadioInfo");

    const next = signedIn();
    // Answers load only under the serial number they were stored for; an unknown one yields false.
    expect(await ended(next.cache.load("unknown"))).toBe(false);
    expect(await ended(next.cache.load(serialNumber))).toBe(true);
    next.setOptions({ ...vrex.getOptions(), appCaching: "useCache" });
    const { output, fromCache } = await ended(next.send("/wirelessap/GetRadioInfo"));
    expect(fromCache).toBe(true);
    expect(output.radios[0]?.settings.wpaPersonalSettings?.passphrase).toBe("sail-away-2026");
  });

  it("are stored again when there is news, but not for a clock that runs on", async () => {
    // Clearing the radio answer forces a new request for it, so an equal answer that is fetched
    // and kept again is covered as well.
    const poll = async () => {
      vrex.cache.clear("/wirelessap/GetRadioInfo");
      const reads = vrex.transaction().add("/locale/GetLocalTime").add("/router/GetLANSettings");
      await ended(Promise.all([reads.send(), vrex.send("/wirelessap/GetRadioInfo")]));
      await vi.advanceTimersByTimeAsync(2000);
      return localStorage.getItem("dataCache");
    };
    const stored = await poll();
    // Two minutes make the kept LAN answer stale and move the router's clock on. The stored text
    // must stay identical all the same, or every poll would write to storage.
    await vi.advanceTimersByTimeAsync(120_000);
    expect(await poll()).toBe(stored);
    home.world.router.settings.lan.hostName = "Lighthouse";
    await vi.advanceTimersByTimeAsync(120_000);
    expect(await poll()).toContain("Lighthouse");
  });

  it("of a crowded home wait until the phone is put away", async () => {
    // 2000 names of 100 characters are 200,000 characters of text, too much to write after every
    // change. The 2 s that suffice for small answers therefore store nothing here.
    const devices = Array.from({ length: 2000 }, (_, number) => ({
      deviceName: `Lamp ${number}`.padEnd(100),
    }));
    vrex.cache.keep("/devicelist/allDevices", { result: "OK", output: devices });
    await vi.advanceTimersByTimeAsync(2000);
    expect(localStorage.getItem("dataCache")).not.toContain("Lamp 7");
    vrex.cache.merge("/router/GetLANSettings", { hostName: "Lighthouse" });
    // Storage is read right after the event without waiting, so the write has to happen within the
    // event handler. The small change merged before it must be included.
    document.dispatchEvent(new Event("pause"));
    expect(localStorage.getItem("dataCache")).toMatch(/Lighthouse.*Lamp 7/);
  });

  it("are gone after a log-out, and an answer that comes late does not bring them back", async () => {
    home.world.staging.add("/wirelessap/GetRadioInfo", { delay: 2000 });
    // Without this mode the kept answer could serve the read, and nothing would be under way at
    // the log-out.
    vrex.setOptions({ appCaching: "refreshCache" });
    const late = vrex.send("/wirelessap/GetRadioInfo");
    // The answer needs at least 2 s, so after 500 ms it is still out. The load is also left
    // unfinished on purpose: both must come to nothing once the cache is cleared and forgotten.
    await vi.advanceTimersByTimeAsync(500);
    const load = vrex.cache.load(serialNumber);
    vrex.cache.clear();
    await ended(vrex.cache.forget());
    expect([await load, vrex.cache.data]).toEqual([false, {}]);
    await ended(late);
    await vi.advanceTimersByTimeAsync(5000);
    expect(localStorage.getItem("dataCache")).toBeNull();
    expect(home.world.phone.secrets.size).toBe(0);
  });
});

describe("a refusal", () => {
  // Five retries would allow six tries, yet each action is asked once. Every check of a wrong
  // password uses up one of the router's attempts, so repeating it could lock the owner out.
  it("of a password is never repeated, whatever the caller asks for", async () => {
    vrex.setAuth("wrong", home.world.router.node.serialNumber);
    const failure = await failureOf(vrex.send("/router/GetLANSettings", {}, {}, { maxRetries: 5 }));
    expect(failure).toMatchObject({ kind: "refused", result: "_ErrorUnauthorized" });
    const check = vrex.send("/core/CheckAdminPassword", { adminPassword: "wrong" }, {}, { maxRetries: 5 });
    expect(await failureOf(check)).toMatchObject({ output: { attemptsRemaining: 4 } });
    expect([asked("/router/GetLANSettings"), asked("/core/CheckAdminPassword")]).toEqual([1, 1]);
  });

  // Responses keep the order in which the members were added, so the second entry belongs to the
  // LAN read. The successful member is reduced to its result, since a failure may end up in places
  // where a passphrase must not.
  it("of one member names it by its place, and tells nothing of what the others hold", async () => {
    home.world.staging.add("/router/GetLANSettings", { result: "_ErrorUnexpected", error: "a nil value" });
    const reads = vrex.transaction().add("/wirelessap/GetRadioInfo").add("/router/GetLANSettings");
    const failure = await failureOf(reads.send());
    expect(failure).toMatchObject({ kind: "refused", result: "Error" });
    expect(failure.responses).toMatchObject([{ result: "OK" }, { error: "a nil value" }]);
    expect(JSON.stringify(failure.responses)).not.toContain("sail-away");
  });
});

describe("a write", () => {
  it("whose answer is lost is sent again, but nothing is started or checked twice", async () => {
    // The router has carried out the write and only the answer is lost. Sending the same settings
    // again leads to the same state, so the repeat does no harm.
    home.world.staging.add("/homekit/SetHomeKitSettings", { cut: "answer" });
    expect((await ended(vrex.send("/homekit/SetHomeKitSettings", { isEnabled: false }))).result).toBe("OK");

    // The client cannot tell whether a lost reboot request arrived, and a repeat might restart the
    // router twice. It therefore reports the loss after one try.
    home.world.staging.add("/core/Reboot", { cut: "request" });
    expect(await failureOf(vrex.send("/core/Reboot"))).toMatchObject({ kind: "lost" });
    expect(asked("/core/Reboot")).toBe(1);
  });

  it("that restarts the Wi-Fi before its answer arrives is on the router when it succeeds", async () => {
    const request = await radioSettings();
    // All radios get one channel and the first a different one, so the value found on the router
    // at the end can only come from this write.
    for (const radio of request.radios) radio.settings.channel = 0;
    request.radios[0]!.settings.channel = 6;
    home.world.staging.add("/wirelessap/SetRadioSettings", { cut: "answer" });
    expect((await ended(vrex.send("/wirelessap/SetRadioSettings", request))).result).toBe("OK");
    expect(home.world.router.settings.radios.radios[0]?.settings.channel).toBe(6);
    expect(home.world.phone.wifi).toBe("Harbour Home");
  });

  it("that restarts the Wi-Fi ends when the router is back, and reads wait for it meanwhile", async () => {
    const steps: string[] = [];
    vrex.setOptions({
      uiInterruptionStarted: (sideEffects) => steps.push(`started: ${sideEffects}`),
      uiInterruptionFinished: () => steps.push("finished"),
    });
    const request = await radioSettings();
    const save = vrex.send("/wirelessap/SetRadioSettings", request).then(() => steps.push("saved"));
    // After 3 s the phone has dropped off the Wi-Fi. An ordinary read sent now waits for the
    // router, while one with `noRetries` fails at once as interrupted.
    await vi.advanceTimersByTimeAsync(3000);
    expect(home.world.phone.wifi).toBeUndefined();
    const read = vrex.send("/router/GetLANSettings").then(() => steps.push("read"));
    const probe = vrex.send("/router/GetWANSettings", {}, { noRetries: true });
    expect(await failureOf(probe)).toMatchObject({ kind: "interrupted" });
    await ended(Promise.all([save, read]));
    expect(steps[0]).toBe("started: WirelessInterruption");
    // The read may end before or after the save, so the steps are compared sorted. Only two
    // positions are fixed: the start comes first, and the interruption is over before the save
    // resolves.
    expect(steps.slice(1).sort()).toEqual(["finished", "read", "saved"]);
    expect(steps.indexOf("finished")).toBeLessThan(steps.indexOf("saved"));
  });

  it.each(["/wirelessap/SetRadioSettings", "/core/Reboot"] as const)(
    "%s ends when the router is back, also if it needs 7 s for each answer",
    async (action) => {
      const request = action === "/core/Reboot" ? {} : await radioSettings("Harbour Home");
      // Slowed down only after the request is prepared, so the 7 s apply to the write and to the
      // polls that look for the router afterwards. Such a slow poll must not be taken for a router
      // that is gone.
      home.world.router.timing.answer = 7000;
      expect((await ended(vrex.send(action, request))).result).toBe("OK");
    },
  );

  it("that restarts the Wi-Fi is not held up by a gateway that was silent at first", async () => {
    const request = await radioSettings("Harbour Home");
    const { phone, router } = home.world;
    router.timing.wifi = 1000;
    const start = Date.now();
    // The hook is called just when the interruption begins, so the connection goes missing for 5 s
    // from that moment. With a limit of 8 s, the client has less than 3 s left to notice that the
    // router answers again.
    const uiInterruptionStarted = () => phone.connections.router.become({ gone: 5000 });
    await ended(vrex.send("/wirelessap/SetRadioSettings", request, { uiInterruptionStarted }));
    expect(Date.now() - start).toBeLessThan(8000);
  });

  // The new name and passphrase leave the phone without a network it can join. The save fails
  // although the router has applied it, so this failure does not mean that the settings are
  // unchanged.
  it("after which the phone finds no way back says so, and the interruption is over all the same", async () => {
    const finished = vi.fn();
    const request = await radioSettings("Renamed", "another-passphrase");
    const save = vrex.send("/wirelessap/SetRadioSettings", request, { uiInterruptionFinished: finished });
    expect(await failureOf(save)).toMatchObject({
      kind: "interrupted",
      result: "failed_to_reconnect_to_router",
    });
    expect(finished).toHaveBeenCalledOnce();
    expect(home.world.router.networkName).toBe("Renamed");
  });

  it("that moves the router to another address finds it there", async () => {
    const { output } = await ended(vrex.send("/router/GetLANSettings"));
    const moved = JSON.parse(JSON.stringify(output).replaceAll("192.168.1.", "192.168.7."));
    await ended(vrex.send("/router/SetLANSettings", moved));
    expect((await ended(vrex.send("/router/GetWANSettings"))).result).toBe("OK");
    expect(vrex.getOptions().route?.address).toBe("192.168.7.1");
  });

  it("that only hands out new addresses is over in a moment", async () => {
    const { output } = await ended(vrex.send("/router/GetLANSettings"));
    const start = Date.now();
    // The settings go back unchanged, so the router keeps its address and there is no move to wait
    // for.
    await ended(vrex.send("/router/SetLANSettings", output));
    expect(Date.now() - start).toBeLessThan(5000);
  });

  it("that only interrupts the internet is saved also when the line stays down", async () => {
    const { output } = await ended(vrex.send("/router/GetWANSettings"));
    // The internet never returns in this test. Waiting for it has to end by itself within 25 s,
    // and the save still counts as successful because the router has accepted it.
    home.world.router.isLineUp = false;
    const start = Date.now();
    expect((await ended(vrex.send("/router/SetWANSettings", { ...output, mtu: 1400 }))).result).toBe("OK");
    expect(Date.now() - start).toBeLessThan(25_000);
  });

  it("that restarts the router reports its progress up to the end", async () => {
    const progress: number[] = [];
    await ended(vrex.send("/core/Reboot", {}, { uiRebootProgress: (percent) => progress.push(percent) }));
    expect(progress.length).toBeGreaterThan(5);
    // Compared with a sorted copy, because sorting in place would compare the list with itself.
    // Equal neighbours are allowed, but progress may never fall back.
    expect(progress).toEqual([...progress].sort((a, b) => a - b));
    expect(progress.at(-1)).toBe(100);
    expect(home.world.router.state).toBe("on");
  });
});

describe("the way to the router", () => {
  it("is chosen when a request leaves, not when it is made", async () => {
    const [owner] = home.world.cloud.accounts.values();
    const { access_token } = home.world.cloud.sessions.open(owner!);
    // Made while the phone is at home, the read is held for 5 s without reaching the router. By
    // the time the client resumes, the phone has left and the credentials are the cloud's, so the
    // read takes the relay.
    vrex.pause();
    const read = vrex.send("/router/GetLANSettings");
    await vi.advanceTimersByTimeAsync(5000);
    expect(asked("/router/GetLANSettings")).toBe(0);
    home.world.phone.leave();
    vrex.setAuth(cloud.getAuth("app", access_token, "harbour-home-1"));
    vrex.resume();
    expect((await ended(read)).output.ipAddress).toBe("192.168.1.1");
    expect(asked("POST /VREX/")).toBe(1);
  });

  // The status alone does not decide: GATEWAY is refused with 400 but lost with 504, and at 500
  // the result makes the difference. Lost means that the router may never have been reached.
  it.each([
    [400, "GATEWAY", "refused"],
    [504, "GATEWAY", "lost"],
    [500, "INVALID_SESSION_TOKEN", "refused"],
    [500, "ErrorSessionVerification", "lost"],
  ])(
    "from afar: a relay that answers with status %i and %s has %s the request",
    async (status, result, kind) => {
      home.world.phone.leave();
      vrex.setAuth(cloud.getAuth("app", "token", "harbour-home-1"));
      home.world.staging.add("POST /VREX/", { result, status, times: "always" });
      expect(await failureOf(vrex.send("/router/GetLANSettings"))).toMatchObject({ kind, status });
    },
  );

  // Nobody calls `resume` here. The probe passes the closed gate at once, and the waiting read
  // shows that a forgotten `resume` does not block requests for good.
  it("opens again by itself when nobody resumes the client", async () => {
    vrex.pause();
    const read = vrex.send("/router/GetLANSettings");
    const probe = vrex.send("/core/GetDeviceInfo", {}, { disablePause: true });
    expect((await ended(probe)).result).toBe("OK");
    expect((await ended(read)).result).toBe("OK");
  });

  it("leads nowhere from another network, and no password leaves the phone there", async () => {
    home.world.phone.leave();
    expect(await failureOf(vrex.send("/router/GetLANSettings"))).toMatchObject({ kind: "lost" });
    // Only an explicit false stops a local request; an unknown state counts as Wi-Fi. The check
    // comes before anything is sent, so the router's log stays empty.
    vrex.setOptions({ isOnWifi: () => false });
    const local = vrex.sendLocal("/core/GetDeviceInfo");
    expect(await failureOf(local)).toMatchObject({ status: 500, error: "Not connected to WiFi" });
    expect(home.world.log.entries.filter(({ to }) => to === "router")).toEqual([]);
  });

  it("goes to the local router without credentials, unless the caller brings some", async () => {
    expect((await ended(vrex.sendLocal("/core/GetDeviceInfo"))).result).toBe("OK");
    const refused = vrex.sendLocal("/router/GetLANSettings");
    expect(await failureOf(refused)).toMatchObject({ result: "_ErrorUnauthorized" });
    // `getAuth()` without a value returns a function that takes the client's own credentials at
    // the moment of sending. `sendLocal` adds none by itself, as the refusal before shows.
    const allowed = vrex.sendLocal("/router/GetLANSettings", {}, { auth: vrex.getAuth() });
    expect((await ended(allowed)).result).toBe("OK");
  });

  it("stays on HTTPS with a router that was seen there, whatever it is later said to speak", async () => {
    await ended(vrex.send("/core/GetDeviceInfo"));
    const seen = { address: "192.168.1.1", scheme: "http", serialNumber: "47A1C0003001" } as const;
    vrex.setOptions({ route: seen });
    // Only asks for the settings and sends nothing. The earlier read has shown this router on
    // HTTPS, so the route's "http" is overruled.
    expect(vrex.settingsOf({}).url).toBe("https://192.168.1.1/VREX/");
    vrex.setOptions({ route: { ...seen, serialNumber: "never seen" } });
    // The owner's serial number takes precedence over the route's when the scheme is chosen.
    // Unless both are replaced, the known router would still decide and the URL would stay on
    // HTTPS.
    vrex.setAuth(password, "never seen");
    expect(vrex.settingsOf({}).url).toBe("http://192.168.1.1/VREX/");
  });
});
