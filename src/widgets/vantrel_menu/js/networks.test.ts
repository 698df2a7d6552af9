import { test } from "vitest";
import { orders } from "../../../../simulator/orders";
import { startApp } from "../../../../testing/startApp";

test("a network that the account gets meanwhile can be chosen", async () => {
  const app = await startApp({ signedIn: "cloud" });
  await app.wait(10);
  await app.tap("Menu");
  await app.wait(1);
  await app.back();
  orders.accountGetsNetwork(app.world, { name: "Summer House" });
  await app.tap("Menu");
  await app.tap("Harbour Home");
  await app.until("Summer House");
});
