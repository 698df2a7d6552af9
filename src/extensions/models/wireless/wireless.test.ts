/*
 * Drives the wireless models against a simulated router and checks what reaches it, what the
 * models hold afterwards and what is announced. A test calls `wifi` first: that signs in, puts the
 * session in `home`, which the helpers share, and reads the radios. The tests then edit models,
 * save or fetch, and compare with the router's own settings or its request log. Edits made
 * straight in `home.settings()` stand for changes that the app has not heard of until its next
 * read.
 */
import { describe, expect, it, vi } from "vitest";
import type { SceneName } from "../../../../simulator/scenes";
import { ended } from "../../../../testing/ended";
import { type SignedInModels, signedInModels } from "../../../../testing/signedInModels";

/**
 * Replaced by each `wifi()` call. `requests` and the tests read it when they run, so nothing here
 * may touch it before `wifi` has finished.
 */
let home: SignedInModels;

const setRadios = "/wirelessap/SetRadioSettings";
/** The requests of one action, as the router got them */
const requests = (action: string) =>
  home.world.log.entries.filter(({ what }) => what === action).map(({ detail }) => detail);

/**
 * The radios have to be read before `radio()` looks them up: the non-null assertion would hide an
 * empty collection, and the tests would only fail later, on the first use of `low` or `high`.
 */
async function wifi(scene?: SceneName) {
  home = await signedInModels(scene);
  const wireless = await import(".");
  const guest = await import("../guestNetwork");
  const { vrexOverrides } = await import("../../vrexOverrides");
  vrexOverrides.initialize({ sandbox: home.sandbox });
  await ended(wireless.radioCollection.fetch());
  const radio = (id: string) => wireless.radioCollection.get(id)!;
  return { ...wireless, ...guest, low: radio("RADIO_2.4GHz"), high: radio("RADIO_5GHz") };
}

/**
 * Turns either ending into one word to compare. A rejection gives the router's result where there
 * is one, otherwise the kind of failure; a fulfilled request counts as "saved" whatever its answer
 * holds.
 */
const outcomeOf = (request: Promise<unknown>) =>
  ended(request).then(
    () => "saved",
    ({ kind, result }) => result ?? kind,
  );

