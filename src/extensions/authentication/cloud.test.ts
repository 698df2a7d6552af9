/*
 * Signs an account in through `cloudStartup` or `cloudLogin` of a started app, against a simulated
 * world of cloud, routers and phone. A test arranges that world, lets `startApp` assign the shared
 * `app`, runs the sign-in and then compares the stored credentials, the screens visited and the
 * token requests sent. The helpers `grants`, `types` and `opened` read `app` at the moment they
 * are called, so they are of use only after `startApp` has returned. What has to hold during the
 * start itself goes into `arrange`; later changes go through `app.world`.
 */
import { expect, test, vi } from "vitest";
import { orders } from "../../../simulator/orders";
import type { World } from "../../../simulator/world";
import { owner } from "../../../testing/account";
import { type App, startApp } from "../../../testing/startApp";
import type { Failure } from "../../vrex-js/failure";

let app: App;

const { username = "", password = "" } = owner;
const token = "/authorization-service/oauth/v2/token";

/** The grants that the cloud was asked for, with what came along */
const grants = () =>
  app.sent
    .filter(({ url }) => url.includes(token))
    .map(({ url, body = "", headers }) => ({
      type: url.split("grant_type=")[1] ?? "",
      body,
      isSigned: "X-Vantrel-Signature" in headers,
    }));
/**
 * Comparing this whole list also counts the requests: `["password"]` means that one grant was sent
 * and that no retry or other grant followed.
 */
const types = () => grants().map(({ type }) => type);

/** The screens after the first */
const opened = () => app.visited.slice(1);

const away = ({ phone }: World) => phone.leave();

test("the account signs in at home: its only network is chosen, and its router read", async () => {
  app = await startApp();
  const heard: string[] = [];
  // The listeners go on before the sign-in starts, because both events are emitted while it runs.
  for (const name of ["sessionTokenLoaded", "login"] as const)
    app.sandbox.globalEvent.on(name, () => heard.push(name));
  await app.finish(app.sandbox.authentication.cloudStartup({ username, password }));
  expect(app.credentials).toMatchObject({ ...owner, adminPassword: "", token: expect.any(String) });
  expect(opened()).toEqual(["vantrel_homescreen"]);
  expect(heard).toEqual(expect.arrayContaining(["sessionTokenLoaded", "login"]));
  expect(app.sandbox.authentication.loggedIn).toBe("cloud");
  // The name and password travel in the form-encoded body, where "@" becomes "%40", and not in the
  // URL.
  expect(grants()).toEqual([
    { type: "password", body: "username=owner%40example.com&password=Harbour-2026!", isSigned: false },
  ]);
  const { token: secret = "?" } = app.credentials;
  // Neither the access token nor the password may lie readable in the browser's storage, although
  // the credentials in memory hold both.
  expect(JSON.stringify([{ ...localStorage }, { ...sessionStorage }])).not.toMatch(
    new RegExp(`${secret}|${password}`),
  );
  expect(app.log.join("\n")).not.toMatch(new RegExp(`${secret}|${password}`));
});

test.each<[string, (world: World) => void, string]>([
  ["away from home", away, "vantrel_homescreen"],
  [
    "with a second network",
    (world) => orders.scene(world, { name: "twoHomes" }),
    "vantrel_login/networkSelect",
  ],
  [
    "beside a router of nobody",
    (world) => orders.scene(world, { name: "routerOfNobody" }),
    "vantrel_login/confirmRouterAssociation",
  ],
  [
    "at a new router, behind which the old one still runs",
    (world) => {
      orders.scene(world, { name: "secondRouter" });
      orders.scene(world, { name: "routerOfNobody" });
      // The network has to be added before the next line looks it up as the last of the cloud's
      // list. With the serial number of the last router it makes that router one of the account's
      // own.
      orders.accountGetsNetwork(world, { name: "Old one" });
      const old = world.cloud.networks.at(-1);
      if (old) old.serialNumber = world.routers.at(-1)?.node.serialNumber ?? "";
    },
    "vantrel_login/confirmRouterAssociation",
  ],
])("the account signs in %s", async (_, arrange, path) => {
  app = await startApp({ arrange });
  await app.finish(app.sandbox.authentication.cloudStartup({ username, password }));
  expect(opened()).toEqual([path]);
});

test("a router that has left the account since the last start is offered to it again", async () => {
  app = await startApp({ signedIn: "cloud" });
  await app.wait(10);
  orders.routerLeavesAccount(app.world);
  // Drops what the first start has logged, while the router still belonged to the account, so that
  // the check at the end is about the restart.
  app.world.log.clear();
  await app.restart();
  await app.until(() => app.path === "vantrel_login/confirmRouterAssociation");
  expect(app.asked()).not.toContain("/devicelist/GetDevices");
});

