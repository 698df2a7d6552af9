import { expect, test } from "vitest";
import { orders } from "../../../../simulator/orders";
import { startApp } from "../../../../testing/startApp";

test("a router without internet is restarted from its offline screen, and the app checks by itself", async () => {
  const app = await startApp({ signedIn: "local" });
  orders.internetDown(app.world);
  await app.until("has no internet connection");
  for (const name of ["Troubleshoot", "Restart your router", "Restart"]) await app.tap(name);
  await app.sees("Devices will disconnect");
  await app.tap(/^Restart/);
  await app.until(() => app.asked().includes("/core/Reboot"));
  orders.internetUp(app.world);
  await app.until("is Online", 300);
  expect(app.errors).toEqual([]);
});

test("a router that takes no token without its line is to be restarted by hand", async () => {
  const app = await startApp({ signedIn: "cloud" });
  orders.phoneHas(app.world, { mobileData: false });
  orders.internetDown(app.world);
  await app.until("has no internet connection");
  for (const name of ["Troubleshoot", "Restart your router", "Restart"]) await app.tap(name);
  await app.sees("Devices will disconnect");
  await app.tap(/^Restart/);
  await app.until("You will need to manually restart your router.", 10);
  // The phone locks itself meanwhile.
  orders.phonePauses(app.world);
  await app.wait(130);
  orders.phoneResumes(app.world);
  await app.wait(5);
  orders.internetUp(app.world);
  await app.tap("Check internet");
  await app.until("is Online");
});

test.each([
  ["local", false],
  ["cloud", false],
  ["cloud", true],
] as const)(
  "signed in through %s (away: %s), a modem or a router that takes long is waited for",
  async (signedIn, away) => {
    const app = await startApp({ signedIn, away });
    orders.internetDown(app.world);
    await app.until("has no internet connection", 240);
    for (const name of ["Troubleshoot", "Restart your modem", "Next", "It's Unplugged", "Lights Are Off"])
      await app.tap(name);
    await app.until("Plug your modem back in", 160);
    await app.tap("It's plugged in");
    await app.until("No internet connection detected.");
    orders.routerRestarts(app.world, { seconds: 60 });
    await app.wait(90);
    await app.tap("Check your wiring");
    await app.back();
    orders.internetUp(app.world);
    await app.until("is Online", 60);
  },
);

test("from away a phone that reaches nobody is told so, and goes on after a check", async () => {
  const app = await startApp({ signedIn: "cloud", away: true });
  const { carry } = app.world;
  app.world.carry = () => new Promise(() => {});
  await app.until("Your device may not have internet access.", 600);
  app.world.carry = carry;
  await app.tap("Check connection");
  await app.until("is Online");
});

test("a sign-in that times out offers the router's password instead", async () => {
  const app = await startApp({ screen: "vantrel_login/login2" });
  app.sandbox.connectivity.failureToCommunicate();
  await app.sees("Your login request timed out");
  await app.tap(/use router password/);
  await app.seesNo("timed out");
  await app.type("Router Password", app.world.router.account.password);
  await app.tap(/^Log in$/i);
  await app.until("is Online");
});
