import { test } from "vitest";
import { startSetup } from "../../../../../testing/setupUser";

test("the search for a child tells how long it takes, and so does its joining", async () => {
  const user = await startSetup({ scene: "newNodePluggedIn", signedIn: "local" });
  await user.startFromMenu(/^Add a node to/);
  await user.goTo("doneBooting");
  await user.app.tap("Node light is solid");
  await user.app.until("Looking for your child nodes");
  await user.app.sees("This could take up to a minute.");
  await user.app.until("Adding your child nodes");
  await user.app.sees("This could take from 4 to 6 minutes");
});
