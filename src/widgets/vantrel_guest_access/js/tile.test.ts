import { afterEach, expect, it, vi } from "vitest";
import type { SceneName } from "../../../../simulator/scenes";
import { ended } from "../../../../simulator/signedIn";
import { seen, signedInApp } from "../../../../simulator/signedInApp";
import type { StartedApp } from "../../../../simulator/startedApp";
import type { World } from "../../../../simulator/world";

vi.setConfig({ testTimeout: 30_000 });

let app: StartedApp;
afterEach(() => app.end());

async function openTile(arrange: (world: World) => void = () => {}, scene?: SceneName) {
  app = await signedInApp({ arrange, ...(scene && { scene }) });
  const { create } = await import("../../../runtime/create");
  const { default: Tile } = await import("./tile");
  const tile = create(Tile, { sandbox: app.sandbox, parentElement: document.body });
  tile.open();
  await ended(tile.fetch());
  const control = () => tile.el.querySelector<HTMLInputElement>(".switch");
  return {
    tile,
    control,
    lines: () => [...tile.el.querySelectorAll("li .title")].map(({ textContent }) => textContent),
    async turn() {
      control()?.click();
      await app.rest(0.5);
    },
  };
}

const guestNetwork = () => app.world.router.settings.guestNetwork;

it("one tap turns the guest Wi-Fi on, and the spinner says what takes long", async () => {
  const { control, lines, turn } = await openTile();
  app.world.router.timing.wifi = 20_000;
  expect(lines()).toEqual([]);
  await turn();
  expect(seen.spinner()).toContain("Configuring Guest Access...");
  await app.rest(10);
  expect(seen.spinner()).toContain("Restarting your Wi-Fi...");
  await app.rest(20);
  expect(seen.spinner()).toBeUndefined();
  expect(guestNetwork().isGuestNetworkEnabled).toBe(true);
  expect(control()?.checked).toBe(true);
  expect(lines()).toEqual(["Harbour Guest"]);
});

it("with the password that every router leaves the factory with, the switch leads to the page", async () => {
  const { control, turn } = await openTile(({ router }) => {
    for (const radio of router.settings.guestNetwork.radios) radio.guestWPAPassphrase = "LetUsJoin";
  });
  await turn();
  expect(app.paths.at(-1)).toBe("vantrel_guest_access");
  expect(control()?.checked).toBe(false);
  expect(app.asked()).not.toContain("/guestnetwork/SetGuestNetworkSettings");
});

it("a single guest radio is turned on along with the network", async () => {
  const { lines, turn } = await openTile(({ router: { settings } }) => {
    settings.guestNetwork.radios.length = 1;
    settings.guestNetwork.radios[0]!.isEnabled = false;
  }, "plainRouter");
  await turn();
  await app.rest(20);
  expect(guestNetwork()).toMatchObject({ isGuestNetworkEnabled: true, radios: [{ isEnabled: true }] });
  expect(lines()).toEqual(["Harbour Guest"]);
});

it("a single guest radio that cannot be turned on has no switch", async () => {
  const { control } = await openTile(({ router: { settings } }) => {
    settings.guestNetwork.radios.length = 1;
    settings.guestNetwork.canEnableGuestNetwork = false;
  });
  expect(control()).toBeNull();
});
