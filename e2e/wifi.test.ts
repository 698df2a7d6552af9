import { afterEach, describe, expect, test, vi } from "vitest";
import { World } from "../simulator/world";
import { type Person, person } from "./person";

let owner: Person;
afterEach(() => owner.leave());

/** The owner has signed in on this phone before. */
async function comeHome(arrange: (world: World) => void = () => {}): Promise<void> {
  const world = new World();
  arrange(world);
  const credentials = { loginType: "local", adminPassword: "Harbour-2026!", serialNumber: "47A1C0003001" };
  world.phone.secrets.set("usercredentials", JSON.stringify(credentials));
  owner = await person({ world });
  await owner.page.locator(".homescreen.live").waitFor();
  await owner.page.clock.install();
}

const field = (name: string) => owner.page.getByRole("textbox", { name });
const guestNetwork = () => owner.world.router.settings.guestNetwork;

async function type(label: string, text: string): Promise<void> {
  await owner.tap(new RegExp(`^${label}`));
  await field(label).fill(text);
}

async function openGuestAccess(): Promise<void> {
  await owner.tap("Menu");
  await owner.tap("Guest Access");
  await owner.sees("Wi-Fi Password");
}

/** The router's Wi-Fi is gone, and so many seconds go by for the phone. */
async function pass(seconds: number): Promise<void> {
  await vi.waitFor(() => expect(owner.world.router.networks).toEqual([]), 5000);
  for (let passed = 0; passed < seconds; passed += 1) await owner.page.clock.runFor(1000);
}

describe("a network for guests", () => {
  test("from the first tap to the router and back", async () => {
    await comeHome(({ router }) => {
      router.timing.wifi = 3000;
    });
    await openGuestAccess();
    await owner.page.getByRole("switch", { name: "Guest Access" }).tap();
    await type("Wi-Fi Name", "Sea & <b>breeze</b>");
    await owner.checkAccess();
    await owner.tap("Save");
    await owner.sees("Configuring Guest Access...");
    await owner.checkAccess();
    await vi.waitFor(() => expect(owner.world.phone.network).toBeUndefined(), 5000);
    await owner.sees("Saved.");
    await owner.checkAccess();

    expect(owner.world.phone.wifi).toBe("Harbour Home");
    expect(guestNetwork()).toMatchObject({
      isGuestNetworkEnabled: true,
      radios: Array(2).fill({ guestSSID: "Sea & <b>breeze</b>", guestWPAPassphrase: "welcome-aboard" }),
    });
    await owner.tap("Back");
    await owner.sees("Sea & <b>breeze</b>");
    expect(owner.errors).toEqual([]);
  });

  test("needs a password of its own first", async () => {
    await comeHome(({ router }) => {
      router.timing.wifi = 3000;
      for (const radio of router.settings.guestNetwork.radios) radio.guestWPAPassphrase = "LetUsJoin";
    });
    // The switch on the dashboard leads there.
    await owner.page.getByRole("switch", { name: "Guest Access" }).tap();
    await owner.sees("Wi-Fi Password");
    await owner.page.getByRole("switch", { name: "Guest Access" }).tap();
    await owner.tap("Save");
    await field("Wi-Fi Password").waitFor();
    expect(guestNetwork().isGuestNetworkEnabled).toBe(false);
    await field("Wi-Fi Password").fill("row-away-2026");
    await owner.tap("Save");
    await owner.sees("Saved.");
    expect(guestNetwork()).toMatchObject({
      isGuestNetworkEnabled: true,
      radios: Array(2).fill({ guestWPAPassphrase: "row-away-2026" }),
    });
  });

  test.each([
    ["takes 50 seconds", 50, "Saved."],
    ["never comes back", 120, "Saved."],
  ])("with a router that %s", async (_, seconds, outcome) => {
    await comeHome(({ router }) => {
      router.timing.wifi = Number.POSITIVE_INFINITY;
    });
    await openGuestAccess();
    await type("Wi-Fi Name", "Sea breeze");
    await owner.tap("Save");
    await pass(20);
    await owner.sees("Restarting your Wi-Fi...");
    await pass(seconds - 20);
    if (seconds === 50) owner.world.router.comeBack();
    await owner.page.getByText(outcome).waitFor();
    expect(guestNetwork().radios[0]?.guestSSID).toBe("Sea breeze");
  });

  test("with a router that refuses", async () => {
    await comeHome(({ staging }) => {
      staging.add("/guestnetwork/SetGuestNetworkSettings", { result: "ErrorInvalidGuestSSID" });
    });
    await openGuestAccess();
    await type("Wi-Fi Name", "Sea breeze");
    await owner.tap("Save");
    await owner.sees("Your data has not been saved. Please try again.");
    await owner.checkAccess();
    expect(guestNetwork().radios[0]?.guestSSID).toBe("Harbour Guest");
    expect(await owner.page.getByText("Sea breeze").or(field("Wi-Fi Name")).count()).toBeGreaterThan(0);
  });

  test("is turned on from the dashboard, and shared", async () => {
    await comeHome(({ router }) => {
      router.timing.wifi = 3000;
    });
    const toggle = owner.page.getByRole("switch", { name: "Guest Access" });
    await toggle.tap();
    await owner.sees("Configuring Guest Access...");
    await owner.sees("Harbour Guest");
    expect(await toggle.isChecked()).toBe(true);
    expect(guestNetwork().isGuestNetworkEnabled).toBe(true);
    await owner.checkAccess();
    await owner.tap("Share Harbour Guest");
    await owner.sees("welcome-aboard");
    await owner.checkAccess();
  });
});

test("a new name and password of the Wi-Fi reach the router, and the phone follows", async () => {
  await comeHome(({ router }) => {
    router.timing.wifi = 3000;
  });
  await owner.tap(/^Wi-Fi/);
  await type("Wi-Fi Name", "Sea breeze");
  await type("Wi-Fi Password", "row-away-2026");
  await owner.tap("Save");
  await owner.sees(/You will have to reconnect each device/);
  await owner.tap("Continue");
  await owner.sees("Restarting your Wi-Fi...");
  await pass(2);
  // The phone waits until the router has had its time, and then joins with the new password.
  await vi.waitFor(() => expect(owner.world.router.networks).not.toEqual([]), 5000);
  for (let passed = 0; passed < 25; passed += 1) await owner.page.clock.runFor(1000);
  await owner.sees("Saved");
  expect(owner.world.phone.wifi).toBe("Sea breeze");
  const settings = owner.world.router.settings.radios.radios.map((radio) => radio.settings);
  expect(settings).toMatchObject(
    Array(2).fill({ ssid: "Sea breeze", wpaPersonalSettings: { passphrase: "row-away-2026" } }),
  );
  await owner.checkAccess();
});
