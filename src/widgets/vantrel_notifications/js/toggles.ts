import { vrex } from "../../../corvex-lib/corvex-vrex";
import { type EventType, NOTIF_TYPE } from "../../../extensions/notifications/notificationStrings";
import { text } from "../../../runtime/text/translate";

/** One switch of the screen */
export interface Toggle {
  kind: "wan" | "offline" | "motionSense" | "precursor";
  label: string;
  /** What a tap switches. The switch is on if all of them are. */
  types: readonly [EventType, ...EventType[]];
  isOn: boolean;
  isPending: boolean;
  /** The list of types that the last tap sent, by which its results are recognised */
  lastChange?: readonly EventType[];
  timeout?: ReturnType<typeof setTimeout>;
}

const toggle = (kind: Toggle["kind"], label: string, ...types: Toggle["types"]): Toggle => ({
  kind,
  label,
  types,
  isOn: false,
  isPending: false,
});

/** The switches that the signed-in router has, all off */
export function createToggles(isMesh: boolean): Toggle[] {
  const reportsOffline = isMesh || /RV7[23]50/i.test(vrex.cache.deviceInfo?.modelNumber ?? "");
  const sensesMotion = vrex.isServiceSupported("/motionsensing/MotionSensing");
  const ofChildren = isMesh ? [NOTIF_TYPE.DEVICE_LEFT_NETWORK] : [];
  return [
    toggle("wan", text("There is no internet connection"), NOTIF_TYPE.WAN_CHANGED),
    reportsOffline &&
      toggle("offline", text("A child node is offline"), NOTIF_TYPE.ROUTER_OFFLINE, ...ofChildren),
    sensesMotion && toggle("motionSense", text("Motion alerts are triggered"), NOTIF_TYPE.MOTION_SENSE),
    toggle("precursor", text("There are key updates from Vantrel"), NOTIF_TYPE.PRECURSOR),
  ].filter((shown) => shown !== false);
}
