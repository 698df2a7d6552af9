/*
 * Plays a person who taps and types through the app, and checks the outcome against the simulated
 * router and phone. A test first awaits `person()` and stores the result in `owner`; the helpers
 * act on whoever is there, so they work only after that. Expectations read the router's settings
 * straight from `owner.world`, which tells a change that arrived from one that only the screen
 * shows. During a save the router can have no networks at all, and `wifiDown` waits for that
 * moment.
 */
import { describe, expect, test } from "vitest";
import { type Person, person } from "./person";

let owner: Person;

/**
 * A function, because `owner` is unset when the module loads, and a call after a save must read
 * the settings of that moment.
 */
const guestNetwork = () => owner.world.router.settings.guestNetwork;

/**
 * Starts from a screen with the menu, so the person must be signed in. Looking for a text of each
 * new screen before going on keeps the next tap from landing on the old one.
 */
async function openGuestAccess(): Promise<void> {
  await owner.tap("Menu");
  await owner.sees("Skylane Tools");
  await owner.tap("Guest Access");
  await owner.sees("Wi-Fi Password");
}

/** The router has taken the new settings, and its Wi-Fi goes down. */
const wifiDown = () => owner.until(() => owner.world.router.networks.length === 0);

describe("a network for guests", () => {
  test("from the first tap to the router and back", async () => {
    owner = await person();
    // Else the save cuts off the dashboard's look for new firmware, which logs that.
    owner.world.router.timing.updateCheck = 0;
    await owner.tap("Log in");
    await owner.tap(/Use router password/);
    await owner.type("Enter router password", "Harbour-2026!");
    await owner.tap("Log in");
    await owner.until("Harbour Home is Online");
    await openGuestAccess();
    await owner.toggle("Guest Access");
    // The name holds markup characters, which must come through unchanged in the field, in the
    // router and on the dashboard.
    await owner.type("Wi-Fi Name", "Sea & <b>breeze</b>");
    await owner.checkAccess();
    await owner.tap("Save");
    await owner.sees("Configuring Guest Access...");
    await wifiDown();
    await owner.checkAccess();
    await owner.until("Saved.");
    await owner.checkAccess();
    // The message goes with this tap, and must not take it from the field below.
    await owner.tap("Wi-Fi Name");
    expect(await owner.valueIn("Wi-Fi Name")).toBe("Sea & <b>breeze</b>");

    // The networks were gone in between, so this shows that the phone is back on the home's own.
    expect(owner.world.phone.wifi).toBe("Harbour Home");
    // Both radios must carry the new name. The password was not typed in this test, so the save
    // has to keep the one that was there.
    expect(guestNetwork()).toMatchObject({
      isGuestNetworkEnabled: true,
      radios: Array(2).fill({ guestSSID: "Sea & <b>breeze</b>", guestWPAPassphrase: "welcome-aboard" }),
    });
    await owner.tap("Back");
    await owner.sees("Sea & <b>breeze</b>");
    expect(owner.errors).toEqual([]);
  });

  test("needs a password of its own first", async () => {
    owner = await person({
      signedIn: "local",
      // The app treats this passphrase as none: it asks for a new one, and the field is still
      // empty after the first save.
      arrange({ router }) {
        for (const radio of router.settings.guestNetwork.radios) radio.guestWPAPassphrase = "LetUsJoin";
      },
    });
    // The switch on the dashboard leads there, and stays on.
    await owner.toggle("Guest Access");
    await owner.sees("Choose a password");
    await owner.checkAccess();
    await owner.tap("Save");
    expect(await owner.valueIn("Wi-Fi Password")).toBe("");
    // The switch is on in the app, but a save without a password must not turn the network on in
    // the router.
    expect(guestNetwork().isGuestNetworkEnabled).toBe(false);
    await owner.type("Wi-Fi Password", "row-away-2026");
    await owner.tap("Save");
    await owner.until("Saved.");
    expect(guestNetwork()).toMatchObject({
      isGuestNetworkEnabled: true,
      radios: Array(2).fill({ guestWPAPassphrase: "row-away-2026" }),
    });
  });

  // The fate is both the title and the condition further down, so a new wording has to change in
  // both places.
  test.each(["takes 50 seconds", "never comes back"])("with a router that %s", async (fate) => {
    owner = await person({
      signedIn: "local",
      arrange({ router }) {
        // Left alone, the Wi-Fi does not return; `comeBack()` ends the outage.
        router.timing.wifi = Number.POSITIVE_INFINITY;
      },
    });
    await openGuestAccess();
    await owner.type("Wi-Fi Name", "Sea breeze");
    await owner.tap("Save");
    await wifiDown();
    await owner.until("Restarting your Wi-Fi...", 15);
    await owner.wait(40);
    // In the other case nothing brings the Wi-Fi back, and the app must still get to "Saved."
    if (fate === "takes 50 seconds") owner.world.router.comeBack();
    await owner.until("Saved.");
    expect(guestNetwork().radios[0]?.guestSSID).toBe("Sea breeze");
  });

  test("with a router that refuses", async () => {
    owner = await person({
      signedIn: "local",
      arrange({ staging }) {
        // This one path answers with an error, so the router keeps "Harbour Guest", while the
        // field keeps what was typed for another try.
        staging.add("/guestnetwork/SetGuestNetworkSettings", { result: "ErrorInvalidGuestSSID" });
      },
    });
    await openGuestAccess();
    await owner.type("Wi-Fi Name", "Sea breeze");
    await owner.tap("Save");
    await owner.sees("Your data has not been saved. Please try again.");
    await owner.sees(/^Your router does not accept this name/);
    expect(await owner.valueIn("Wi-Fi Name")).toBe("Sea breeze");
    await owner.checkAccess();
    expect(await owner.page.getByRole("dialog").count()).toBe(0);
    expect(guestNetwork().radios[0]?.guestSSID).toBe("Harbour Guest");
  });

  test("is turned on from the dashboard, and shared", async () => {
    owner = await person({ signedIn: "local" });
    await owner.toggle("Guest Access");
    await owner.sees("Configuring Guest Access...");
    await owner.until("Harbour Guest");
    expect(await owner.isOn("Guest Access")).toBe(true);
    expect(guestNetwork().isGuestNetworkEnabled).toBe(true);
    await owner.checkAccess();
    await owner.tap("Share Harbour Guest");
    await owner.sees("welcome-aboard");
    await owner.checkAccess();
  });
});

