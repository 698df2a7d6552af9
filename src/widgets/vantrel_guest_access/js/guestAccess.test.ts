import { describe, expect, it } from "vitest";
import { orders } from "../../../../simulator/orders";
import type { World } from "../../../../simulator/world";
import type { StartOptions } from "../../../../testing/arrange";
import { settingsScreen } from "../../../../testing/settingsScreen";
import { type App, startApp } from "../../../../testing/startApp";

let app: App;
let screen: ReturnType<typeof settingsScreen>;

const setGuest = "/guestnetwork/SetGuestNetworkSettings";
const guestNetwork = () => app.world.router.settings.guestNetwork;
const written = () =>
  app.world.log.entries.filter(({ what }) => what === setGuest).map(({ detail }) => detail as object);

async function openPage(options?: StartOptions) {
  app = await startApp({ signedIn: "local", screen: "vantrel_guest_access", ...options });
  screen = settingsScreen(app);
  await app.wait(2);
  return screen;
}

const configuring = "Configuring Guest Access... This could take up to a minute";
const restarting = "Restarting your Wi-Fi... This could take up to a minute";

describe("saving", () => {
  const takes = (seconds: number) => (world: World) => orders.routerTakes(world, { wifi: seconds });
  const refuses = ({ staging }: World) =>
    staging.add(setGuest, { result: "ErrorInvalidGuestSSID", delay: 2000 });
  const failed = "Your data has not been saved. Please try again.";

  it.each([
    ["a router that is quick", takes(3), [configuring], "Saved."],
    ["a router that takes 50 s", takes(50), [configuring, restarting], "Saved."],
    ["one that never comes back", takes(Number.POSITIVE_INFINITY), [configuring, restarting], "Saved."],
    ["one that refuses", refuses, [configuring], failed],
  ])("at %s", async (_, arrange, texts, outcome) => {
    const isSaved = outcome !== failed;
    const { type, tap, field } = await openPage();
    arrange(app.world);
    await tap(".guestSwitch .switch");
    await type("guestSSID", "Sea & <b>breeze</b>");
    expect(screen.hasEdits()).toBe(true);
    await tap(".save");
    expect(await screen.spinnerTexts()).toEqual(texts);

    expect(screen.banner()).toBe(outcome);
    expect(screen.hasEdits()).toBe(!isSaved);
    expect(screen.dialog()).toBeUndefined();
    expect(field("guestSSID").error).toBe(
      isSaved ? undefined : "Your router does not accept this name. Please choose another one.",
    );
    // What was typed stays on the page, whatever became of it.
    expect(field("guestSSID").text).toBe("Sea & <b>breeze</b>");
    expect(guestNetwork().isGuestNetworkEnabled).toBe(isSaved);
    const names = guestNetwork().radios.map(({ guestSSID }) => guestSSID);
    expect(names).toEqual(Array(2).fill(isSaved ? "Sea & <b>breeze</b>" : "Harbour Guest"));
  });

  it.each(["everyService", "plainRouter"] as const)(
    "has nothing left to save once a refused name is taken back (%s)",
    async (scene) => {
      const { type, tap } = await openPage({ scene });
      app.world.staging.add(setGuest, { result: "ErrorInvalidGuestSSID" });
      await type("guestSSID", "Sea breeze");
      await tap(".save");
      await app.until("Your router does not accept this name");
      await type("guestSSID", "Harbour Guest");
      expect(screen.hasEdits()).toBe(false);
    },
  );

  it("sends nothing while a name is not valid, and Cancel brings the router's own back", async () => {
    const { type, tap, field } = await openPage();
    await type("guestSSID", "Harbour Home");
    await tap(".save");
    expect(field("guestSSID").error).toBe("Your main network already has this name.");
    await tap(".cancel");
    expect(field("guestSSID").text).toBe("Harbour Guest");
    expect(screen.hasEdits()).toBe(false);
    expect(written()).toEqual([]);
  });
});

