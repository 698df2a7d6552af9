import { expect, test } from "vitest";
import type { SceneName } from "../../../../simulator/scenes";
import type { World } from "../../../../simulator/world";
import { startApp } from "../../../../testing/startApp";
import type { Radio } from "../../../corvex-lib/corvex-vrex/actions/wirelessap";

const signedIn = "local";
const mloWarning = "Your bands do not share the same settings";

test("DFS asks first, and its save is confirmed on the advanced settings", async () => {
  const app = await startApp({ signedIn, screen: "vantrel_wireless" });
  await app.tap("Advanced Wi-Fi Settings");
  await app.tap("Dynamic Frequency Selection");
  await app.toggle("DFS");
  await app.sees("Important Information About DFS");
  await app.tap("Cancel");
  expect(await app.isOn("DFS")).toBe(false);
  await app.toggle("DFS");
  await app.tap("Continue");
  await app.until("Saved");
  expect(app.world.router.settings.dfs.isDFSEnabled).toBe(true);
  expect(app.texts(".advancedSettings .feature .value")).toEqual(["On"]);
  await app.back();
  expect(app.path).toBe("vantrel_wireless");
});

test("the DFS question's link opens its article by keyboard, and the question stays", async () => {
  const app = await startApp({ signedIn, screen: "vantrel_wireless/dfs" });
  await app.toggle("DFS");
  app.all("[role=link][tabindex='0']")[0]?.dispatchEvent(new KeyboardEvent("keydown", { key: "Enter" }));
  await app.until(() => app.world.phone.browser.includes("articleNum=50934"), 2);
  await app.sees("Important Information About DFS");
});

test("a refused MLO save leaves the switch off", async () => {
  const app = await startApp({ signedIn, scene: "multiLink", screen: "vantrel_wireless/mlo" });
  app.world.staging.add("/wirelessap/SetMLOSettings", { result: "ErrorUnsupportedMode" });
  await app.toggle("MLO");
  await app.seesNo(mloWarning);
  await app.tap("Continue");
  await app.until("Your data has not been saved.");
  expect(await app.isOn("MLO")).toBe(false);
});

test.each<
  [string, { scene?: SceneName; change?: (radio: Radio) => unknown; warns?: boolean; advises?: boolean }]
>([
  ["one network on a mesh", {}],
  ["one network on a single router", { scene: "plainRouter" }],
  ["a missing 6 GHz radio", { change: (radio) => Object.assign(radio, { band: "5GHz" }), warns: true }],
  ["an older mode", { change: ({ settings }) => Object.assign(settings, { mode: "802.11ax" }), warns: true }],
  [
    "another name",
    { change: ({ settings }) => Object.assign(settings, { ssid: "Sea" }), warns: true, advises: true },
  ],
])("with %s the MLO page warns and advises only where that is true", async (_, home) => {
  const { scene, change = () => {}, warns = false, advises = false } = home;
  const app = await startApp({
    signedIn,
    scene: scene ? [scene, "multiLink"] : "multiLink",
    screen: "vantrel_wireless/mlo",
    arrange: ({ router }) => void change(router.settings.radios.radios.at(-1) as Radio),
  });
  await app.sees("Multi-Link Operation (MLO)");
  const told = app.texts(".warning p");
  expect([told.length > 0, told.some((line) => line.includes("change the SSID"))]).toEqual([warns, advises]);
});

test("a steering mode is taken back by Cancel, and saved with the radios", async () => {
  const app = await startApp({ signedIn, scene: "triBand", screen: "vantrel_wireless" });
  const choose = async () => {
    await app.tap(/^Band steering/);
    await app.tap(/^All band steering/);
    await app.sees("All bands");
  };
  await choose();
  await app.tap("Cancel");
  await app.seesNo("All bands");
  await choose();
  await app.tap("Save");
  await app.tap("Continue");
  await app.until("Saved");
  expect(app.world.router.settings.radios).toMatchObject({
    isBandSteeringEnabled: true,
    bandSteeringMode: "TriBand",
  });
});

