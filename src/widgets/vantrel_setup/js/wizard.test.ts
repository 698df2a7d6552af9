import { expect, test } from "vitest";
import { unpackOlderRouter } from "../../../../simulator/features/olderRouter";
import { orders } from "../../../../simulator/orders";
import { cookiesOf, wizardOf } from "../../../../simulator/phone/wizardWindow";
import { scenes } from "../../../../simulator/scenes";
import type { StartOptions } from "../../../../testing/arrange";
import { startApp } from "../../../../testing/startApp";

const wifi = { "Wi-Fi name": 'Sea "breeze"; <b>', "Wi-Fi password": "salt-and-spray" };
const password = "tide'table";

async function openWizard(options: StartOptions = {}) {
  const app = await startApp({ scene: options.signedIn ? "plainRouter" : "olderRouter", ...options });
  const { world } = app;
  if (options.signedIn) unpackOlderRouter(world);
  const { setupMachine } = await import("../../../shared/machines/setupMachine");
  setupMachine.send("LEGACY");
  await app.until("Get ready for setup");
  await app.tap("Find My Router");
  await app.until(/Welcome to \w+ Setup/);
  await app.tap("Continue");
  const shows = (page: string) => app.until(() => world.phone.browser.includes(page));
  const on = async (page: string, use: Parameters<typeof orders.wizardIsUsed>[1] = {}) => {
    await shows(page);
    await app.wait(1);
    orders.wizardIsUsed(world, use);
  };
  return {
    ...{ app, world, setupMachine, shows, on },
    cookies: () => cookiesOf(world.phone).getCookieStringSync(`http://${world.router.address}/`),
    async setWifi() {
      await on("Set up your router");
      await on("Checking your router");
      await on("Name your Wi-Fi", { type: wifi });
    },
    async finish(tap: string) {
      await on("Choose a router password", { type: { "Router password": password } });
      await on("Congratulations");
      await on("from anywhere", { tap });
    },
  };
}

test("Android follows the wizard onto the new Wi-Fi, and signs in with the typed password", async () => {
  const { app, world, setupMachine, setWifi, finish, cookies } = await openWizard();
  await setWifi();
  await finish("Not now");
  await app.until("Your Wi-Fi is ready");
  expect([world.phone.wifi, world.phone.browser, cookies()]).toEqual([wifi["Wi-Fi name"], "", ""]);
  expect(setupMachine.currentState).toBe("idle");
  expect(JSON.parse(world.phone.secrets.get("usercredentials") ?? "")).toMatchObject({
    loginType: "local",
    adminPassword: password,
  });
  const readable =
    app.log.join() + JSON.stringify([{ ...localStorage }, { ...sessionStorage }, world.log.entries]);
  for (const secret of [password, wifi["Wi-Fi password"]]) expect(readable).not.toContain(secret);
});

test.each([
  ["Create account", "vantrel_login/signup"],
  ["Sign in", "vantrel_login/login2"],
])("%s in the wizard leads to %s, which will link the router", async (tap, path) => {
  const { app, setWifi, finish } = await openWizard();
  const { shown } = await import("../../../runtime/screens");
  await setWifi();
  await finish(tap);
  await app.until(() => shown.path === path);
  expect({ ...sessionStorage }).toMatchObject({ restartFromSetup: "true", setupSsid: wifi["Wi-Fi name"] });
});

test.each([
  ["/core/GetUnsecuredWiFiWarning", { result: "_ErrorNotReady" }],
  ["/core/GetDeviceInfo", { cut: "answer" }],
  ["/core/CheckAdminPassword", { cut: "answer" }],
] as const)(
  "one failure of %s after the wizard is no reason to ask for a sign-in",
  async (action, staged) => {
    const { app, world, setWifi, on } = await openWizard();
    await setWifi();
    await on("Choose a router password", { type: { "Router password": password } });
    await on("Congratulations");
    orders.answer(world, { action, ...staged });
    await on("from anywhere", { tap: "Not now" });
    await app.until("Your Wi-Fi is ready");
  },
);

test("a router that is busy when its radios are read still gets the phone onto the new Wi-Fi", async () => {
  const { world, setWifi, shows } = await openWizard({
    arrange: (world) =>
      orders.answer(world, { action: "/wirelessap/GetRadioInfo", result: "_ErrorNotReady" }),
  });
  await setWifi();
  await shows("Choose a router password");
  expect(world.phone.wifi).toBe(wifi["Wi-Fi name"]);
});

test("an iPhone's user joins the new Wi-Fi by hand", async () => {
  const { app, world, setWifi, on, finish } = await openWizard({ platform: "iPhone" });
  await setWifi();
  await app.wait(60);
  expect(world.phone.wifi).toBeUndefined();
  orders.phoneJoinsWifi(world);
  await on("Name your Wi-Fi", { tap: "I have joined the new Wi-Fi" });
  await finish("Not now");
  await app.until(() => world.phone.secrets.get("usercredentials")?.includes('"loginType":"local"'));
  expect(world.phone.secrets.get("usercredentials")).toContain(password);
});

