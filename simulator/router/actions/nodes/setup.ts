import { type Family, Refusal } from "../../call";
import { routerTime } from "../../clock";

export const setup: Family = {
  "/nodes/setup/IsAdminPasswordSetByUser": ({ account }) => ({
    isAdminPasswordSetByUser: account.isSetByUser,
  }),
  "/nodes/setup/VerifyRouterResetCode": ({ recovery, settings }, { resetCode }) => {
    const wasLocked = recovery.lockedUntil !== undefined;
    if (recovery.check(resetCode)) return;
    const { lockedUntil, attemptsRemaining } = recovery;
    if (!wasLocked || lockedUntil === undefined)
      throw new Refusal("ErrorInvalidResetCode", { attemptsRemaining });
    const isLockoutIndefinite = lockedUntil === Number.POSITIVE_INFINITY;
    throw new Refusal("ErrorConsecutiveInvalidResetCodeEntered", {
      isLockoutIndefinite,
      ...(!isLockoutIndefinite && { lockoutExpirationTime: routerTime(settings.clock, lockedUntil) }),
    });
  },
  "/nodes/setup/SetAdminPassword": ({ account, recovery }, { adminPassword, passwordHint, resetCode }) => {
    if (!recovery.check(resetCode)) {
      throw new Refusal("ErrorInvalidResetCode", { attemptsRemaining: recovery.attemptsRemaining });
    }
    if (!adminPassword) throw new Refusal("ErrorInvalidAdminPassword");
    account.recover(adminPassword, passwordHint);
  },

  "/nodes/setup/GetInternetConnectionStatus": ({ world, line, isCablePlugged }) => ({
    connectionStatus: !isCablePlugged
      ? "NoPortConnected"
      : line !== "Connected"
        ? "NoWANConnection"
        : world.internet.up
          ? "InternetConnected"
          : "NoInternetConnection",
  }),
  "/nodes/setup/GetWANDetectionStatus": ({ line, settings }) => ({
    wanStatus: line,
    detectedWANType: settings.wan.wanType,
  }),
  "/nodes/setup/GetPortConnectionStatus": ({ isCablePlugged, settings: { wanPort } }) => ({
    portConnectionStatus: [1, 2].map((portId) => ({
      portId,
      connectionState: isCablePlugged && portId === wanPort ? "Connected" : "Disconnected",
    })),
  }),
  "/nodes/setup/GetWANPort": ({ settings }) => ({ portId: settings.wanPort }),
  "/nodes/setup/SetWANPort": ({ settings }, { portId }, call) => {
    settings.wanPort = portId;
    call.interrupts("WANInterruption");
  },

  "/nodes/setup/GetSimpleWiFiSettings": ({ settings: { radios } }) => ({
    simpleWiFiSettings: radios.radios.map(({ band, settings }) => ({
      band,
      ssid: settings.ssid,
      security: settings.security,
      passphrase: settings.wpaPersonalSettings?.passphrase ?? "",
    })),
  }),
  "/nodes/setup/SetSimpleWiFiSettings": ({ settings: { radios } }, { simpleWiFiSettings }, call) => {
    for (const { band, ssid, security, passphrase } of simpleWiFiSettings) {
      const radio = radios.radios.find((candidate) => candidate.band === band);
      if (radio) Object.assign(radio.settings, { ssid, security, wpaPersonalSettings: { passphrase } });
    }
    call.interrupts("WirelessInterruption");
  },
  "/nodes/setup/SetUserAcknowledgedAutoConfiguration": () => {},
};
