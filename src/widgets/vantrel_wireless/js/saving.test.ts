/*
 * Runs the whole app against a simulated router, cloud and phone, and checks what a changed Wi-Fi
 * name leaves behind on each of them. The usual path is to start on the Wi-Fi page, type the new
 * name and password, save, and then compare the banner, the router's settings and the network that
 * the phone is on. Faults are staged by request path before the step that should meet them, as a
 * delay or as a cut that loses the request or its answer. The last test saves nothing and looks at
 * the advanced settings instead.
 */
import { expect, test } from "vitest";
import { orders } from "../../../../simulator/orders";
import { type App, startApp } from "../../../../testing/startApp";

const setRadios = "/wirelessap/SetRadioSettings";
/**
 * `toMatchObject` compares the length of arrays too, so this also says that the router has exactly
 * two radios and that both got the change. Both places hold the same object, which is fine while
 * tests only read it.
 */
const renamed = Array(2).fill({ ssid: "Sea breeze", wpaPersonalSettings: { passphrase: "row-away-2026" } });
const onRouter = ({ world }: App) => world.router.settings.radios.radios.map(({ settings }) => settings);

async function rename(app: App): Promise<void> {
  await app.type("Wi-Fi Name", "Sea breeze");
  await app.type("Wi-Fi Password", "row-away-2026");
}

/**
 * The wait ends with the first banner, whatever it says. A test therefore has to check for itself
 * whether the save went well.
 */
async function save(app: App): Promise<void> {
  await app.tap("Save");
  await app.tap("Continue");
  await app.until(() => app.texts(".herald").length > 0, 200);
}

test("what is typed while the start-up read is under way reaches the router", async () => {
  const app = await startApp({ signedIn: "local" });
  await app.wait(10);
  // Staged once the first start has had time to settle, so that it is the restart whose device
  // read is slow.
  app.world.staging.add("/devicelist/GetDevices", { delay: 6000, times: 9 });
  await app.restart();
  await app.until("Harbour Home");
  await app.open("vantrel_wireless");
  await rename(app);
  // Lets slow answers come in while the text is typed but unsaved, the moment at which a refresh
  // could replace it.
  await app.wait(15);
  await save(app);
  await app.sees("Saved");
  expect(onRouter(app)).toMatchObject(renamed);
});

test("the spaces that a phone's keyboard adds to the Wi-Fi's name and password shut no device out", async () => {
  const app = await startApp({ signedIn: "local", screen: "vantrel_wireless" });
  await app.type("Wi-Fi Name", "Sea breeze ");
  await app.type("Wi-Fi Password", "row-away-2026 ");
  await save(app);
  // Compared with the names without their trailing spaces, so these must be gone before the
  // request reaches the router.
  expect(onRouter(app)).toMatchObject(renamed);
});

test("a push of the iPhone's host leaves what is typed", async () => {
  const app = await startApp({ signedIn: "local", platform: "iPhone", screen: "vantrel_wireless" });
  await app.type("Wi-Fi Name", "Sea breeze");
  // Imitates the host's push: the key and value sit on the event itself. The pushed cache is
  // empty, so a page that redrew its fields from it would lose the typed name.
  document.dispatchEvent(Object.assign(new Event("storageChange"), { key: "dataCache", value: "{}" }));
  await app.wait(5);
  expect(await app.valueIn("Wi-Fi Name")).toBe("Sea breeze");
});

test("a rename whose answer is lost ends on the new network, saved", async () => {
  const app = await startApp({ signedIn: "local", screen: "vantrel_wireless" });
  // The router carries the request out and only its answer gets lost. The app has to learn from
  // the renamed network itself that the save went through.
  app.world.staging.add(setRadios, { cut: "answer" });
  await rename(app);
  await save(app);
  expect([app.texts(".herald"), app.world.phone.wifi]).toEqual([["Saved"], "Sea breeze"]);
  expect(onRouter(app)).toMatchObject(renamed);
  // A further wait shows that later reads do not bring the old name back, and the absent Cancel
  // button that nothing is left unsaved.
  await app.wait(60);
  await app.sees("Sea breeze");
  expect(app.all(".cancel")).toEqual([]);
});

test("the dashboard calls a renamed mesh by its new name, not by its parent's room, while the radios are read", async () => {
  const app = await startApp({ signedIn: "local", screen: "vantrel_wireless" });
  await rename(app);
  await save(app);
  // Staged after the save, which needs this read at its normal speed. From here on the dashboard
  // has to name the network from what the app already knows.
  app.world.staging.add("/wirelessap/GetRadioInfo", { delay: 6000, times: "always" });
  await app.back();
  expect(app.texts(".networkName")).toEqual(["Sea breeze is Online"]);
});

