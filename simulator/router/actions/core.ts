/*
 * Answers the router's core actions: its identity, its services, a reboot, the admin password and
 * two stored switches. A handler's return value becomes the output, and a thrown `Refusal` the
 * error result. The password actions share the router's one account, which counts the wrong tries
 * between requests.
 */
import { baseUrl } from "../../../src/corvex-lib/corvex-vrex/actions";
import { type Family, Refusal } from "../call";
import { firmware } from "../entries";

export const core: Family = {
  "/core/GetDeviceInfo": (router) => ({
    manufacturer: "Vantrel",
    modelNumber: router.node.modelNumber,
    hardwareVersion: "1",
    description: "Mesh Wi-Fi router",
    serialNumber: router.node.serialNumber,
    ...firmware,
    firmwareVersion: router.devices.entries[0]?.unit.firmwareVersion ?? firmware.firmwareVersion,
    services: [...router.services].map((service) => baseUrl + service),
  }),

  "/core/IsServiceSupported": ({ services }, { serviceName }) => ({
    isServiceSupported: services.offers(serviceName.replace(/^\/vrex/, "")),
  }),

  "/core/Reboot": (_router, _request, call) => call.interrupts("DeviceRestart"),

  "/core/CheckAdminPassword": ({ account, services }, { adminPassword }, { isAdmin }) => {
    // Without Core7 the password in the request is not looked at: the caller's own standing
    // decides, and no try is counted.
    if (!services.offers("/core/Core7")) {
      if (!isAdmin) throw new Refusal("_ErrorUnauthorized");
      return;
    }
    if (adminPassword === undefined) throw new Refusal("_ErrorInvalidInput");
    // Counts the try, so it may run only once per request. The status is read afterwards: the
    // first wrong password reports 4 attempts remaining and a delay of 5 seconds.
    const result = account.check(adminPassword);
    if (result === "delayed") throw new Refusal("ErrorPasswordCheckDelayed", account.status);
    if (result === "wrong") throw new Refusal("ErrorInvalidAdminPassword", account.status);
  },

  "/core/GetAdminPasswordAuthStatus": ({ account }) => account.status,
  "/core/GetAdminPasswordHint": ({ account }) => ({ passwordHint: account.hint }),
  "/core/SetAdminPassword": ({ account }, { adminPassword, passwordHint }) => {
    if (!adminPassword) throw new Refusal("ErrorInvalidAdminPassword");
    // A request without a hint leaves the old hint in place.
    account.change(adminPassword, passwordHint);
  },
  "/core/IsAdminPasswordDefault": ({ account }) => ({ isAdminPasswordDefault: account.isDefault }),

  "/core/GetUnsecuredWiFiWarning": ({ settings }) => ({ enabled: settings.unsecuredWiFiWarning }),
  "/core/SetUnsecuredWiFiWarning": ({ settings }, { enabled }) => {
    settings.unsecuredWiFiWarning = enabled;
  },
  "/core/GetDataUploadUserConsent": ({ settings }) => ({ userConsent: settings.userConsent }),
  "/core/SetDataUploadUserConsent": ({ settings }, { userConsent }) => {
    settings.userConsent = userConsent;
  },
};
