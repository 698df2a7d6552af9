import "./globals";

/** The phone, as the app sees it. */
export interface DeviceRecord {
  os: "android" | "ios" | "web";
  isKindle: boolean;
  /** The operating system's version text. */
  version: string;
  /** The app runs in the native shell, not in a plain browser. */
  isNative: boolean;
}

/** Reads the shell's record; a plain browser has none. */
function readDevice(): DeviceRecord {
  const platform = window.device?.platform.toLowerCase() ?? "web";
  const isKindle = platform === "amazon-fireos";
  const os = isKindle || platform === "android" ? "android" : platform === "ios" ? "ios" : "web";
  return { os, isKindle, version: window.device?.version ?? "", isNative: window.nativeShell !== undefined };
}

/** The device record of this run. `refreshDevice` fills it once the shell is ready. */
export const device: DeviceRecord = readDevice();

export function refreshDevice(): DeviceRecord {
  return Object.assign(device, readDevice());
}

/** The bridge to the iOS host, if the app runs under one. */
export const host = () => (device.os === "android" ? undefined : window.Bridge);