test("all bands cannot be steered while a radio is off", async () => {
  const app = await startApp({
    signedIn,
    scene: "triBand",
    screen: "vantrel_wireless",
    arrange: ({ router }) =>
      void Object.assign(router.settings.radios.radios[0]?.settings ?? {}, { isEnabled: false }),
  });
  await app.sees("Wi-Fi on 2.4 GHz band is turned off");
  await app.tap(/^Band steering/);
  await app.sees("5 GHz band steering");
  await app.seesNo("All band steering");
});

test("all bands cannot be steered in bridge mode either, right after a sign-in", async () => {
  const app = await startApp({
    scene: "triBand",
    screen: ["vantrel_login/login2", { loginType: "local" }],
    arrange: ({ router }) => void Object.assign(router.settings.wan, { wanType: "Bridge" }),
  });
  await app.type("Password", "Harbour-2026!");
  await app.tap("Log In");
  await app.until(() => app.path === "vantrel_homescreen");
  await app.open("vantrel_wireless");
  await app.tap(/^Band steering/);
  await app.sees("5 GHz band steering");
  await app.seesNo("All band steering");
});

test.each([
  [[false, true], false],
  [[false, false], true],
])("the one network of a mesh is off only when all its radios are: %j", async (on, isOff) => {
  const app = await startApp({
    signedIn,
    screen: "vantrel_wireless",
    arrange: ({ router }) =>
      router.settings.radios.radios.forEach(({ settings }, index) => {
        settings.isEnabled = on[index] ?? false;
      }),
  });
  expect(app.texts(".advancedSettings .subtitle")).toEqual(isOff ? ["Wi-Fi is turned off"] : []);
});

test("a network of several radios is turned off and on with all of them", async () => {
  const app = await startApp({
    signedIn,
    scene: ["plainRouter", "triBand"],
    screen: "vantrel_wireless",
    arrange: ({ router }) =>
      void Object.assign(router.settings.radios, { isBandSteeringEnabled: true, bandSteeringMode: "Basic" }),
  });
  const on = () => app.world.router.settings.radios.radios.map(({ settings }) => settings.isEnabled);
  await app.until(() => app.all(".advancedSettings").length === 2);
  app.all(".advancedSettings")[1]?.click();
  await app.tap("Turn off 5 GHz₁ + 5 GHz₂ bands Wi-Fi");
  await app.tap("Yes");
  await app.until("Saved");
  expect(on()).toEqual([true, false, false]);
  await app.tap("Turn on 5 GHz₁ + 5 GHz₂ bands Wi-Fi");
  await app.until(() => on()[1]);
  expect(on()).toEqual([true, true, true]);
});

test.each([
  ["plainRouter", 1, "Broadcast SSID"],
  ["everyService", 0, "Channel Finder"],
] as const)("the help from the advanced settings of %s", async (scene, openItems, topic) => {
  const app = await startApp({ signedIn, scene, screen: "vantrel_wireless/advancedSettings" });
  await app.tap("Learn more about Advanced Wi-Fi Settings");
  await app.sees("Manage the name and password");
  expect(app.all(".helpItem[open]")).toHaveLength(openItems);
  expect(app.all(".helpItem")[0]?.textContent).toContain(topic);
});

test("a single router's radio gets another mode and width, and hides its name", async () => {
  const arrange = ({ router }: World) => router.settings.radios.radios[0]?.supportedModes.push("802.11g");
  const app = await startApp({ signedIn, scene: "plainRouter", arrange, screen: "vantrel_wireless" });
  for (const name of ["Advanced Wi-Fi Settings", "Channel width", "20 MHz", "Wi-Fi Mode", /802\.11g only/i])
    await app.tap(name);
  await app.toggle("Broadcast SSID");
  await app.tap("Save");
  await app.until("Saved");
  expect(app.world.router.settings.radios.radios[0]?.settings).toMatchObject({
    mode: "802.11g",
    channelWidth: "Standard",
    broadcastSSID: false,
  });
});