describe("saving the radios of a mesh", () => {
  it("gives all the network of the first, and leaves each its own channel", async () => {
    const { radioCollection, low, high } = await wifi();
    // Turns `doSplitRadios` off for this mesh, so that `leaderOf` names the 2.4 GHz radio as
    // leader of the 5 GHz one. With the initial value of true, and no band steering, each radio
    // would keep its own network.
    radioCollection.setDoSplitNodesRadios();
    // Name and password are edited on the first radio alone. The second gets them only when the
    // request is built, while its channel stays, because `channel` is among the settings that
    // `getCleanModel` leaves out.
    low.set("settings.wpaPersonalSettings.passphrase", "row-away-2026");
    low.set("settings.ssid", "Harbour Home 2");
    high.set("settings.channel", "36");
    const announced = vi.fn();
    home.sandbox.globalEvent.on("radioInfo", announced);
    // The phone knows the new network no more than any other device.
    expect(await outcomeOf(radioCollection.save())).toBe("failed_to_reconnect_to_router");

    // Read from the router and not from the models, so this shows what was really written.
    const settings = home.settings().radios.radios.map(({ settings }) => settings);
    expect(settings.map(({ ssid }) => ssid)).toEqual(["Harbour Home 2", "Harbour Home 2"]);
    expect(settings.map(({ wpaPersonalSettings }) => wpaPersonalSettings)).toEqual(
      Array(2).fill({ passphrase: "row-away-2026" }),
    );
    // The edit was the text "36"; `fixDataType` makes it a number on the way out.
    expect(settings.map(({ channel }) => channel)).toEqual([0, 36]);
    // `save` announces the new network before it writes. A second event would mean that
    // `#keepName` had put the old name back, which must not happen when the phone merely lost its
    // connection through the change.
    expect(announced).toHaveBeenCalledTimes(1);
    expect(announced.mock.calls[0]?.[0].radios[1].settings.channel).toBe(36);
  });

  it("sends what the router knows, and nothing that only the app keeps with a radio", async () => {
    const { radioCollection, guestNetworksCollection, low } = await wifi();
    // Loading the guest network also hangs its data on the main radios, under `guestnetwork`. The
    // next checks show that this does not count as an edit.
    await ended(guestNetworksCollection.init());
    expect(low.getAt("guestnetwork.radios.0.guestSSID")).toBe("Harbour Guest");
    expect(low.isUntouched).toBe(true);
    expect(low.hasChanged()).toBe(false);
    low.set("settings.broadcastSSID", false);
    expect(await outcomeOf(radioCollection.save())).toBe("saved");
    const [request] = requests(setRadios) as [{ radios: object[] }];
    // The whole list of keys is compared, so any further field of a radio fails here, even the
    // band, which the collection itself needs to find leaders.
    expect(request.radios.map((radio) => Object.keys(radio))).toEqual(Array(2).fill(["radioID", "settings"]));
    expect(JSON.stringify(request)).not.toMatch(/guest/i);
  });

  it("lays the edit of a list from an earlier run over what the router has now", async () => {
    const { radioCollection, low, high } = await wifi();
    const kept = home.vrex.cache.data["/wirelessap/GetRadioInfo"]!;
    // Without its time the kept answer counts as one from an earlier run: `fetch` fills the radios
    // from it, but `isRead` stays false.
    delete kept.keptAt;
    home.vrex.setOptions({ appCaching: "useCache" });
    await ended(radioCollection.fetch());
    expect(radioCollection.isRead).toBe(false);
    // Somebody else has changed the password since.
    for (const radio of home.settings().radios.radios) {
      radio.settings.wpaPersonalSettings = { passphrase: "changed-elsewhere" };
    }
    // A draft has a source, so its `save` rereads that source first and then rebases. Only the
    // edited channel is laid over the fresh settings; a write from the old copy would bring back
    // the old password on both radios.
    const draft = radioCollection.draft();
    draft.get(low.id)?.set("settings.channel", "11");
    home.vrex.setOptions({ appCaching: false });
    await outcomeOf(draft.save());
    const [first, second] = home.settings().radios.radios;
    expect(first?.settings).toMatchObject({
      channel: 11,
      wpaPersonalSettings: { passphrase: "changed-elsewhere" },
    });
    expect(second?.settings.wpaPersonalSettings).toEqual({ passphrase: "changed-elsewhere" });
    // `high` belongs to the source and not to the draft, so the reread has brought the source up
    // to date as well.
    expect(high.getPassword()).toBe("changed-elsewhere");
  });

  it("that the router refuses keeps what was typed, and the old network for all who look for it", async () => {
    const { radioCollection, low } = await wifi();
    const { cloud } = await import("../../../vrex-js/cloud-rest");
    const renamed = vi.spyOn(cloud, "send").mockResolvedValue({});
    // Without a network id `renameInCloud` returns before it sends anything, and the spy would see
    // no calls.
    Object.assign(home.sandbox.connectivity, { getCredentials: () => ({ networkId: "7" }) });
    const names: string[] = [];
    home.sandbox.globalEvent.on("radioInfo", (info) => names.push(info.radios[0]!.settings.ssid));
    home.world.staging.add(setRadios, { result: "ErrorInvalidSSID" });
    const draft = radioCollection.draft();
    draft.get(low.id)?.set("settings.ssid", "Harbour Home 2");
    expect(await outcomeOf(draft.save())).toBe("ErrorInvalidSSID");
    expect(draft.get(low.id)?.get("settings.ssid")).toBe("Harbour Home 2");
    // The source takes over a draft's edits only once the router has accepted them, so the two
    // differ after a refusal.
    expect(low.get("settings.ssid")).toBe("Harbour Home");
    expect(home.world.router.networkName).toBe("Harbour Home");
    // The first name is announced before the write, the second by `#keepName` after the refusal.
    // The account goes through the same two names, since it is renamed ahead of the write too.
    expect(names).toEqual(["Harbour Home 2", "Harbour Home"]);
    const inAccount = renamed.mock.calls.map(([, , body]) => body);
    expect(inAccount).toEqual(names.map((friendlyName) => ({ network: { friendlyName } })));
  });
});

