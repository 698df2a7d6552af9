import { afterEach, expect, test, vi } from "vitest";
import { admin, owner } from "../../../simulator/connected";
import { orders } from "../../../simulator/orders";
import { ended } from "../../../simulator/signedIn";
import { type StartedApp, startApp } from "../../../simulator/startedApp";

let app: StartedApp;
afterEach(() => app.end());

const stored = () => JSON.parse(app.world.phone.secrets.get("usercredentials") ?? "{}");

async function authorize(): Promise<void> {
  void app.authentication.authorize();
  await app.rest(15);
}

function tokenServiceAnswers(status: number, body: string): void {
  const { transport } = app.world;
  app.world.transport = async (target, request) =>
    request.url.includes("/oauth/v2/token") ? { status, headers: {}, body } : transport(target, request);
}

test.each([
  [404, "", "cloud"],
  [429, '{"error":"too_many_requests"}', "cloud"],
  [400, '{"error":"invalid_credentials"}', ""],
  [429, '{"error":"account_locked_out"}', ""],
])("only refused credentials end the stored sign-in: %i %s", async (status, body, loginType) => {
  app = await startApp({ credentials: { ...owner, refresh_token: "kept" } });
  vi.spyOn(app.dialog, "alert").mockResolvedValue(false);
  tokenServiceAnswers(status, body);
  await authorize();
  expect(stored().loginType).toBe(loginType);
  expect(stored().refresh_token).toBe(loginType ? "kept" : undefined);
});

test("a bug during the sign-in is told, and leaves the stored one alone", async () => {
  app = await startApp({ credentials: admin });
  const alert = vi.spyOn(app.dialog, "alert").mockResolvedValue(false);
  vi.spyOn(app.productConfig, "init").mockImplementation(() => {
    throw new TypeError("not a function");
  });
  await authorize();
  expect(stored()).toMatchObject(admin);
  expect(alert).toHaveBeenCalledWith(
    expect.objectContaining({ message: "Sorry. We have encountered an unexpected error." }),
  );
});

test("a sign-in that the key store did not hand out is replaced by a new sign-in alone", async () => {
  app = await startApp();
  const { world, connectivity } = app;
  world.phone.secrets.set("usercredentials", JSON.stringify(owner));
  orders.plugin(world, { service: "SecureStorePlugin", fault: "silent" });
  await ended(connectivity.getExistingCredentials());
  orders.plugin(world, { service: "SecureStorePlugin" });

  await connectivity.setCredentials({ routerFriendlyName: "Living room" });
  expect(stored()).toEqual(owner);
  await connectivity.setCredentials(admin);
  expect(stored()).toMatchObject(admin);
});

test("without credentials the typed account signs in, not the stored one", async () => {
  app = await startApp({ credentials: owner });
  const typed = { username: "new@example.com", password: "Another-2026!" };
  orders.accountIsMade(app.world, typed);
  orders.accountBecomes(app.world, { username: typed.username, status: "ACTIVE" });
  const { cloudLogin } = await import("../models/account");
  cloudLogin.set("session.account", typed);
  await ended(app.authentication.cloudLogin());
  expect(app.credentials).toMatchObject({ ...typed, networkId: undefined });
});
