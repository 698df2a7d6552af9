import * as v from "valibot";
import type { Infer } from "../../../runtime/schema";
import { type ActionsOf, read, takes, write } from "../family";

export const DeviceInfo = v.object({
  modelNumber: v.string(),
  hardwareVersion: v.optional(v.string()),
  /** Any device can answer, and what answers on HTTPS is stored for good. A longer text could fill the storage. */
  serialNumber: v.pipe(v.string(), v.maxLength(100)),
  firmwareVersion: v.optional(v.string()),
  /** URIs of the services that the router offers. They decide what it can do. */
  services: v.array(v.string()),
});
export type DeviceInfo = Infer<typeof DeviceInfo>;

/** Also the `output` of a refused password check. */
export const AdminPasswordAuthStatus = v.object({
  /** 5 without failures, 0 when the account is locked */
  attemptsRemaining: v.optional(v.number()),
  /** Seconds until the next attempt is accepted; may be absent when nobody has to wait */
  delayTimeRemaining: v.optional(v.number()),
});
export type AdminPasswordAuthStatus = Infer<typeof AdminPasswordAuthStatus>;

export const actions = {
  "/core/GetDeviceInfo": read(DeviceInfo),
  "/core/IsServiceSupported": takes<{ serviceName: string }>().gives({ isServiceSupported: v.boolean() }),
  "/core/Reboot": write(),
  /** With `/core/Core7` the password is in the body, else in the authorization header. */
  "/core/CheckAdminPassword": write<{ adminPassword?: string }>(),
  "/core/GetAdminPasswordAuthStatus": read(AdminPasswordAuthStatus),
  "/core/GetAdminPasswordHint": read({ passwordHint: v.optional(v.string()) }),
  "/core/SetAdminPassword": write<{ adminPassword: string; passwordHint?: string }>(),
  "/core/IsAdminPasswordDefault": read({ isAdminPasswordDefault: v.boolean() }),
  /** True while the router is not configured yet. */
  "/core/GetUnsecuredWiFiWarning": read({ enabled: v.optional(v.boolean()) }),
  "/core/SetUnsecuredWiFiWarning": write<{ enabled: boolean }>(),
  "/core/GetDataUploadUserConsent": read({ userConsent: v.boolean() }),
  "/core/SetDataUploadUserConsent": write<{ userConsent: boolean }>(),
};

declare module "../actions" {
  interface VrexActions extends ActionsOf<typeof actions> {}
}