it("the radio to reconnect to is the phone's own, then the first that changed, and none without a change", async () => {
  const { radioCollection, low, high } = await wifi();
  expect(radioCollection.getRadioToReconnect()).toBeUndefined();
  low.set("settings.wpaPersonalSettings.passphrase", "row-away-2026");
  expect(radioCollection.didPasswordChanged()).toBe(true);
  // A new password with no new name makes every radio a candidate, so the first is taken, or the
  // phone's own if given: `high` qualifies below though only `low` was edited.
  expect(radioCollection.getRadioToReconnect()).toBe(low);
  expect(radioCollection.getRadioToReconnect(high)).toBe(high);
  high.set("settings.ssid", "Sea breeze");
  // Once a radio is renamed, only renamed ones count, and the password edit on `low` no longer
  // matters. The list is just `high`, so passing `low` finds no match and falls back to it.
  expect(radioCollection.getRadioToReconnect(low)).toBe(high);
});

describe("the security of a radio", () => {
  it("brings its own fields and rules, and the password comes back with its kind", async () => {
    const { low } = await wifi("plainRouter");
    const passphrase = "settings.wpaPersonalSettings.passphrase";
    low.set("settings.security", "WEP");
    expect(low.has("settings.wpaPersonalSettings")).toBe(false);
    expect(low.get("settings.wepSettings")).toEqual({ txKey: "1", encryption: "WEP-64" });
    // `preValidate` returns a message, empty when the value is fine. A WEP-64 key is 5 characters
    // or 10 hex digits, a WEP-128 key 13 or 26, so "12345" passes here and fails after the switch.
    expect(low.preValidate("settings.wepSettings.key1", "12")).not.toBe("");
    expect(low.preValidate("settings.wepSettings.key1", "12345")).toBe("");
    low.set("settings.wepSettings.encryption", "WEP-128");
    expect(low.preValidate("settings.wepSettings.key1", "12345")).not.toBe("");

    low.set("settings.security", "WPA2/WPA3-Mixed-Personal");
    // The WPA fields were removed with the change to WEP, yet the password is back without being
    // typed again.
    expect(low.getAt(passphrase)).toBe("sail-away-2026");
    expect(low.preValidate(passphrase, "short")).not.toBe("");
    expect(low.has("settings.wepSettings")).toBe(false);
    low.set("settings.security", "Multiple");
    expect(low.getAt(passphrase)).toBe("sail-away-2026");
    low.set("settings.security", "Enhanced-Open+None");
    expect(low.has("settings.wpaPersonalSettings")).toBe(false);
    expect(low.isValid()).toBe(true);
  });

  it("makes the four WEP keys of a passphrase as every other device does", async () => {
    const { low } = await wifi("plainRouter");
    await import("../../../corvex-lib/corvex-util/wepKeys");
    const keys = () => [1, 2, 3, 4].map((key) => low.getAt(`settings.wepSettings.key${key}`));
    low.set("settings.security", "WEP");
    low.set("wepPassphrase", "harbour");
    await ended(low.generateKeys());
    // WEP-64 yields four different keys of 10 hex digits, 40 bits each. WEP-128 yields one key of
    // 26 digits, 104 bits, which is repeated in all four places, hence the set of size 1 below.
    expect(new Set(keys()).size).toBe(4);
    expect(keys().every((key) => /^[\dA-F]{10}$/.test(String(key)))).toBe(true);
    low.set("settings.wepSettings.encryption", "WEP-128");
    await ended(low.generateKeys());
    expect(keys()[0]).toMatch(/^[\dA-F]{26}$/);
    expect(new Set(keys()).size).toBe(1);
  });
});