test.each([
  ["Android", "local"],
  ["Android", "cloud"],
  ["iPhone", "local"],
] as const)(
  "a setup begun on %s with a %s sign-in ends signed in to the new router",
  async (platform, signedIn) => {
    const { app, world, on, setWifi, finish } = await openWizard({ platform, signedIn });
    await setWifi();
    if (platform === "iPhone") {
      await app.wait(60);
      orders.phoneJoinsWifi(world);
      await on("Name your Wi-Fi", { tap: "I have joined the new Wi-Fi" });
    }
    await finish("Not now");
    if (platform === "iPhone")
      await app.until(() => world.phone.host.credentials?.adminPassword === password);
    else {
      await app.until("Your Wi-Fi is ready");
      await app.tap("OK");
      await app.until(wifi["Wi-Fi name"]);
    }
  },
);

test.each(["Android", "iPhone"] as const)(
  "%s: a router that got the old Wi-Fi's name is looked for again once the old one is unplugged",
  async (platform) => {
    const { app, world, on, finish } = await openWizard({
      platform,
      scene: ["olderRouter", "oldRouterRunsOn"],
      arrange: ({ phone, routers }) => phone.joinAsUser(routers[1]?.networkName ?? ""),
    });
    const type = { "Wi-Fi name": "Old Harbour", "Wi-Fi password": "rusty-anchor-1987" };
    await on("Set up your router");
    await on("Checking your router");
    await on("Name your Wi-Fi", { type });
    if (platform === "iPhone") {
      await app.wait(30);
      await on("Name your Wi-Fi", { tap: "I have joined the new Wi-Fi" });
    }
    await app.until("We can't detect your router.");
    await app.sees(
      /Wi-Fi name\.\s+Unplug your old network first\.\s+If it's also your modem, leave it plugged/,
    );
    await app.tap("Try again");
    await app.wait(30);
    await app.sees("We can't detect your router.");

    scenes.routerDies(world);
    await app.tap("Try again");
    await app.until(/Welcome to \w+ Setup/);
    await app.tap("Continue");
    await on("Set up your router");
    await on("Checking your router");
    await on("Name your Wi-Fi", { tap: "I have joined the new Wi-Fi" });
    await finish("Not now");
    await app.until(() => world.phone.secrets.get("usercredentials")?.includes(password));
  },
);

test("skipped settings end on the dashboard, with the factory password", async () => {
  const { app, on } = await openWizard();
  await on("Set up your router", { tap: "Skip setup" });
  await on("Congratulations");
  await on("from anywhere", { tap: "Sign in" });
  await app.until(() => document.querySelector(".homescreen"));
  // Else no screen would tell of a lost connection.
  expect(app.sandbox.connectivity.isInterrupted).toBe(false);
});

test("a wizard that is closed early leaves no cookie and no timer, and opens again", async () => {
  const { app, world, on, shows, cookies } = await openWizard();
  await on("Set up your router");
  await on("Checking your router");
  await shows("Name your Wi-Fi");
  await app.wait(1);
  wizardOf(world.phone).run(
    `for (const name of ["admin-pass", "networkCredentials"]) CALDERA.shared.util.setCookie(name, "[1")`,
  );
  await app.wait(3);
  await app.back();
  await app.wait(30);
  const scripts = () => world.log.entries.filter(({ what }) => what.endsWith("executeScript")).length;
  const before = scripts();
  await app.wait(10);
  expect([cookies(), scripts(), sessionStorage.getItem("setupSsid"), app.errors]).toEqual([
    "",
    before,
    null,
    [],
  ]);
  await app.tap("Continue");
  await shows("Set up your router");
});

test("a router that is gone ends the wizard and the setup", async () => {
  const { app, world, setupMachine, on, shows } = await openWizard();
  const { shown } = await import("../../../runtime/screens");
  await shows("Set up your router");
  orders.scene(world, { name: "routerDies" });
  await on("Set up your router");
  await app.until(() => shown.path.startsWith("vantrel_login") && setupMachine.currentState === "idle");
  expect(world.phone.browser).toBe("");
});

test.each([
  ["RV2700", "/ui/local/dynamic/unsecured.html"],
  ["KQ1200", "/ui/dynamic/setup/welcome.html"],
])("the first hardware of %s starts at %s", async (modelNumber, path) => {
  const { world, shows } = await openWizard({
    arrange: ({ router }) => void Object.assign(router.node, { modelNumber }),
  });
  await shows("Set up your router");
  expect(world.log.entries.map(({ what }) => what)).toContain(`wizard ${path}`);
});

test("without the setup machine the back key also closes the app", async () => {
  const app = await startApp({ scene: "olderRouter", screen: "vantrel_setup" });
  await app.until(/Welcome to \w+ Setup/);
  await app.back();
  await app.until(() => app.world.log.entries.some(({ what }) => what === "AppExitPlugin.exitApp"), 5);
});

test("the back key after the wizard does not return to its welcome screen", async () => {
  const { app, setWifi, finish } = await openWizard();
  await setWifi();
  await finish("Create account");
  await app.until(() => app.path === "vantrel_login/signup");
  await app.wait(2);
  await app.back();
  await app.wait(30);
  expect([app.path, sessionStorage.getItem("restartFromSetup")]).toEqual(["vantrel_login", "true"]);
});

test("the back key on the welcome screen closes the app", async () => {
  const { app, world, shows } = await openWizard();
  await shows("Set up your router");
  await app.back();
  await app.wait(30);
  await app.back();
  await app.until(() => world.log.entries.some(({ what }) => what === "AppExitPlugin.exitApp"), 5);
});