test.each<[string, (world: World) => void, Partial<Failure>]>([
  [
    "a wrong password",
    ({ cloud }) => cloud.accounts.get(username)?.changePassword("Another-2026!"),
    { error: "INVALID_ACCOUNT_CREDENTIALS" },
  ],
  [
    "a locked account",
    ({ cloud }) => {
      // Five wrong tries lock the simulated account, so that even the right password, which the
      // test sends, is refused.
      for (let tries = 0; tries < 5; tries++) cloud.accounts.get(username)?.check("wrong");
    },
    { error: "ACCOUNT_LOCKED_OUT" },
  ],
  [
    "an account that waits for its user",
    (world) => orders.accountBecomes(world, { status: "PENDING" }),
    { error: "ACCOUNT_PENDING" },
  ],
  [
    "a password that is too simple now",
    (world) => orders.scene(world, { name: "cloudPasswordTooSimple" }),
    { error: "password_complexity_error" },
  ],
  ["an account with a code", (world) => orders.accountWantsCode(world), { error: "mfa_required" }],
])("%s ends the sign-in at once", async (name, arrange, failure) => {
  app = await startApp({ arrange });
  // The title of the case decides what is typed: only the one with "simple" in it sends "harbour".
  // Rewording that title changes the test.
  const typed = name.includes("simple") ? "harbour" : password;
  await expect(
    app.finish(app.sandbox.authentication.cloudStartup({ username, password: typed })),
  ).rejects.toMatchObject({
    kind: "refused",
    ...failure,
  });
  // Leaves time for a delayed second attempt, which would show up as another entry in `types()`.
  await app.wait(600);
  expect(types()).toEqual(["password"]);
  expect(app.sandbox.authentication.loggedIn).toBe(false);
  expect(app.credentials.token).toBeUndefined();
  // `cloudStartup` only rejects here. Leading the user to a screen with the failure is left to its
  // caller.
  expect(opened()).toEqual([]);
});

test.each([
  { cut: "request", times: "always" },
  { result: "_ErrorNotReady" },
  { result: "_ErrorUnexpected", times: "always" },
] as const)("a router that does not say who owns it is not taken for a new one: %o", async (fault) => {
  const arrange = ({ staging }: World) => staging.add("/ownednetwork/IsOwnedNetwork", fault);
  app = await startApp({ credentials: owner, arrange });
  await app.until("Harbour Home is Online");
  // The full list is compared instead of `opened()`: the home screen comes first here, and a
  // further screen, such as the one that offers the router to the account, would fail the test.
  expect(app.visited).toEqual(["vantrel_homescreen"]);
});

/**
 * The 45,000 ms lie beyond the 35,000 ms after which `askInTime` gives up, so the tokens do
 * arrive, but 10,000 ms too late.
 */
const isSlow = (world: World) => orders.answer(world, { action: `POST ${token}`, delay: 45_000 });

test("a cloud that keeps silent is told; tokens that come later sign nobody in", async () => {
  app = await startApp({ arrange: isSlow });
  // The `catch` turns the rejection into a plain value, so that its fields can be checked below.
  const failure = await app.finish(
    app.sandbox.authentication.cloudStartup({ username, password }).catch((error) => error),
  );
  // `askInTime` puts "APP_TIMEOUT" into `statusText`; `named` knows that text and makes it the
  // `error`.
  expect(failure).toMatchObject({ kind: "lost", error: "APP_TIMEOUT" });
  // The late answer needs time to arrive. Without the wait the checks below would pass merely
  // because nothing had come yet.
  await app.wait(20);
  expect(types()).toEqual(["password"]);
  expect(app.credentials.token).toBeUndefined();
  expect(app.sandbox.authentication.loggedIn).toBe(false);
});

test("a late answer's refresh token takes the place of the one that it used up", async () => {
  app = await startApp({ arrange: isSlow });
  const [account] = app.world.cloud.accounts.values();
  const { refresh_token } = app.world.cloud.sessions.open(account!);
  // The stored refresh token must be the one that is sent: `keepForNextTime` compares the two and
  // keeps the late token only if they match.
  await app.sandbox.connectivity.setCredentials({ ...owner, refresh_token });
  // The check of the connection would lead to another try.
  const monitor = await app.finish(app.sandbox.connectivity.loadIceMachine());
  vi.spyOn(monitor.service, "send").mockImplementation(() => {});
  // Not awaited, since the test is about what the late answer leaves behind and not about how this
  // call ends.
  void app.sandbox.authentication.cloudLogin(app.credentials, true);
  await app.wait(50);
  // A timeout is no refusal, so `askForTokens` passes the failure on before it gets to the
  // password.
  expect(types()).toEqual(["refresh_token"]);
  expect(app.credentials.refresh_token).toMatch(/^refresh-/);
  expect(app.credentials.refresh_token).not.toBe(refresh_token);
  expect(app.sandbox.authentication.loggedIn).toBe(false);
});