it("a radio is called by its band, where it has a network of its own", async () => {
  const { radioCollection, low, high } = await wifi();
  expect(high.getRadioString()).toBe("5 GHz band");
  radioCollection.defaults = { bandSteeringMode: "Basic", isBandSteeringEnabled: true };
  // With steering, a secondary 5 GHz radio would follow the 5 GHz one, whose label therefore names
  // both bands. Under "TriBand", or on a mesh that is not split, the 5 GHz radio follows the 2.4
  // GHz one and its label is empty.
  expect([low.getRadioString(), high.getRadioString()]).toEqual(["2.4 GHz band", "5 GHz₁ + 5 GHz₂ bands"]);
  radioCollection.defaults = { bandSteeringMode: "TriBand" };
  expect(high.getRadioString()).toBe("");
  radioCollection.defaults = {};
  radioCollection.setDoSplitNodesRadios();
  expect(high.getRadioString()).toBe("");
});

describe("the guest network", () => {
  it("is saved and read back, with the radios of a mesh alike", async () => {
    const { guestNetworksModel, guestNetworksCollection, sharedSettings } = await wifi();
    await ended(guestNetworksCollection.init());
    const first = guestNetworksCollection.get("RADIO_2.4GHz")!;
    guestNetworksModel.set("isGuestNetworkEnabled", true);
    // Only the first radio gets the new name, yet the router must end up with it on both.
    first.set("guestSSID", "Harbour Friends");
    sharedSettings.setPassword("come-aboard");
    expect(await outcomeOf(guestNetworksModel.save())).toBe("saved");
    const radio = { isEnabled: true, broadcastGuestSSID: true, guestSSID: "Harbour Friends" };
    expect(home.settings().guestNetwork).toMatchObject({
      isGuestNetworkEnabled: true,
      radios: Array(2).fill({ ...radio, guestWPAPassphrase: "come-aboard" }),
    });
    const request = requests("/guestnetwork/SetGuestNetworkSettings")[0];
    expect(Object.keys(request as object)).toEqual(["isGuestNetworkEnabled", "radios"]);
    await ended(guestNetworksCollection.init());
    expect(first.get("canEnableRadio")).toBe(true);
    expect(guestNetworksModel.getOriginalStatePassword()).toBe("come-aboard");
  });

  it("of a captive portal has a guest limit, a number on the wire", async () => {
    const { guestNetworksModel, guestNetworksCollection, sharedSettings } = await wifi("plainRouter");
    const { guestNetwork } = home.settings();
    const { guestWPAPassphrase: _none, ...radio } = guestNetwork.radios[0]!;
    // Changes the router's settings in place before `init` reads them: one radio, with
    // `guestPassword` instead of a WPA passphrase. The password set later has six characters, too
    // few for WPA, and is still saved.
    Object.assign(guestNetwork, {
      radios: [{ ...radio, guestPassword: "LetUsJoin" }],
      ...{ maxSimultaneousGuests: 5, maxSimultaneousGuestsValues: [5, 10, 20] },
    });
    await ended(guestNetworksCollection.init());
    // The only radio stands for the whole network.
    expect(guestNetworksCollection.at(0)?.get("isEnabled")).toBe(false);
    expect(guestNetworksModel.isDefaultPassword()).toBe(true);
    expect(sharedSettings.has("guestWPAPassphrase")).toBe(false);
    sharedSettings.setPassword("aboard");
    expect(guestNetworksModel.isDefaultPassword()).toBe(false);
    sharedSettings.setAt("maxSimultaneousGuests", "20");
    expect(await outcomeOf(guestNetworksModel.save())).toBe("saved");
    expect(home.settings().guestNetwork).toMatchObject({
      maxSimultaneousGuests: 20,
      radios: [{ guestPassword: "aboard" }],
    });
  });

  it("may not be called like the home's own, nor the other way round", async () => {
    const { guestNetworksCollection, low } = await wifi();
    await ended(guestNetworksCollection.init());
    const guest = guestNetworksCollection.at(0)!;
    expect(guest.preValidate("guestSSID", "Harbour Home")).not.toBe("");
    expect(guest.preValidate("guestSSID", "Harbour Friends")).toBe("");
    expect(low.preValidate("settings.ssid", "Harbour Guest")).not.toBe("");
    // 17 characters, but 34 bytes in UTF-8, and an SSID may have no more than 32 bytes.
    expect(low.preValidate("settings.ssid", "ä".repeat(17))).not.toBe("");
  });

  it("goes off with its main radio, on the screen", async () => {
    const { guestNetworksModel, guestNetworksCollection, high } = await wifi("plainRouter");
    await ended(guestNetworksCollection.init());
    // This edit is never saved. The guest radio on 5 GHz goes off all the same, while the one on
    // 2.4 GHz stays on.
    high.set("settings.isEnabled", false);
    await outcomeOf(guestNetworksModel.save());
    expect(guestNetworksCollection.map((radio) => radio.get("isEnabled"))).toEqual([true, false]);
  });
});

