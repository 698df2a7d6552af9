/*
 * Drives small settings screens through a simulated app and router to pin down how drafts,
 * validation and saving behave. `start` boots the app, registers four screens under
 * `vantrel_test/`, opens one, and hands back the shared models, the router's own settings and the
 * list of writes. The tests type and tap as a user would, then compare what the screen shows, what
 * the shared model holds and what the router stores. An edit should stay in the draft until a save
 * is accepted, so these may differ in between.
 */
import { describe, expect, test, vi } from "vitest";
import { startApp } from "../../../testing/startApp";
import type { ViewEntry } from "../../runtime/screens";

const notSaved = "Your data has not been saved";
const setLan = "/router/SetLANSettings";
const setTime = "/locale/SetTimeSettings";

/** The app with small screens that use nothing but the base. */
async function start(screen: "lan" | "wan" | "clock") {
  const app = await startApp({
    signedIn: "local",
    // A zone with daylight saving
    arrange: ({ router }) => Object.assign(router.settings.clock, { timeZoneID: "PST8" }),
  });
  const { html } = await import("lit-html");
  const { SettingsPage } = await import("./settingsPage");
  const { lanSettingsModel: lan } = await import("../models/lanSettingsModel");
  const { WanSettings: wan } = await import("../models/WANSettingsModel");
  const { timeZoneModel: clock } = await import("../models/routerAdminModel");
  const { manager } = await import("../../runtime/screens");
  const { widgetSandbox } = await import("../../runtime/sandbox");

  class Lan extends SettingsPage<typeof lan> {
    override model = this.draftOf(lan);
    /**
     * Declared after `model` on purpose: drafts are written in the order in which they are made,
     * so a save of both asks for `setLan` before `setTime`.
     */
    readonly clock = this.draftOf(clock);
    override content() {
      const flip = () => this.clock.set("autoAdjustForDST", !this.clock.get("autoAdjustForDST"));
      // Flip and Spoil change values that have no field here, so they reach the drafts without any
      // form input.
      return html`
        ${this.form.build(["hostName", "dhcpSettings.leaseMinutes"], { hostName: { label: "Host" } })}
        <button @click=${flip}>Flip</button>
        <button @click=${() => this.model.set("ipAddress", "8.8.8.8")}>Spoil</button>
      `;
    }
  }
  class Wan extends SettingsPage<typeof wan> {
    override model = this.draftOf(wan);
    override content() {
      const user = "pppoeSettings.username";
      return html`
        <button @click=${() => this.model.set("wanType", "PPPoE")}>PPPoE</button>
        <button class="navigate navigateAnyWay" data-view="more">More</button>
        ${this.form.build([user], { [user]: { label: "User" } })}
      `;
    }
  }
  // Declares no `model`, so it drafts the one that the navigation brings. Opened from `Wan`, that
  // is itself a draft, which makes this a sub-page whose Save commits to the page before.
  class More extends SettingsPage<typeof wan> {
    override content() {
      const password = "pppoeSettings.password";
      return this.form.build([password], { [password]: { label: "Secret" } });
    }
  }
  class Clock extends SettingsPage<typeof clock> {
    override isEditable = false;
    override model = this.draftOf(clock);
    override content() {
      const isOn = this.model.get("autoAdjustForDST");
      return html`<button @click=${() => this.saveValue("autoAdjustForDST", !isOn)}>Summer time ${isOn ? "on" : "off"}</button>`;
    }
  }
  const sandbox = widgetSandbox(app.sandbox, "vantrel_test");
  for (const [name, View] of Object.entries({ lan: Lan, wan: Wan, more: More, clock: Clock })) {
    const path = `vantrel_test/${name}`;
    manager.set(path, { path, sandbox, View, viewType: "internalPage" } as ViewEntry);
  }
  await app.open(`vantrel_test/${screen}`);
  const { settings } = app.world.router;
  // Evaluated anew at each call and in the order asked. Reads are left out, as are writes with
  // "Device" in their name.
  const writes = () => app.asked().filter((action) => action.includes("/Set") && !action.includes("Device"));
  return { app, lan, wan, settings, writes };
}

test("a read neither wipes an edit nor is overwritten by it, and nobody else sees the edit", async () => {
  const { app, lan, settings } = await start("lan");
  await app.type("Host", "Lighthouse");
  // Changed behind the app's back, in a field the user has not edited. The save must later keep
  // this 60 rather than send back the older lease.
  settings.lan.dhcpSettings.leaseMinutes = 60;
  await app.finish(lan.reread());
  // The model's events redraw the screen from a timer, which has to run before the field is
  // checked.
  await app.wait(1);
  expect(await app.valueIn("Host")).toBe("Lighthouse");
  expect(lan.get("hostName")).not.toBe("Lighthouse");

  const formSave = vi.fn();
  app.sandbox.globalEvent.on("formSave", formSave);
  await app.tap("Save");
  await app.until("Saved");
  expect(settings.lan).toMatchObject({ hostName: "Lighthouse", dhcpSettings: { leaseMinutes: 60 } });
  expect([lan.get("hostName"), formSave.mock.calls.length]).toEqual(["Lighthouse", 1]);
  await app.seesNo("Cancel");
});

