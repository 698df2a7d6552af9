/*
 * Exercises single models against a simulated router: saves that succeed, are refused, forbidden
 * or cut off, and the rules of the connection, password, recovery key and region models. A test
 * usually reads a model, edits it or a draft of it, saves, and then compares the model with the
 * router's settings or with the request log. `beforeEach` signs in anew, so router state, staged
 * faults and model edits start fresh. Staged faults stay until they are used up or cleared, which
 * is why tests that repeat a request after a cut clear them first.
 */
import { beforeEach, describe, expect, it, vi } from "vitest";
import { ended } from "../../../testing/ended";
import { type SignedInModels, signedInModels } from "../../../testing/signedInModels";

let home: SignedInModels;
beforeEach(async () => {
  home = await signedInModels();
});

/**
 * A function, because `home` is replaced before each test; a constant would be evaluated before
 * the first sign-in.
 */
const admin = () => home.sandbox.sharedModels.routerAdmin!;
const internet = () => home.sandbox.sharedModels.wanSettings!;
/**
 * Turns a rejection into its `kind`, so a test can compare outcomes as plain strings and go on
 * after a failed save.
 */
const outcomeOf = (request: Promise<unknown>) =>
  ended(request).then(
    () => "OK",
    (failure) => failure.kind,
  );
/**
 * Takes the latest log entry of the action, so earlier requests to the same action do not matter.
 * Undefined if it was never sent.
 */
const lastRequest = (action: string) =>
  home.world.log.entries.findLast(({ what }) => what === action)?.detail as Record<string, unknown>;

describe("a save", () => {
  it("is on the router when it succeeds, with numbers as numbers", async () => {
    const { lanSettingsModel } = admin();
    await ended(lanSettingsModel.fetch());
    expect(lanSettingsModel.get("dhcpSettings.leaseMinutes")).toBe("1440");
    // The listeners are attached after the read, so the list holds the events of the save alone.
    // Their order is part of the contract: `save` comes before `sync`.
    const events: string[] = [];
    for (const name of ["request", "save", "sync"]) lanSettingsModel.on(name, () => events.push(name));
    await ended(lanSettingsModel.save("dhcpSettings.leaseMinutes", "60"));
    expect(home.settings().lan.dhcpSettings.leaseMinutes).toBe(60);
    expect(events).toEqual(["request", "save", "sync"]);
  });

  // Mode 0 must drop the typed server, and mode 1 must send it but leave out the blank second one.
  // The refusal comes first to show that this trimming does not touch what the user typed in the
  // draft.
  it.each([
    [0 as const, {}],
    [1 as const, { dnsServer1: "9.9.9.9" }],
  ])("of the local network in DNS mode %s writes the servers %o", async (dnsMode, servers) => {
    const { lanSettingsModel } = admin();
    await ended(lanSettingsModel.fetch());
    const draft = lanSettingsModel.draft();
    draft.set({ dnsMode });
    draft.set("dhcpSettings.dnsServer1", "9.9.9.9");
    draft.set("dhcpSettings.dnsServer2", "");
    const typed = draft.attributes;
    home.world.staging.add("/router/SetLANSettings", { result: "_ErrorUnexpected" });
    expect(await outcomeOf(draft.save())).toBe("refused");
    expect(draft.attributes).toEqual(typed);
    await ended(draft.save());
    const { dnsServer1, dnsServer2 } = home.settings().lan.dhcpSettings;
    // The two servers are compared differently: an empty first server counts as absent, but an
    // empty second one would appear here and fail the test, since a blank must be left out of the
    // write.
    expect({ ...(dnsServer1 && { dnsServer1 }), ...(dnsServer2 !== undefined && { dnsServer2 }) }).toEqual(
      servers,
    );
    expect(lanSettingsModel.has("dhcpSettings.dnsServer2")).toBe(false);
  });

  it("that values forbid says which, and sends nothing", async () => {
    const { lanSettingsModel } = admin();
    await ended(lanSettingsModel.fetch());
    // Clears the requests of the read, so that the empty list below proves that the save sent
    // nothing at all, not even a read.
    home.world.log.clear();
    lanSettingsModel.set("ipAddress", "8.8.8.8");
    await expect(ended(lanSettingsModel.save())).rejects.toMatchObject({
      kind: "invalid",
      messages: { ipAddress: "Enter a local IP address, such as 192.168.1.1." },
    });
    expect(home.asked()).toEqual([]);
  });

  it("writes no default: what nobody chose is read from the router first", async () => {
    const { lanSettingsModel } = admin();
    // A copy is needed because the save changes the router's settings. Comparing the whole object
    // shows that no default has replaced a value the router already had.
    const before = structuredClone(home.settings().lan);
    // Nothing was read, so the other values are defaults.
    await ended(lanSettingsModel.save("hostName", "Lighthouse", { validate: false }));
    expect(home.settings().lan).toEqual({ ...before, hostName: "Lighthouse" });
  });

  // The counterpart of the test above: here the save must not cost a read first.
  it("sends a single choice at once", async () => {
    await ended(admin().userConsentModel.save("userConsent", true));
    expect(home.asked()).not.toContain("/core/GetDataUploadUserConsent");
  });

  // An array names the attributes to write with their present values; it does not set anything.
  // The exact comparison fails if any other attribute that was read slips into the body.
  it("of named attributes sends those alone", async () => {
    const { GetFirmwareUpdateSettingsModel: model } = await import("./firmwareUpdateModel");
    await ended(model.fetch());
    await ended(model.save(["updatePolicy"]));
    const updatePolicy = "AutomaticallyCheckAndInstall";
    expect(lastRequest("/firmwareupdate/SetFirmwareUpdateSettings")).toEqual({ updatePolicy });
  });

  it("keeps the model from a read that was asked before it", async () => {
    const { homekitServiceModel } = admin();
    // The delay holds back the answer to the read while the save is made. Awaiting `early`
    // afterwards makes sure the late answer has arrived before the check; it must not undo the
    // saved value.
    home.world.staging.add("/homekit/GetHomeKitSettings", { delay: 5000 });
    const early = homekitServiceModel.fetch();
    await ended(homekitServiceModel.save("isEnabled", false));
    await ended(early);
    expect(homekitServiceModel.get("isEnabled")).toBe(false);
  });
});

