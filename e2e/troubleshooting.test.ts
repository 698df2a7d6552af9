/*
 * Walks through the two troubleshooters, one for a slow connection and one for none at all. In the
 * first, each check leads away to another screen and has to bring the user back to the list. In
 * the second, the test plays the home's part, and its orders must fall between the right taps, as
 * the app reacts to what the router and the line are doing.
 */
import { test } from "vitest";
import { orders } from "../simulator/orders";
import { person } from "./person";

test("Maya finds the internet slow, checks speed and channels, and comes back each time", async () => {
  const maya = await person({ signedIn: "local" });
  await maya.tap("Internet slow?");
  await maya.tap("Start");
  await maya.tap("Check internet speeds");
  await maya.tap("Router to Internet");
  await maya.tap("Start Speed Check");
  await maya.until("multiple Ultra HD movies");
  await maya.tap("Done");
  // The speed check must be marked as done on return, so progress has to survive the visit to the
  // other screen.
  await maya.sees("Checked");
  await maya.checkAccess();

  await maya.tap("Optimize channels");
  await maya.tap("Scan Channels");
  await maya.until("Technical details", 300);
  await maya.tap("Done");
  await maya.tap("Continue");
  await maya.sees("Now let's check your devices");
  await maya.checkAccess();
  await maya.tap("Continue");
  await maya.tap("Close Troubleshooter");
  await maya.sees("Internet slow?");
});

test("Leo has no internet, restarts modem and node as he is told, and is connected again", async () => {
  const leo = await person({ signedIn: "local", screen: "vantrel_troubleshooting/startCheckYourSetup" });
  orders.internetDown(leo.world);
  await leo.tap("Everything Is Connected");
  await leo.until("Unplug your modem and parent node");
  // The restart is ordered before the tap that claims it, so the router is already away when the
  // app starts to wait.
  orders.routerRestarts(leo.world, { seconds: 170 });
  await leo.tap("I've Done This");
  await leo.sees("Leave your parent node unplugged.");
  await leo.checkAccess();
  await leo.until("Next, plug in your parent node", 160);
  await leo.tap("I've Done This");
  // The line comes back only after the parent node is said to be plugged in, so "Connected!" has
  // to come from a fresh look and not from an earlier one.
  orders.internetUp(leo.world);
  await leo.until("Connected!");
  await leo.until("Internet slow?");
});
