/*
 * Puts two subscriptions straight into the simulated cloud and deletes one through its model.
 * Having a second one shows that the id in the path decides, and that the network's other
 * subscriptions are left alone.
 */
import { expect, test } from "vitest";
import { startApp } from "../../../../testing/startApp";

test("a subscription is deleted by its id, and the others stay", async () => {
  const app = await startApp({ signedIn: "cloud" });
  const { subscriptions } = app.world.cloud.messages;
  for (const eventSubscriptionId of ["a", "b"]) {
    subscriptions.push({ eventSubscriptionId, networkId: "home", eventType: "ROUTER_OFFLINE", actions: [] });
  }
  const { eventSubscriptionDeleteModel } = await import("./notifications");
  await app.finish(eventSubscriptionDeleteModel({ subscriptionId: "a" }).save());
  expect(subscriptions.map(({ eventSubscriptionId }) => eventSubscriptionId)).toEqual(["b"]);
});
