import { expect, test } from "vitest";
import { orders } from "../../simulator/orders";
import { startApp } from "../../testing/startApp";

test("the screens keep clear of a notch", async () => {
  const app = await startApp({ arrange: (world) => orders.phoneHas(world, { cutout: 44 }) });
  await app.wait(5);
  expect(document.documentElement.style.getPropertyValue("--cutout")).toBe("4.4rem");
});