describe("WPS", () => {
  it("is not asked for where another setting rules it out", async () => {
    const { wps, macFilterModel, low, high } = await wifi();
    await ended(wps.fetch());
    expect(wps.unavailableReasons).toEqual([]);
    low.set("settings.isEnabled", false);
    await ended(wps.fetch());
    // One radio switched off does not rule WPS out while the other can still serve it. It is
    // listed as a reason only further down, once WPS is unavailable as a whole.
    expect(wps.get("enabled")).toBe(true);

    // Emptied so that `home.asked()` covers just the last fetch, which must answer from the
    // unsaved edits without a request.
    home.world.log.clear();
    macFilterModel.set("macFilterMode", "Deny");
    high.set("settings.security", "WPA3-Personal");
    await ended(wps.fetch());
    expect(wps.get("enabled")).toBe(false);
    expect(home.asked()).toEqual([]);
    expect(wps.unavailableReasons).toEqual([
      "CVX-MAC_FILTER_ENABLED",
      "CVX-RADIO_2.4GHz_DISABLED",
      "CVX-RADIO_5GHz_INVALID_SECURITY-WPA3-Personal",
    ]);
  });
});

it("a MAC filter takes effect with a restart of the Wi-Fi, also when the router does not say so", async () => {
  const { macFilterModel } = await wifi();
  await ended(macFilterModel.fetch());
  const started = vi.fn();
  home.vrex.setOptions({ uiInterruptionStarted: started });
  macFilterModel.set({ macFilterMode: "Deny", macAddresses: ["02:5E:A1:00:00:99"] });
  expect(await outcomeOf(macFilterModel.save())).toBe("saved");
  expect(started).toHaveBeenCalledWith(["WirelessInterruption"]);
  expect(home.settings().macFilter.macAddresses).toEqual(["02:5E:A1:00:00:99"]);
  expect(macFilterModel.isMacOnList("02:5e:a1:00:00:99")).toBe(true);
  // The restart is added where the router names no side effect; an answer that names one, as
  // below, passes unchanged.
  expect(macFilterModel.overrideVrexResult({ result: "OK" }).sideEffects).toEqual(["WirelessInterruption"]);
  const told = { result: "OK", sideEffects: ["DeviceRestart" as const] };
  expect(macFilterModel.overrideVrexResult(told)).toEqual(told);
});

describe("the Wi-Fi schedule", () => {
  it("tells its next event with every change, by the router's clock", async () => {
    const { scheduler } = await wifi("everyService");
    await expect(scheduler.getNextSchedulerEvent()).rejects.toMatchObject({ kind: "missing", error: "off" });
    const told = vi.fn();
    scheduler.on("scheduleUpdate", told);
    const settings = home.settings().scheduler;
    settings.isWirelessSchedulerEnabled = true;
    for (const day of Object.keys(settings.wirelessSchedule)) {
      // A day is 48 half hours, and 1 means that the Wi-Fi may be on. 46 ones and two zeros block
      // the last hour, from 11 pm to midnight.
      settings.wirelessSchedule[day as "sunday"] = `${"1".repeat(46)}00`;
    }
    await ended(scheduler.fetch());
    // The "change" handler does not wait for `getNextSchedulerEvent`, which first asks for the
    // router's time, so the event comes some time after `fetch` has ended.
    await vi.advanceTimersByTimeAsync(500);
    expect(told).toHaveBeenCalledTimes(1);
    expect(told.mock.calls[0]?.[0]).toMatchObject({
      isCurrentlyBlocked: false,
      startBlock: { hourText: "11:00 pm" },
      endBlock: { hourText: "12:00 am" },
    });
  });
});
