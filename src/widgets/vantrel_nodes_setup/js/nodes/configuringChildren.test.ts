import { test } from "vitest";
import { orders } from "../../../../../simulator/orders";
import { startSetup } from "../../../../../testing/setupUser";

test.each([
  ["without", 0],
  ["with", 1],
] as const)(
  "the search for a child %s a cable tells how long it takes, and so does its joining",
  async (_, count) => {
    const user = await startSetup({
      scene: "newNodePluggedIn",
      signedIn: "local",
      arrange: (world) => orders.cablesAre(world, { node: 1, count }),
    });
    await user.startFromMenu(/^Add a node to/);
    await user.goTo("doneBooting");
    await user.app.tap("Node light is solid");
    await user.app.until("Looking for your child nodes");
    await user.app.sees("This could take up to a minute.");
    await user.app.until("Adding your child nodes");
    await user.app.sees("This could take from 4 to 6 minutes");
  },
);