describe("the password that every router leaves the factory with", () => {
  const factory = ({ router }: World) => {
    for (const radio of router.settings.guestNetwork.radios) radio.guestWPAPassphrase = "LetUsJoin";
  };

  it("has to be replaced before guests are let in", async () => {
    const { type, tap, field } = await openPage({ arrange: factory });
    expect(screen.hasEdits()).toBe(false);
    await tap(".guestSwitch .switch");
    await tap(".save");
    expect(field("guestWPAPassphrase").isInvalid).toBe(true);
    expect(written()).toEqual([]);
    await type("guestWPAPassphrase", "row-away-2026");
    await tap(".save");
    await screen.spinnerTexts();
    expect(screen.banner()).toBe("Saved.");
    expect(guestNetwork()).toMatchObject({
      isGuestNetworkEnabled: true,
      radios: [{ guestWPAPassphrase: "row-away-2026" }, { guestWPAPassphrase: "row-away-2026" }],
    });
  });

  it("stays with whoever only has a look", async () => {
    const { field } = await openPage({ arrange: factory });
    expect(field("guestWPAPassphrase").text).toBe("Choose a password");
    await app.back();
    const { sharedSettings, guestNetworksModel } = await import("../../../extensions/models/guestNetwork");
    expect(sharedSettings.getPassword()).toBe("LetUsJoin");
    expect(guestNetworksModel.isDefaultPassword()).toBe(true);
  });
});

it("a refresh does not take away what is being typed, not even one that was on its way", async () => {
  const { type, field } = await openPage();
  const { vrex } = await import("../../../corvex-lib/corvex-vrex");
  vrex.cache.clear("/guestnetwork/GetGuestNetworkSettings");
  app.world.staging.add("/guestnetwork/GetGuestNetworkSettings", { delay: 1000 });
  app.sandbox.globalEvent.emit("refreshCache");
  await type("guestSSID", "Sea breeze");
  await app.wait(2);
  app.sandbox.globalEvent.emit("refreshCache");
  await app.wait(1);
  expect(field("guestSSID").text).toBe("Sea breeze");
});