test("on an iPhone the native host signs in for a remembered phone", async () => {
  app = await startApp({ platform: "iPhone", arrange: (world) => orders.accountWantsCode(world) });
  const { world } = app;
  const { twoStepVerification, authentication } = app.sandbox;
  const [account] = world.cloud.accounts.values();
  // These settings make the phone a remembered one. `askForTokens` finds them by the user's name
  // and, as there is a native host, lets the host sign in.
  await twoStepVerification.addTwoSVOauthSettings({ username, ...account!.remember(Date.now()) });
  // Stays pending until the host answers. The test plays the host, so awaiting the sign-in here
  // would block it for good.
  const signIn = authentication.cloudStartup({ username, password });
  const request = () =>
    world.log.entries.find(({ detail }) => JSON.stringify(detail ?? "").includes("loginWithSignature"));
  await app.until(() => request()?.to === "host");
  expect(authentication.loggedIn).toBe(false);
  orders.hostSends(world, {
    event: "loginWithSignatureResult",
    fields: { success: world.cloud.sessions.open(account!) },
  });
  await app.finish(signIn);
  expect(authentication.loggedIn).toBe("cloud");
  // The app has sent no grant of its own: the tokens came with the host's message.
  expect(types()).toEqual([]);
});

test("a new account has no network yet, not even that of the account before", async () => {
  const networkId = owner.networkId;
  // The app still holds the name and network of the account before. As the new name differs,
  // `setCloudCredentials` drops the `networkId`, even though the sign-in is given it again.
  app = await startApp({ credentials: { username, networkId } });
  app.world.cloud.addAccount("new@example.com", password);
  await app.finish(
    app.sandbox.authentication.cloudStartup({ username: "new@example.com", password, networkId }, true),
  );
  // With `addPhone` set, `cloudStartup` returns after opening the phone number screen, so the
  // networks have to be checked separately.
  await app.finish(app.sandbox.authentication.checkNetworks());
  await app.until(() => app.path === "vantrel_login/noAssociatedNetworks");
  expect(opened().slice(0, 2)).toEqual(["vantrel_login/addPhoneNumber", "vantrel_login/networkSelect"]);
});

test("a router that was just set up through its web pages joins the account by itself", async () => {
  app = await startApp({
    arrange: (world) => orders.scene(world, { name: "routerOfNobody" }),
    credentials: { adminPassword: password, serialNumber: owner.serialNumber },
  });
  // This mark makes `setCloudCredentials` keep the serial number and admin password of the router,
  // which the sign-in itself is not given. It has to be set before the sign-in.
  sessionStorage.setItem("restartFromSetup", "true");
  sessionStorage.setItem("setupSsid", "Boathouse");
  await app.finish(app.sandbox.authentication.cloudStartup({ username, password }));
  const { networkId } = app.world.router;
  // The whole list is compared: the account ends up with this one network, named after the Wi-Fi
  // name that the setup left in the session.
  expect(app.world.cloud.networks).toEqual([
    expect.objectContaining({ networkId, friendlyName: "Boathouse" }),
  ]);
  expect(app.credentials.networkId).toBe(networkId);
  expect(opened()).toEqual(["vantrel_setup/successSetup"]);
  expect(sessionStorage.getItem("setupSsid")).toBeNull();
});

test("a router that does not say which network it has joined is offered to the account", async () => {
  app = await startApp({
    arrange(world) {
      orders.scene(world, { name: "routerOfNobody" });
      // The router accepts its new owner but answers with an empty output, so the app learns no
      // network id from it.
      orders.answer(world, { action: "/ownednetwork/SetNetworkOwner", result: "OK", output: {} });
    },
    credentials: { adminPassword: password, serialNumber: owner.serialNumber },
  });
  sessionStorage.setItem("restartFromSetup", "true");
  await app.finish(app.sandbox.authentication.cloudStartup({ username, password }));
  expect(opened().at(-1)).toBe("vantrel_login/confirmRouterAssociation");
});