describe("a save cut off", () => {
  const scheduledReboot = { isScheduledRebootEnabled: true, rebootInterval: "Monthly" as const };
  // Each entry names a moment and stages the fault for it. The function runs after the first read,
  // so that the read still succeeds and only the save is hit.
  const cuts: [string, (home: SignedInModels) => void][] = [
    [
      "before it leaves",
      ({ world }) =>
        world.staging.add("/diagnostics/SetScheduledRebootSettings", { cut: "request", times: 9 }),
    ],
    [
      "before the answer",
      ({ world }) =>
        world.staging.add("/diagnostics/SetScheduledRebootSettings", { cut: "answer", times: 9 }),
    ],
    ["while the router restarts", ({ world }) => world.router.restart(240_000)],
  ];

  it.each(cuts)("%s says so and keeps what was typed; the next read brings the truth", async (_when, cut) => {
    const { getScheduledRebootSettings: model } = home.sandbox.sharedModels.diagnosticsModel!;
    await ended(home.startUp.fetch());
    cut(home);
    expect(await outcomeOf(model.save(scheduledReboot))).toBe("lost");
    // The typed values stay although the outcome is unknown: the router may or may not have taken
    // them.
    expect(model.attributes).toEqual(scheduledReboot);
    expect(home.reactions.checkConnection).toHaveBeenCalled();

    // All three steps run for each case, though a restart needs them most: the faults go, the
    // router returns, and the phone joins its network again.
    home.world.staging.clear();
    home.world.router.comeBack();
    home.world.phone.joinAsUser(home.world.router.networkName);
    await ended(home.startUp.fetch());
    // Compared with the router's live settings, not with fixed values, because the truth differs
    // by case: a lost request leaves the old schedule there, a lost answer the new one.
    expect(model.attributes).toEqual(home.settings().scheduledReboot);
  });

  it("can be repeated, and then overwrites nothing that changed in the meantime", async () => {
    const { timeZoneModel } = admin();
    await ended(timeZoneModel.fetch());
    home.world.staging.add("/locale/SetTimeSettings", { cut: "request", times: 9 });
    expect(await outcomeOf(timeZoneModel.save("timeZoneID", "PST8"))).toBe("lost");
    home.world.staging.clear();
    const { autoAdjustForDST } = home.settings().clock;
    // Flips the other value on the router behind the model's back. The repeated save must send the
    // typed time zone together with this newer value, not the one read earlier.
    home.settings().clock.autoAdjustForDST = !autoAdjustForDST;
    await outcomeOf(timeZoneModel.save());
    expect(lastRequest("/locale/SetTimeSettings")).toEqual({
      timeZoneID: "PST8",
      autoAdjustForDST: !autoAdjustForDST,
    });
  });
});