test("a phone that cannot follow a rename whose answer is lost says that it cannot tell", async () => {
  const app = await startApp({ signedIn: "local", platform: "iPhone", screen: "vantrel_wireless" });
  app.world.staging.add(setRadios, { cut: "answer" });
  await rename(app);
  await save(app);
  // The same lost answer as on the phone that follows by itself, but here nothing confirms the
  // change, so the banner may claim neither success nor failure.
  expect(app.texts(".herald")).toEqual([expect.stringContaining("can't tell")]);
  await app.sees("Sea breeze");
});

test("who joins the renamed Wi-Fi in the iPhone's settings comes back to an app that no longer asks for it", async () => {
  const app = await startApp({ signedIn: "local", platform: "iPhone", screen: "vantrel_wireless" });
  const { phone } = app.world;
  await rename(app);
  // Tapped by hand because `save` waits for a banner, while this path stops at the request for the
  // new password.
  await app.tap("Save");
  await app.tap("Continue");
  await app.until("Enter new password", 200);
  // The phone joins between pause and resume, as it does when the user leaves the app for the
  // settings. The app can notice the new network only once it resumes.
  phone.pause();
  await app.wait(15);
  phone.joinAsUser("Sea breeze");
  await app.wait(5);
  phone.resume();
  await app.until(() => app.texts(".connectivity").length === 0, 20);
  expect(app.path).toBe("vantrel_wireless");
});

// `ends` is the Wi-Fi that the phone is on a while after the save, undefined for a phone away from
// home. The last pattern is closed with `$`, so a hint about reconnecting would fail there, where
// it makes no sense.
test.each([
  { platform: "iPhone", away: false, says: /^Saved\. Don't forget to reconnect/, ends: "Harbour Modem" },
  { platform: "Android", away: false, says: /^Saved/, ends: "Sea breeze" },
  { platform: "iPhone", away: true, says: /^Saved$/, ends: undefined },
] as const)(
  "after a rename that the cloud confirms, a phone gets back or is told how: $platform, away: $away",
  async ({ platform, away, says, ends }) => {
    const app = await startApp({ signedIn: "cloud", platform, away, screen: "vantrel_wireless" });
    // Gives the phone another known network to fall back on when the old name disappears, which is
    // where the iPhone ends.
    orders.phoneKnowsModem(app.world);
    await rename(app);
    await save(app);
    expect(app.texts(".herald")).toEqual([expect.stringMatching(says)]);
    await app.wait(60);
    expect(app.world.phone.wifi).toBe(ends);
  },
);

test("a rename that never arrives leaves phone and account with the old name", async () => {
  const app = await startApp({ signedIn: "cloud", screen: "vantrel_wireless" });
  // Lost before the router sees it, and nine times over, so that a repeated request does not slip
  // through. The page keeps the typed name, while the connection and the cloud account must keep
  // the old one.
  app.world.staging.add(setRadios, { cut: "request", times: 9 });
  await rename(app);
  await save(app);
  await app.sees("Your data has not been saved");
  await app.sees("Sea breeze");
  expect(app.sandbox.connectivity.getCurrentRadio()?.settings.ssid).toBe("Harbour Home");
  expect(app.world.cloud.networks.map(({ friendlyName }) => friendlyName)).not.toContain("Sea breeze");
});

test("the advanced settings hold the device polling, and list a mesh's one mode as Mixed", async () => {
  const app = await startApp({
    signedIn: "local",
    screen: "vantrel_wireless",
    // The first radio lists two modes, yet the page has to offer a single entry, "Mixed".
    arrange: ({ router }) =>
      Object.assign(router.settings.radios.radios[0]!, {
        defaultMixedMode: "802.11bgn",
        supportedModes: ["802.11bgn", "802.11mixed"],
      }),
  });
  await app.tap("Advanced Wi-Fi Settings");
  // Forgets the requests made before the advanced settings opened, so that the long wait counts
  // only what is polled while they are open.
  app.world.log.clear();
  await app.wait(300);
  expect(app.asked()).not.toContain("/devicelist/GetDevices");
  await app.tap("Wi-Fi Mode");
  expect(app.texts(".listBuilder-item")).toEqual(["Mixed"]);
});
