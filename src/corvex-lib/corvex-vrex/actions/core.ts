export interface DeviceInfo {
  manufacturer: string;
  modelNumber: string;
  hardwareVersion: string;
  description: string;
  serialNumber: string;
  firmwareVersion: string;
  firmwareDate: string;
  /** URIs of the services that the router offers. They decide what it can do. */
  services: string[];
}

/** Also the `output` of a refused password check. */
export interface AdminPasswordAuthStatus {
  /** 5 without failures, 0 when the account is locked */
  attemptsRemaining: number;
  /** Seconds until the next attempt is accepted */
  delayTimeRemaining: number;
}

declare module "../actions" {
  interface VrexActions {
    "/core/GetDeviceInfo": Action<Empty, DeviceInfo>;
    "/core/IsServiceSupported": Action<{ serviceName: string }, { isServiceSupported: boolean }>;
    "/core/Reboot": Action<Empty, Empty>;
    /** With `/core/Core7` the password is in the body, else in the authorization header. */
    "/core/CheckAdminPassword": Action<{ adminPassword?: string }, Empty>;
    "/core/GetAdminPasswordAuthStatus": Action<Empty, AdminPasswordAuthStatus>;
    "/core/GetAdminPasswordHint": Action<Empty, { passwordHint: string }>;
    "/core/SetAdminPassword": Action<{ adminPassword: string; passwordHint?: string }, Empty>;
    "/core/IsAdminPasswordDefault": Action<Empty, { isAdminPasswordDefault: boolean }>;
    /** True while the router is not configured yet. */
    "/core/GetUnsecuredWiFiWarning": Action<Empty, { enabled: boolean }>;
    "/core/SetUnsecuredWiFiWarning": Action<{ enabled: boolean }, Empty>;
    "/core/GetDataUploadUserConsent": Action<Empty, { userConsent: boolean }>;
    "/core/SetDataUploadUserConsent": Action<{ userConsent: boolean }, Empty>;
  }
}
