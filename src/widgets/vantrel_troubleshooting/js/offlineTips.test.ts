import { expect, test } from "vitest";
import { startApp } from "../../../../testing/startApp";

test("an offline node in the tree leads to its tips, where it is removed", async () => {
  const app = await startApp({
    signedIn: "local",
    scene: "officeOffline",
    screen: "vantrel_router_admin/nodes",
  });
  await app.tap("Office");
  await app.sees("Let's check a few things");
  await app.tap("Remove node from network");
  await app.tap("Remove this node");
  await app.until("Your Office node has been removed from your network.");
  expect(app.world.router.devices.find("Office")).toBeUndefined();
});
