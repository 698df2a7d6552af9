import { expect, it } from "vitest";
import { orders } from "../../../../simulator/orders";
import type { SceneName } from "../../../../simulator/scenes";
import type { World } from "../../../../simulator/world";
import { settingsScreen } from "../../../../testing/settingsScreen";
import { type App, startApp } from "../../../../testing/startApp";

let app: App;

async function openTile(arrange: (world: World) => void = () => {}, scene?: SceneName) {
  app = await startApp({ signedIn: "local", arrange, ...(scene && { scene }) });
  await app.wait(5);
  return {
    control: () => app.all<HTMLInputElement>(".vantrel_guest_access .switch")[0],
    lines: () => app.texts(".vantrel_guest_access li .title"),
    turn: () => app.toggle("Guest Access"),
  };
}

const guestNetwork = () => app.world.router.settings.guestNetwork;

it("one tap turns the guest Wi-Fi on, and the spinner says what takes long", async () => {
  const { control, lines } = await openTile();
  app.world.router.timing.wifi = 20_000;
  expect(lines()).toEqual([]);
  for (const _tap of ["first", "second"]) control()?.click();
  await app.wait(0.5);
  expect(settingsScreen(app).spinner()).toContain("Configuring Guest Access...");
  // The switch has not waited for the router.
  expect([control()?.checked, lines()]).toEqual([true, ["Harbour Guest"]]);
  await app.wait(10);
  expect(settingsScreen(app).spinner()).toContain("Restarting your Wi-Fi...");
  await app.wait(20);
  expect(settingsScreen(app).spinner()).toBeUndefined();
  expect(guestNetwork().isGuestNetworkEnabled).toBe(true);
  expect(control()?.checked).toBe(true);
  expect(lines()).toEqual(["Harbour Guest"]);
  // The second tap came before the spinner, and is not taken.
  expect(app.asked().filter((action) => action === "/guestnetwork/SetGuestNetworkSettings")).toHaveLength(1);
});

it.each([false, true])(
  "one tap is enough before the sign-in with the account has ended (away: %s)",
  async (away) => {
    app = await startApp({ signedIn: "cloud", away });
    await app.wait(10);
    orders.answer(app.world, { action: "POST /authorization-service/oauth/v2/token", delay: 2000 });
    await app.restart();
    await app.toggle("Guest Access");
    await app.until(() => guestNetwork().isGuestNetworkEnabled, 20);
    await app.wait(30);
    expect(app.all("dialog")).toEqual([]);
    expect(app.credentials.loginType).toBe("cloud");
  },
);

const hasFactoryPassword = ({ router }: World) => {
  for (const radio of router.settings.guestNetwork.radios) radio.guestWPAPassphrase = "LetUsJoin";
};

it.each<{ scene?: SceneName; count: number }>([{ count: 2 }, { scene: "plainRouter", count: 1 }])(
  "with the password that every router leaves the factory with, the switch leads to the page, which turns it on: %j",
  async ({ scene, count }) => {
    const arrange = (world: World) => {
      hasFactoryPassword(world);
      world.router.settings.guestNetwork.radios.length = count;
    };
    const { control, turn } = await openTile(arrange, scene);
    await turn();
    expect(app.path).toBe("vantrel_guest_access");
    // The first drops the edit.
    for (const _key of ["first", "second"]) await app.back();
    expect(control()?.checked).toBe(false);
    expect(app.asked()).not.toContain("/guestnetwork/SetGuestNetworkSettings");

    await turn();
    await app.type(/password/i, "row-away-2026");
    await app.tap("Save");
    await app.until("Saved.");
    expect(guestNetwork()).toMatchObject({
      isGuestNetworkEnabled: true,
      radios: Array(count).fill({ isEnabled: true, guestWPAPassphrase: "row-away-2026" }),
    });
  },
);

it("the switch turns it off without another password than the factory's", async () => {
  const { turn } = await openTile((world) => {
    hasFactoryPassword(world);
    world.router.settings.guestNetwork.isGuestNetworkEnabled = true;
  });
  await turn();
  await app.until(() => !guestNetwork().isGuestNetworkEnabled);
  expect(guestNetwork().radios[0]?.guestWPAPassphrase).toBe("LetUsJoin");
});

it.each([
  [true, ["Off by schedule until 11:30 pm"]],
  [false, []],
])("tells until when the schedule keeps the guest Wi-Fi off, if it is on at all: %s", async (isOn, told) => {
  await openTile(({ router: { services, settings } }) => {
    services.switch("/wirelessscheduler/WirelessScheduler", true);
    settings.guestNetwork.isGuestNetworkEnabled = isOn;
    settings.scheduler.isWirelessSchedulerEnabled = true;
    for (const day of Object.keys(settings.scheduler.wirelessSchedule)) {
      settings.scheduler.wirelessSchedule[day as "monday"] = `${"0".repeat(47)}1`;
    }
  });
  expect(app.texts(".vantrel_guest_access .head .subtitle")).toEqual(told);
});

it("a single guest radio is turned on along with the network", async () => {
  const { lines, turn } = await openTile(({ router: { settings } }) => {
    settings.guestNetwork.radios.length = 1;
    settings.guestNetwork.radios[0]!.isEnabled = false;
  }, "plainRouter");
  await turn();
  await app.wait(20);
  expect(guestNetwork()).toMatchObject({ isGuestNetworkEnabled: true, radios: [{ isEnabled: true }] });
  expect(lines()).toEqual(["Harbour Guest"]);
});

it("a single guest radio that cannot be turned on has no switch", async () => {
  const { control } = await openTile(({ router: { settings } }) => {
    settings.guestNetwork.radios.length = 1;
    settings.guestNetwork.canEnableGuestNetwork = false;
  });
  await app.sees("Guest Access");
  expect(control()).toBeUndefined();
});