describe("an ordinary router whose guests sign in on a page of its own", () => {
  const captivePortal = ({ router: { settings } }: World) => {
    const { guestNetwork } = settings;
    for (const radio of guestNetwork.radios) {
      delete radio.guestWPAPassphrase;
      radio.guestPassword = "welcome";
    }
    Object.assign(guestNetwork, { maxSimultaneousGuests: 10, maxSimultaneousGuestsValues: [5, 10, 15] });
  };

  it("limits the guests, and gets the limit as a number", async () => {
    const { tap } = await openPage({ arrange: captivePortal, scene: "plainRouter" });
    const pick = async (limit: string) => {
      await tap(".listBuilder-item", limit);
      if (app.path !== "vantrel_guest_access") await app.back();
    };
    expect(screen.page().textContent).toContain("10 Guests");
    await tap(".guestsOptions");
    const items = app.all(".listBuilder-item");
    expect(
      items.map((item) => [item.textContent?.trim(), item.ariaChecked ?? item.getAttribute("aria-checked")]),
    ).toEqual([
      ["5", "false"],
      ["10", "true"],
      ["15", "false"],
    ]);
    await pick("10");
    expect(screen.hasEdits()).toBe(false);
    await tap(".guestsOptions");
    await pick("15");
    expect(screen.hasEdits()).toBe(true);
    await tap(".save");
    await screen.spinnerTexts();
    expect(written()).toMatchObject([{ maxSimultaneousGuests: 15 }]);
  });

  it("that names no limit does not get one of 0 with a save", async () => {
    const { tap } = await openPage({
      scene: "plainRouter",
      arrange(world) {
        captivePortal(world);
        delete world.router.settings.guestNetwork.maxSimultaneousGuests;
      },
    });
    expect(screen.page().textContent).toContain("Total Guests Allowed");
    await tap(".guestSwitch .switch");
    await tap(".save");
    await screen.spinnerTexts();
    expect(screen.banner()).toBe("Saved.");
    expect(written()).toEqual([expect.not.objectContaining({ maxSimultaneousGuests: expect.anything() })]);
  });

  it("has a switch for each radio, which rest while guest access is off", async () => {
    const { tap } = await openPage({ scene: "plainRouter" });
    const locked = () =>
      [...screen.page().querySelectorAll<HTMLInputElement>(".radioSwitch .switch")].map(
        ({ disabled }) => disabled,
      );
    expect(locked()).toEqual([true, true]);
    await tap(".guestSwitch .switch");
    expect(locked()).toEqual([false, false]);
  });

  it("with a single guest radio has one switch for both settings", async () => {
    const { tap } = await openPage({
      scene: "plainRouter",
      arrange({ router }) {
        router.settings.guestNetwork.radios.length = 1;
      },
    });
    expect(screen.page().querySelector(".guestSwitch")).toBeNull();
    app.world.staging.add(setGuest, { result: "_ErrorUnexpected" });
    await tap(".radioSwitch .switch");
    await tap(".save");
    await screen.spinnerTexts();
    await tap(".radioSwitch .switch");
    expect(screen.hasEdits()).toBe(false);

    app.world.log.clear();
    await tap(".radioSwitch .switch");
    await tap(".save");
    await screen.spinnerTexts();
    expect(written()).toMatchObject([{ isGuestNetworkEnabled: true, radios: [{ isEnabled: true }] }]);
  });

  it("sends what its one switch shows, also after a save without the main radio has turned that off", async () => {
    const { tap } = await openPage({
      scene: "plainRouter",
      arrange({ router: { settings } }) {
        settings.guestNetwork.radios.length = 1;
        settings.radios.radios[0]!.settings.isEnabled = false;
      },
    });
    const save = async () => {
      await tap(".radioSwitch .switch");
      await tap(".save");
      await screen.spinnerTexts();
    };
    await save();
    expect(screen.page().querySelector<HTMLInputElement>(".radioSwitch .switch")?.checked).toBe(false);
    await save();
    expect(guestNetwork()).toMatchObject({ isGuestNetworkEnabled: true, radios: [{ isEnabled: true }] });
  });

  it("leads to the radio that is off, whose guest network can't be named", async () => {
    const { tap, field } = await openPage({
      scene: "plainRouter",
      arrange({ router }) {
        router.settings.radios.radios[1]!.settings.isEnabled = false;
      },
    });
    expect(screen.page().textContent).toContain("Go to 5 GHz Wi-Fi settings to enable Guest Wi-Fi");
    expect(screen.page().textContent).not.toContain("Go to 2.4 GHz Wi-Fi settings");
    expect(screen.page().querySelectorAll(".display-guestSSID .open:disabled")).toHaveLength(1);
    expect(field("guestSSID").isOpen).toBe(false);
    await tap(".wifiRadio");
    expect(app.path).toBe("vantrel_wireless/advancedSettings");
  });
});

it("a name with markup in it is shared as it is", async () => {
  const { tap } = await openPage({
    arrange({ router }) {
      for (const radio of router.settings.guestNetwork.radios) radio.guestSSID = "A&amp;B <i>";
    },
  });
  expect(screen.page().querySelector(".optional-link")).toBeNull();
  await tap(".guestSwitch .switch");
  screen.page().querySelector<HTMLElement>(".optional-link")?.click();
  await app.wait(1);
  const shown = [...document.querySelectorAll(".infoToShare dd")].map(({ textContent }) => textContent);
  expect(shown).toEqual(["A&amp;B <i>", "welcome-aboard"]);
});

it("stays in front of the iPhone's host when the sharing of its network is over", async () => {
  const { tap } = await openPage({ platform: "iPhone" });
  await tap(".guestSwitch .switch");
  screen.page().querySelector<HTMLElement>(".optional-link")?.click();
  await app.tap("Cancel");
  expect(app.world.log.entries.filter(({ detail }) => detail === "hide")).toEqual([]);
});
