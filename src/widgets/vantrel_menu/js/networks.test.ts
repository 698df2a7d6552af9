/*
 * Checks that the menu offers the choice of network to a cloud user even when it learns late that
 * there is a second one.
 */
import { test } from "vitest";
import { orders } from "../../../../simulator/orders";
import { startApp } from "../../../../testing/startApp";

test("a network that the account gets meanwhile can be chosen", async () => {
  const app = await startApp({ signedIn: "cloud" });
  await app.wait(10);
  await app.tap("Menu");
  await app.wait(1);
  await app.back();
  // The menu has been opened once already, so the second opening has to notice the new network.
  orders.accountGetsNetwork(app.world, { name: "Summer House" });
  await app.tap("Menu");
  await app.tap("Harbour Home");
  await app.until("Summer House");
});

test("the other network can be chosen in a menu that was opened before the sign-in had ended", async () => {
  const app = await startApp({ signedIn: "cloud", scene: "twoHomes" });
  await app.wait(10);
  // The slow token answer keeps the sign-in unfinished after the restart, so the menu opens before
  // it ends.
  orders.answer(app.world, { action: "POST /authorization-service/oauth/v2/token", delay: 2000 });
  await app.restart();
  await app.tap("Menu");
  await app.wait(5);
  await app.tap("Harbour Home");
  await app.until(() => app.path === "vantrel_login/networkSelectPage", 5);
});