test("an edit that was cancelled is never written", async () => {
  const { app, settings, writes } = await start("lan");
  await app.type("Host", "Lighthouse");
  await app.tap("Flip");
  await app.back();
  await app.seesNo("Lighthouse");
  // Flips the clock once more so that there is something to save. Had the back key left the host
  // name in its draft, `setLan` would be written as well.
  await app.tap("Flip");
  await app.tap("Save");
  await app.until("Saved");
  expect(writes()).toEqual([setTime]);
  expect(settings.lan.hostName).not.toBe("Lighthouse");
});

test("edits for one router aren't offered for the next", async () => {
  const { app } = await start("lan");
  const { vrex } = await import("../../corvex-lib/corvex-vrex");
  await app.type("Host", "Lighthouse");
  await app.open("vantrel_test/clock");
  // Another serial number makes `currentRouter` differ from the one the screen remembers, so its
  // next `open` drops the edits.
  vrex.cache.merge("/core/GetDeviceInfo", { serialNumber: "47A1C0004001" });
  await app.open("vantrel_test/lan");
  await app.sees("Vantrel03001");
});

test("a save with an error sends nothing, and leads to the field", async () => {
  const { app, writes } = await start("lan");
  await app.type(/lease time/, "");
  await app.tap("Save");
  expect(document.activeElement).toBe(app.all(".field.invalid input")[0]);
  expect(writes()).toEqual([]);
  await app.sees("Cancel");
});

test("a value that fails without a field on the screen is told in the banner", async () => {
  const { app, writes } = await start("lan");
  await app.tap("Spoil");
  await app.tap("Save");
  await app.sees("Enter a local IP address");
  expect(writes()).toEqual([]);
});

test("of two models, the one that is refused keeps its edit and is all that the next save sends", async () => {
  const { app, writes } = await start("lan");
  // Refuses one write only. The LAN write before it has been accepted by then, so the second save
  // finds edits in the clock draft alone: three writes in all, not four.
  app.world.staging.add(setTime, { result: "_ErrorUnexpected" });
  await app.type("Host", "Lighthouse");
  await app.tap("Flip");
  await app.tap("Save");
  await app.until(notSaved);
  expect([app.texts(".herald").length, app.all("dialog").length]).toEqual([1, 0]);
  await app.tap("Save");
  await app.until("Saved");
  expect(writes()).toEqual([setLan, setTime, setTime]);
});

describe("a write that is not answered", () => {
  // With the answer lost the router has applied the write, and reading it back turns the outcome
  // into a success. With the request lost it has not, so the edit and the Cancel button stay.
  test.each([
    ["answer", "Saved", true],
    ["request", notSaved, false],
  ] as const)("with its %s lost ends in what the router holds", async (cut, message, isSaved) => {
    const { app, settings } = await start("lan");
    app.world.staging.add(setLan, { cut, times: 9 });
    await app.type("Host", "Lighthouse");
    await app.tap("Save");
    await app.until(() => app.texts(".herald").length > 0);
    expect(app.texts(".herald")).toEqual([expect.stringContaining(message)]);
    expect(settings.lan.hostName === "Lighthouse").toBe(isSaved);
    expect(app.all(".cancel").length).toBe(isSaved ? 0 : 1);
    await app.sees("Lighthouse");
  });

  test("by a router that stays away claims nothing, and the edit outlives the offline screens", async () => {
    const { app, writes } = await start("lan");
    await app.tap("Flip");
    app.world.router.restart(200_000);
    await app.tap("Save");
    await app.until(() => app.path.startsWith("vantrel_connectivity"));
    await app.wait(250);
    app.world.phone.joinAsUser(app.world.router.networkName);
    await app.until(() => app.path === "vantrel_test/lan");
    // The message is kept with the screen and shown again when it reopens, after the connectivity
    // screens have covered it.
    await app.until("can't tell");
    await app.tap("Save");
    await app.until("Saved");
    expect(writes()).toEqual([setTime]);
  });
});

test("a model's listeners run on the draft, and a sub-page takes back only its own edits", async () => {
  const { app, wan, settings, writes } = await start("wan");
  await app.tap("PPPoE");
  await app.type("User", "harbour");
  await app.tap("More");
  await app.type("Secret", "wrong");
  await app.tap("Cancel");
  await app.type("Secret", "line-secret");
  await app.tap("Save");
  await app.sees("harbour");
  // The sub-page's Save has only moved the password into the `Wan` draft: the shared model still
  // says DHCP and nothing has been sent.
  expect([app.path, wan.get("wanType"), writes()]).toEqual(["vantrel_test/wan", "DHCP", []]);
  await app.tap("Save");
  await app.until("Settings successfully saved");
  // No step of the test sets `behavior`; it comes from the model's listeners reacting to the new
  // `wanType` on the draft.
  expect(settings.wan).toMatchObject({
    wanType: "PPPoE",
    pppoeSettings: { username: "harbour", password: "line-secret", behavior: "KeepAlive" },
  });
});

test("a switch that saves at once goes back when the router refuses", async () => {
  const { app, settings } = await start("clock");
  const before = settings.clock.autoAdjustForDST;
  const label = (isOn: boolean) => `Summer time ${isOn ? "on" : "off"}`;
  app.world.staging.add(setTime, { result: "_ErrorUnexpected" });
  await app.tap(label(before));
  await app.until(notSaved);
  // The next visit has nothing to save.
  await app.open("vantrel_homescreen");
  await app.open("vantrel_test/clock");
  await app.seesNo(notSaved);
  // Finding the old label again shows that the refused value was put back in the draft.
  await app.tap(label(before));
  await app.until("Saved");
  await app.sees(label(!before));
  expect(settings.clock.autoAdjustForDST).toBe(!before);
});
