/*
 * Checks `decide` against a table of situations, each with the decision it must lead to and the
 * context fields that bring it about. Fields that a row leaves out come from `freshContext`, where
 * the cloud has not answered and nothing has failed.
 */
import { expect, test } from "vitest";
import { freshContext, type IceMachineContext } from "./context";
import { decide } from "./decision";

const online = { wanStatus: "Connected", connectionStatus: "InternetConnected" } as const;
/**
 * A cloud sign-in needs more than `isCloudAvailable`: with that flag alone the decision is
 * CLOUDDOWN, even with the line up.
 */
const cloudWell = { isCloudAvailable: true, isCloudAPIAvailable: true, isCloudInReach: true };
const cloud = { loginType: "cloud", networkId: "harbour-home-1" } as const;

// Several rows differ by one field. For a cloud sign-in, `hasDeviceInfoError` alone gives
// DEVICEOFFLINE; with `isCloudInReach` it becomes CLOUDDOWN, with `isBehindRouter` OFFLINE, and
// with `isSetup` ONLINE.
test.each<[string, string, Partial<IceMachineContext>]>([
  ["all is well", "ONLINE", { credentials: cloud, device: online, ...cloudWell }],
  ["a local sign-in needs no cloud", "ONLINE", { credentials: { loginType: "local" }, device: online }],
  [
    "only the cloud could tell, and has a failure",
    "ONLINE",
    { credentials: { loginType: "local" }, isCloudInReach: true },
  ],
  ["half a cloud is none", "CLOUDDOWN", { credentials: cloud, device: online, isCloudAvailable: true }],
  ["nothing is known of the router", "ONLINE", { credentials: cloud, device: {}, ...cloudWell }],
  [
    "a line without internet",
    "OFFLINE",
    { credentials: cloud, device: { ...online, connectionStatus: "NoWANConnection" }, ...cloudWell },
  ],
  ["an account without a network", "DEVICEOFFLINE", { credentials: { loginType: "cloud" }, device: {} }],
  ["from afar, nothing answers", "DEVICEOFFLINE", { credentials: cloud, hasDeviceInfoError: true }],
  [
    "from afar, the cloud answers with a failure",
    "CLOUDDOWN",
    { credentials: cloud, hasDeviceInfoError: true, isCloudInReach: true },
  ],
  [
    "from afar, the router does not answer",
    "OFFLINE",
    { credentials: { ...cloud, token: "t" }, hasDeviceInfoError: true, ...cloudWell },
  ],
  [
    "from afar, the sign-in had no connection until now",
    "ONLINE",
    { credentials: { ...cloud, token: "" }, hasDeviceInfoError: true, ...cloudWell },
  ],
  [
    "at home, the router does not answer",
    "OFFLINE",
    { credentials: cloud, hasDeviceInfoError: true, isBehindRouter: true },
  ],
  ["the user goes on without internet", "ONLINE", { credentials: cloud, device: {}, hasSeenOffline: true }],
  ["a setup has the screens", "ONLINE", { credentials: cloud, hasDeviceInfoError: true, isSetup: true }],
])("%s: %s", (_, decision, fields) => {
  // The row's fields are spread last, so its `device` replaces the empty one as a whole.
  expect(decide({ ...freshContext, device: {}, ...fields } as IceMachineContext)).toBe(decision);
});
