import { expect, test, vi } from "vitest";
import { startApp } from "../../../../../testing/startApp";

const path = (view: string) => `vantrel_nodes_setup/${view}`;

test("the missing modem is repeated in a popup from the second display on", async () => {
  const send = vi.fn();
  const options = { machine: { service: { send } } };
  const app = await startApp({ signedIn: "local", screen: [path("wanNotDetected"), options] });
  await app.seesNo("Still can't detect");
  await app.open(path("extraCable"), options);
  await app.tap("Try again");
  await app.open(path("wanNotDetected"), options);
  await app.sees("Still can't detect");
  await app.tap("Continue without internet");
  expect(send.mock.calls.flat()).toEqual(["TRYAGAIN", "WITHOUTINTERNET"]);
});

test("a node behind a router gets its password and its Wi-Fi without the setup machine", async () => {
  const app = await startApp({ scene: "newHomePluggedIn", screen: path("wanBehindRouter") });
  const { phone, newNodes, internet } = app.world;
  const { router } = newNodes[0] ?? expect.unreachable();
  internet.up = false;
  await app.tap("That's okay, let's continue");
  phone.joinAsUser(router.networkName);
  await app.tap("Okay, try it now");
  await app.until("Create your router password");
  await app.type("Router Password", "Tide-table-1874!");
  await app.tap("Next");
  await app.until(() => router.account.password === "Tide-table-1874!");
  await app.until(/Wi.Fi name/i);
  await app.type(/Wi.Fi name/i, "Sea breeze");
  await app.type(/Wi.Fi password/i, "salt-and-spray");
  await app.tap("Next");
  await app.until(() => router.networkName === "Sea breeze");
});

test("a refused password leaves the credentials as they were", async () => {
  const app = await startApp({ signedIn: "local" });
  const { sharedFunctions } = await import("./sharedFunctions");
  const refused = vi.fn();
  sharedFunctions.nodesSetupLocal({ adminPassword: "not-this-one" }, {}).catch(refused);
  await app.until(() => refused.mock.calls.length > 0);
  expect(app.world.phone.secrets.get("usercredentials")).toContain(app.world.router.account.password);
});
