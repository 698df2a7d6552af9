import { afterEach, describe, expect, test, vi } from "vitest";
import { scenes } from "../simulator/scenes";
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
  await live();
}

async function live(): Promise<void> {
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
  await owner.sees("Skylane Tools");
  await owner.tap("Guest Access");
  await owner.sees("Wi-Fi Password");
}

const guestSwitch = () =>
  owner.page.locator(".page:not([inert])").getByRole("switch", { name: "Guest Access" });

/** On the phone the seconds fly by until the text is there. */
async function waitFor(text: string, seconds = Number.POSITIVE_INFINITY): Promise<void> {
  const isThere = () => owner.page.getByText(text).first().isVisible();
  for (let passed = 0; !(await isThere()); passed++) {
    if (passed > seconds) throw new Error(`no "${text}" after ${seconds} seconds`);
    await owner.page.clock.runFor(1000);
    // The router answers in real time.
    await new Promise((resolve) => setTimeout(resolve, 50));
  }
}

/** The router has taken the new settings, and its Wi-Fi goes down. */
const wifiDown = () => vi.waitFor(() => expect(owner.world.router.networks).toEqual([]), 5000);
const wifiBack = () => vi.waitFor(() => expect(owner.world.router.networks).not.toEqual([]), 10_000);

describe("a network for guests", () => {
  test("from the first tap to the router and back", async () => {
    owner = await person();
    owner.world.router.timing.wifi = 3000;
    await owner.tap("Log in");
    await owner.tap(/Use router password/);
    const password = owner.page.getByPlaceholder("Enter router password").filter({ visible: true });
    await password.tap();
    await password.fill("Harbour-2026!");
    await owner.tap("Log in");
    await live();
    await openGuestAccess();
    await guestSwitch().tap();
    await type("Wi-Fi Name", "Sea & <b>breeze</b>");
    await owner.checkAccess();
    await owner.tap("Save");
    await owner.sees("Configuring Guest Access...");
    await wifiDown();
    await owner.checkAccess();
    await waitFor("Saved.", 60);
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
    await guestSwitch().tap();
    await owner.sees("Choose a password");
    await owner.checkAccess();
    await guestSwitch().tap();
    await owner.tap("Save");
    await field("Wi-Fi Password").waitFor();
    expect(guestNetwork().isGuestNetworkEnabled).toBe(false);
    await field("Wi-Fi Password").fill("row-away-2026");
    // Nobody types that fast: a second tap at once would count as the same.
    await owner.page.waitForTimeout(500);
    await owner.tap("Save");
    await waitFor("Saved.", 60);
    expect(guestNetwork()).toMatchObject({
      isGuestNetworkEnabled: true,
      radios: Array(2).fill({ guestWPAPassphrase: "row-away-2026" }),
    });
  });

  test.each(["takes 50 seconds", "never comes back"])("with a router that %s", async (fate) => {
    await comeHome(({ router }) => {
      router.timing.wifi = Number.POSITIVE_INFINITY;
    });
    await openGuestAccess();
    await type("Wi-Fi Name", "Sea breeze");
    await owner.tap("Save");
    await wifiDown();
    await waitFor("Restarting your Wi-Fi...", 15);
    await owner.page.clock.runFor(40_000);
    if (fate === "takes 50 seconds") owner.world.router.comeBack();
    await waitFor("Saved.", 60);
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
    await owner.sees(/^Your router does not accept this name/);
    expect(await field("Wi-Fi Name").inputValue()).toBe("Sea breeze");
    await owner.checkAccess();
    expect(await owner.page.getByRole("dialog").count()).toBe(0);
    expect(guestNetwork().radios[0]?.guestSSID).toBe("Harbour Guest");
  });

  test("is turned on from the dashboard, and shared", async () => {
    await comeHome(({ router }) => {
      router.timing.wifi = 3000;
    });
    await guestSwitch().tap();
    await owner.sees("Configuring Guest Access...");
    await owner.sees("Harbour Guest");
    expect(await guestSwitch().isChecked()).toBe(true);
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
  await wifiDown();
  await wifiBack();
  // The phone gives the router its time, and then joins with the new password.
  await waitFor("Saved", 60);
  expect(owner.world.phone.wifi).toBe("Sea breeze");
  const settings = owner.world.router.settings.radios.radios.map((radio) => radio.settings);
  expect(settings).toMatchObject(
    Array(2).fill({ ssid: "Sea breeze", wpaPersonalSettings: { passphrase: "row-away-2026" } }),
  );
  await owner.checkAccess();
});

test("a radio gets another channel, picked from those that go with its width", async () => {
  await comeHome((world) => {
    scenes.plainRouter(world);
    world.router.timing.wifi = 3000;
  });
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
  await owner.page.getByRole("radio", { name: "6 - 2.437 GHz" }).tap();
  await owner.sees("Cancel");
  await owner.tap("Save");
  await waitFor("Saved", 60);
  expect(owner.world.router.settings.radios.radios[0]?.settings.channel).toBe(6);
  await owner.tap("Back");
  await owner.sees("Wi-Fi Settings");
  expect(owner.errors).toEqual([]);
});
