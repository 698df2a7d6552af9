import type { PermissionStatus } from "../permission-diagnostics/definitions";

/** Bytes as they cross the native bridge: Base64 */
export type EncodedBytes = string;

/** One advertisement. The first report of a scan has the status "scanStarted" and nothing else. */
export interface ScanReport {
  status: "scanStarted" | "scanResult";
  /** The MAC address on Android, an opaque id on iOS */
  address?: string;
  name?: string;
  rssi?: number;
  /** The raw record on Android */
  advertisement?: EncodedBytes | { manufacturerData?: EncodedBytes };
}

/** What a running scan answers. A failure ends it. */
export type ScanEvent = ScanReport | { status: "scanFailed"; message: string };

export interface Characteristic {
  address: string;
  service: string;
  characteristic: string;
}

/** What a subscription answers: "subscribed" first, "disconnected" last. */
export type Notification =
  { status: "subscribed" | "disconnected" } | { status: "subscribedResult"; value: EncodedBytes };

/** The phone's Bluetooth LE central. Every operation may reject. */
export interface BluetoothLePlugin {
  /** The radio is on. */
  isEnabled(): Promise<boolean>;
  /** Android asks the user and switches the radio on; iOS always rejects. */
  enable(): Promise<void>;
  getAuthorizationStatus(): Promise<PermissionStatus>;
  /** The system asks the user. Takes as long as the user does. */
  requestAuthorization(): Promise<PermissionStatus>;
  /** Reports the devices that advertise one of the services, until `stopScan`. Throws where there is no radio. */
  startScan(services: readonly string[], onEvent: (event: ScanEvent) => void): void;
  stopScan(): Promise<void>;
  connect(address: string): Promise<void>;
  /** Reads the services of a connected device; its characteristics cannot be used before. */
  discover(address: string): Promise<void>;
  subscribe(to: Characteristic, onNotification: (notification: Notification) => void): void;
  /** At most 20 bytes. Resolves when the device has acknowledged them. */
  write(to: Characteristic, value: EncodedBytes): Promise<void>;
  disconnect(address: string): Promise<void>;
  /** Frees what the system keeps for a device. */
  close(address: string): Promise<void>;
}

export const encodedStringToBytes = (text: EncodedBytes): Uint8Array =>
  Uint8Array.from(atob(text), (letter) => letter.charCodeAt(0));

export const bytesToEncodedString = (bytes: Uint8Array): EncodedBytes => btoa(String.fromCharCode(...bytes));
