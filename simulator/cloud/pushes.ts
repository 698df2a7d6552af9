import type { DeviceEntry } from "../../src/corvex-lib/corvex-vrex/actions/devicelist";
import { featureState } from "../featureState";
import { type Push, pushClientOf, receivePush } from "../phone/plugins/push";
import type { Router } from "../router/router";
import type { World } from "../world";
import type { Cloud } from "./cloud";

const categories: Readonly<Record<string, string>> = {
  DEVICE_LEFT_NETWORK: "nodes",
  MOTION_SENSE_EVENT: "motionSense",
  VREX_REBOOT: "VREX_REBOOT",
};
const watchInterval = 1000;
/** Milliseconds beyond a restart's length after which a silent router counts as offline */
const grace = 15_000;

const pushesOf = featureState("pushes", (_cloud: object) => ({
  lastEventAt: 0,
  isWatching: false,
  /** Messages for a phone without internet */
  undelivered: [] as Push[],
}));

/** What the cloud saw of a home when it last looked */
const seenOf = featureState("seenByCloud", (router: Router) => ({
  isLineUp: isLineUp(router),
  reachedAt: router.world.clock.now(),
  isReportedOffline: false,
  onlineChildren: onlineChildren(router),
}));

const isLineUp = (router: Router) => router.line !== "Disconnected" && router.world.internet.up;
const children = ({ devices }: Router) => devices.nodes.filter(({ isAuthority }) => !isAuthority);
const onlineChildren = (router: Router) =>
  children(router).flatMap(({ deviceID, connections }) => (connections.length > 0 ? [deviceID] : []));

/** The event types that the cloud pushes to any phone, sorted */
export const subscribedTypes = ({ cloud }: World): string[] =>
  cloud.messages.subscriptions.flatMap(({ eventType, actions }) => actions.map(() => eventType)).sort();

/** Sends a message to whichever phone has this token now. */
export function sendPush(cloud: Cloud, deviceToken: string, push: Push): void {
  const { phone } = cloud.world;
  if (pushClientOf(phone).token !== deviceToken) return;
  if (phone.isOnline) receivePush(phone, push);
  else pushesOf(cloud).undelivered.push(push);
}

/** Pushes an event of a home to the verified phones of its owner that have subscribed to it. */
export function pushEvent({ world, networkId }: Router, eventType: string, fields: object = {}): void {
  const { cloud, clock } = world;
  const state = pushesOf(cloud);
  state.lastEventAt = Math.max(clock.now(), state.lastEventAt + 1);
  const additionalData = { eventType, utcTimestamp: new Date(state.lastEventAt).toISOString(), ...fields };
  const owner = cloud.networks.find((network) => network.networkId === networkId)?.owner;
  const targets = owner?.preferences.notifications?.notification ?? [];
  const actions = cloud.messages.subscriptions
    .filter((subscription) => subscription.networkId === networkId && subscription.eventType === eventType)
    .flatMap((subscription) => subscription.actions);

  for (const { smartDeviceId, deviceToken, isVerified } of cloud.messages.phones.values()) {
    const payload = `{"type": "PUSH","value": "${smartDeviceId}"}`;
    const isSubscribed = eventType === "WEB" || actions.some((action) => action["payload"] === payload);
    if (isVerified && isSubscribed && targets.some(({ value }) => value === smartDeviceId)) {
      sendPush(cloud, deviceToken, { additionalData, category: categories[eventType] });
    }
  }
}

/** The fields by which an event names a node, the parent by default */
export function aboutNode(router: Router, node: DeviceEntry | undefined = router.devices.nodes[0]) {
  const name = node?.properties.find((property) => property.name === "userDeviceName")?.value;
  const networkDevice = {
    networkId: router.networkId,
    friendlyName: name ?? node?.friendlyName,
    model: node?.model.modelNumber,
    hwVers: node?.model.hardwareVersion,
    serialNumber: node?.unit.serialNumber,
    uuid: node?.deviceID,
    ssid: router.networkName,
  };
  return { networkDevice };
}

/** From the first verified phone on, the cloud looks for events in every home. */
export function watchHomes(cloud: Cloud): void {
  const state = pushesOf(cloud);
  if (state.isWatching) return;
  state.isWatching = true;
  const { clock, phone, routers } = cloud.world;
  const look = () => {
    if (phone.isOnline) for (const push of state.undelivered.splice(0)) receivePush(phone, push);
    for (const router of routers) reportChanges(router);
    clock.after(watchInterval, look);
  };
  look();
}

function reportChanges(router: Router): void {
  const seen = seenOf(router);
  const now = router.world.clock.now();
  if (seen.isLineUp !== isLineUp(router)) {
    seen.isLineUp = !seen.isLineUp;
    pushEvent(router, "ROUTER_WAN_STATUS_CHANGE", { status: seen.isLineUp ? "UP" : "DOWN" });
  }
  if (router.isOnline) {
    const online = onlineChildren(router);
    for (const node of children(router)) {
      const hasLeft = seen.onlineChildren.includes(node.deviceID) && !online.includes(node.deviceID);
      if (hasLeft) pushEvent(router, "DEVICE_LEFT_NETWORK", aboutNode(router, node));
    }
    Object.assign(seen, { reachedAt: now, isReportedOffline: false, onlineChildren: online });
  } else if (!seen.isReportedOffline && now - seen.reachedAt > router.timing.restart + grace) {
    seen.isReportedOffline = true;
    pushEvent(router, "ROUTER_OFFLINE", aboutNode(router));
  }
}
