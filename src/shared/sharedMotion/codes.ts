import type { StopReason } from "../../extensions/motion/records";

/** The codes that users see, and tell support */
export const DisplayErrorCodes = {
  ErrorEngineStopedUnexpectedly: "M100",
  ErrorVantreCloudAuthenticationFailed: "M102",
  ErrorDeviceIsNotRegistered: "M104",
  ErrorNetworkTopologyChanged: "M105",
  ErrorNoRealtimeData: "M106",
} as const;

export type DisplayErrorCode = (typeof DisplayErrorCodes)[keyof typeof DisplayErrorCodes];

/** For usage reports only */
export const ErrorCodesDescriptions: Readonly<Record<DisplayErrorCode, string>> = {
  M100: "The engine is neither running nor online: it is disabled, or gave no reason",
  M102: "The motion service answered 403: its authentication with the cloud timed out",
  M104: "The motion service answered 404: the device is not registered",
  M105: "The engine is neither running nor online: the topology changed, or devices were added or removed",
  M106: "No live data came from the push channel for 15 seconds",
};

export const EngineStopReasons = {
  TopologyChanged: "topoChanged",
  BotsAdded: "addBots",
  BotsRemoved: "removeBots",
  Disabled: "disabled",
} as const satisfies Record<string, StopReason>;
