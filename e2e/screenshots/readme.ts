// The README's pictures, taken by `npm run screenshots`. `npm test` leaves them alone.
import { test } from "vitest";
import { orders } from "../../simulator/orders";
import { goThroughSetup } from "../../testing/throughSetup";
import { type Person, person } from "../person";

/**
 * Each key becomes the file name of a picture, and its function walks a new person to the screen
 * that is to be shown. The walk ends with the person returned, still open, because the picture is
 * taken afterwards.
 */
const pictures: Record<string, () => Promise<Person>> = {
  async setup() {
    const user = await person({ scene: "newHome" });
    await goThroughSetup(user, { to: "Connect the router to your modem" });
    return user;
  },
  dashboard: () => person({ signedIn: "local", scene: "bedtime" }),
  async nodes() {
    const user = await person({ signedIn: "local", scene: "meshOfEight" });
    await user.tap("Nodes");
    await user.sees(user.screen.getByLabel("Weak signal"));
    return user;
  },
  async motion() {
    const user = await person({ signedIn: "cloud", scene: "motionQuiet", screen: "vantrel_monitoring" });
    await user.tap(/^Close$/);
    // The movement is ordered only once the Close button has been tapped, so the quiet scene comes
    // first and the detection shows up live.
    orders.somebodyMoves(user.world, { near: "Kitchen speaker", seconds: 600, strength: 80 });
    await user.until("Motion Detected");
    await user.wait(10);
    return user;
  },
};

// Every entry is a test of its own, so one walk that fails costs only its own picture. The key
// fills %s as well as the path, as in docs/screenshots/nodes.png.
test.each(Object.entries(pictures))("%s", async (name, reach) => {
  const user = await reach();
  // Tiles and pictures come after their screen.
  await user.wait(3);
  await user.screenshot(`docs/screenshots/${name}.png`);
});