describe("the internet connection", () => {
  const pppoe = { username: "harbour", password: "line-secret", behavior: "KeepAlive" as const };

  it("keeps the settings of a type that is switched away and back", async () => {
    home.settings().wan = { wanType: "PPPoE", mtu: 0, pppoeSettings: pppoe };
    const { WanSettings } = internet();
    await ended(WanSettings.fetch());
    // Passes through three other types and ends on the first. The PPPoE record must survive
    // although none of the types between uses it.
    for (const type of ["DHCP", "Static", "PPTP", "PPPoE"] as const) WanSettings.set("wanType", type);
    expect(WanSettings.get("pppoeSettings")).toMatchObject(pppoe);
  });

  // Gives the type, the record its rules belong to, and their number. PPTP and L2TP share one
  // record. DHCP has none, so its count of 0 carries the test and the prefix check passes on an
  // empty list.
  it.each([
    ["DHCP", undefined, 0],
    ["Static", "staticSettings", 6],
    ["PPPoE", "pppoeSettings", 4],
    ["PPTP", "tpSettings", 5],
    ["L2TP", "tpSettings", 5],
    ["WirelessBridge", "bridgeSettings", 4],
  ] as const)("%s has rules for its own settings only", async (type, record, count) => {
    const { WanSettings } = internet();
    await ended(WanSettings.fetch());
    // Visits other types first, so that rules left over from them would show up in the count.
    for (const other of ["PPTP", "Static", "PPPoE"] as const) WanSettings.set("wanType", other);
    WanSettings.set("wanType", type);
    const ruled = Object.keys(WanSettings.validation).filter((path) => path.includes("Settings."));
    // The tagging rules also match "Settings." but do not belong to a connection type, so they are
    // taken out before counting.
    const own = ruled.filter((path) => !path.startsWith("wanTaggingSettings"));
    expect(own).toHaveLength(count);
    expect(own.every((path) => path.startsWith(`${record}.`))).toBe(true);
  });

  it("writes the type with its own settings, without what is empty", async () => {
    const { WanSettings } = internet();
    await ended(WanSettings.fetch());
    WanSettings.set("wanType", "PPPoE");
    // Form values are text: the empty service name must vanish from the write, and "15" must
    // become the number 15.
    WanSettings.set("pppoeSettings", { ...pppoe, serviceName: "", maxIdleMinutes: "15" });
    expect(WanSettings.getData()).toEqual({
      wanType: "PPPoE",
      mtu: 0,
      pppoeSettings: { ...pppoe, maxIdleMinutes: 15 },
      wanTaggingSettings: { isEnabled: false },
    });
  });

  it("takes the VLAN limits of the router", async () => {
    const { WanSettings } = internet();
    WanSettings.set("wanTaggingSettings", { isEnabled: false, vlanLowerLimit: 10, vlanUpperLimit: 20 });
    WanSettings.set("wanType", "PPPoE");
    const path = "wanTaggingSettings.vlanTaggingSettings.vlanID";
    // `preValidate` returns the message, or an empty string for a valid value. With limits 10 and
    // 20, "9" is just below the range and "20" is still inside, so the upper limit is inclusive.
    expect(WanSettings.preValidate(path, "9")).toBe("Enter a number from 10 to 20.");
    expect(WanSettings.preValidate(path, "20")).toBe("");
  });

  it("sends a cloned MAC address only while cloning is on, and requires it then", async () => {
    const { macSettings } = internet();
    macSettings.set({ isMACAddressCloneEnabled: true, macAddress: "70:B3:D5:00:00:01" });
    // Switching off hides the address from what is written but the model remembers it, so
    // switching on again brings it back. A loaded record with cloning off is trimmed in the same
    // way.
    macSettings.set("isMACAddressCloneEnabled", false);
    expect(macSettings.toJSON()).toEqual({ isMACAddressCloneEnabled: false });
    macSettings.set("isMACAddressCloneEnabled", true);
    expect(macSettings.get("macAddress")).toBe("70:B3:D5:00:00:01");
    expect(macSettings.preValidate("macAddress", "")).not.toBe("");
    macSettings.load({ isMACAddressCloneEnabled: false, macAddress: "70:B3:D5:00:00:01" });
    expect(macSettings.toJSON()).toEqual({ isMACAddressCloneEnabled: false });
  });

  it("takes the MAC address that another phone has cloned, not the one from before", async () => {
    const { macSettings } = internet();
    const clone = (macAddress: string) => ({ isMACAddressCloneEnabled: true, macAddress });
    macSettings.load(clone("70:B3:D5:00:00:01"));
    // After this load the first address is only remembered. The draft is made in that state, so
    // its rebase must prefer the address newly loaded into the source over the remembered one.
    macSettings.load({ isMACAddressCloneEnabled: false });
    const draft = macSettings.draft();
    macSettings.load(clone("70:B3:D5:00:00:02"));
    draft.rebase();
    for (const model of [macSettings, draft]) expect(model.toJSON()).toEqual(clone("70:B3:D5:00:00:02"));
  });
});