test("a new name and password of the Wi-Fi reach the router, and the phone follows", async () => {
  owner = await person({ signedIn: "local" });
  await owner.tap(/^Wi-Fi/);
  await owner.type("Wi-Fi Name", "Sea breeze");
  await owner.type("Wi-Fi Password", "row-away-2026");
  await owner.tap("Save");
  await owner.sees(/You will have to reconnect each device/);
  await owner.tap("Continue");
  await owner.sees("Restarting your Wi-Fi...");
  await wifiDown();
  // The phone gives the router its time, and then joins with the new password.
  await owner.until("Saved");
  expect(owner.world.phone.wifi).toBe("Sea breeze");
  // Here each radio keeps its values under `settings`; the guest network's radios have theirs
  // directly.
  const settings = owner.world.router.settings.radios.radios.map((radio) => radio.settings);
  expect(settings).toMatchObject(
    Array(2).fill({ ssid: "Sea breeze", wpaPersonalSettings: { passphrase: "row-away-2026" } }),
  );
  await owner.checkAccess();
});

test("a radio gets another channel, picked from those that go with its width", async () => {
  owner = await person({ signedIn: "local", scene: "plainRouter" });
  await owner.tap(/^Wi-Fi Network/);
  await owner.tap("Advanced Wi-Fi Settings");
  await owner.sees("Security Type");
  await owner.checkAccess();
  await owner.tap(/^Security Type/);
  await owner.sees("WPA3 Personal Only");
  await owner.checkAccess();
  await owner.tap("Back");
  await owner.tap(/^Channel Auto/);
  await owner.sees("Compatible Channels");
  await owner.checkAccess();
  // The label joins channel and frequency; the router gets the bare number 6.
  await owner.tap("6 - 2.437 GHz");
  await owner.sees("Cancel");
  await owner.tap("Save");
  await owner.until("Saved");
  expect(owner.world.router.settings.radios.radios[0]?.settings.channel).toBe(6);
  await owner.tap("Back");
  await owner.sees("Wi-Fi Settings");
  expect(owner.errors).toEqual([]);
});