it("a bridge is told to the app when the connection becomes one", async () => {
  const { connectionTypeModel } = admin();
  const told: string[] = [];
  for (const name of ["bridgeModeEnabled", "bridgeModeDisabled"] as const) {
    home.sandbox.globalEvent.on(name, () => told.push(name));
  }
  await ended(home.startUp.fetch());
  // The second read finds the same connection type and must not tell the app again, hence a single
  // "bridgeModeDisabled" below.
  await ended(home.startUp.fetch());
  connectionTypeModel.set("detectedWANType", "WirelessRepeater");
  expect(told).toEqual(["bridgeModeDisabled", "bridgeModeEnabled"]);
});

it("the admin password check tells the attempts that are left", async () => {
  const { checkAdminPasswordModel: check } = home.sandbox.sharedModels.core!;
  check.set("adminPassword", "wrong");
  // Catches the rejection as a value, because both the failure's kind of error and its output are
  // examined.
  const refusal = await ended(check.fetch()).catch((failure) => failure);
  expect(check.isErrorWithCountDownTimer(refusal)).toBe(true);
  expect(refusal.output.attemptsRemaining).toBe(4);
  expect(check.get("validPassword")).toBe(false);
  await vi.advanceTimersByTimeAsync(600_000);
  check.set("adminPassword", "Harbour-2026!");
  await ended(check.fetch());
  expect(check.get("validPassword")).toBe(true);
  expect(check.isPasswordComplex()).toBe(true);
});

// Hours are rounded up, so the user is not told to come back too early: 25.5 becomes 26, half an
// hour becomes 1, and an exact 24 stays.
it.each([
  [25.5, 26],
  [24, 24],
  [0.5, 1],
])("a lock-out of %s hours says %s", async (hours, told) => {
  const { Failure } = await import("../../vrex-js/failure");
  const { resetCodeModel } = home.sandbox.sharedModels.core!;
  const now = new Date("2026-10-02T10:00:00Z");
  // The model's own time is set, so the remaining hours are counted from a fixed moment. For 0.5
  // hours the end is 10:30, written with "+0000" in place of ".000Z".
  resetCodeModel.set("currentTime", now);
  const end = new Date(now.getTime() + hours * 3_600_000).toISOString().replace(".000Z", "+0000");
  resetCodeModel.emit(
    "errorPin",
    new Failure("refused", {
      result: "ErrorConsecutiveInvalidResetCodeEntered",
      output: { lockoutExpirationTime: end },
    }),
  );
  const entry = resetCodeModel.errorHandlerConfig["ErrorConsecutiveInvalidResetCodeEntered"];
  expect(entry?.replacements).toEqual({ numberOfHours: told });
});

// Without an expiry time, or with one long past, no sensible number of hours exists, so the
// message must do without it.
it.each([
  ["ErrorInvalidResetCode", {}, "Hmm, that didn't work."],
  ["ErrorConsecutiveInvalidResetCodeEntered", {}, "You've run out of tries for now."],
  // A router that doesn't know the time yet
  [
    "ErrorConsecutiveInvalidResetCodeEntered",
    { lockoutExpirationTime: "2018-01-01T05:00:00+0000" },
    "You've run out of tries for now.",
  ],
])(
  "a router that refuses a recovery key without useful numbers is quoted without any: %s %j",
  (result, output, message) => {
    const { resetCodeModel } = home.sandbox.sharedModels.core!;
    resetCodeModel.handleFailure({ result, output });
    expect(resetCodeModel.errorHandlerConfig[result]).toMatchObject({ message });
  },
);

it("a new region puts the radios back to automatic", async () => {
  const { radioCollection } = home.sandbox.sharedModels.wireless!;
  await ended(radioCollection.fetch());
  await ended(admin().powerTableModel.fetch());
  radioCollection.at(1)?.set("settings.channel", "44");
  // Undoing the region must leave the radios alone; the reset to "0", which is automatic, belongs
  // to a successful save of a new country.
  admin().powerTableModel.undo();
  expect(radioCollection.at(1)?.get("settings.channel")).toBe("44");
  await ended(admin().powerTableModel.save("country", "CAN"));
  expect(radioCollection.at(1)?.get("settings.channel")).toBe("0");
});

it("`getStatus` reads past a model's own `fetch`", async () => {
  const { lanSettingsModel } = admin();
  // Makes the model's own `fetch` fail, so the test passes only if `getStatus` takes another way.
  // Called on a draft, it still brings the values into the source.
  vi.spyOn(lanSettingsModel, "fetch").mockRejectedValue(new Error("the model's own"));
  await ended(lanSettingsModel.draft().getStatus());
  expect(lanSettingsModel.get("dhcpSettings.leaseMinutes")).toBe("1440");
});
