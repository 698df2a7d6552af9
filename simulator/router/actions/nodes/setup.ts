/*
 * Answers the setup actions around the admin password, the internet connection, the ports and the
 * simple Wi-Fi settings. The reset code is checked by `recovery`, once to verify it and again when
 * the password is set, so the second step does not rely on the first. Status answers are derived
 * from the router's present line, link and modem. Changes to the WAN port or the Wi-Fi also report
 * the interruption that they cause to the call.
 */
import { type Family, Refusal } from "../../call";
import { routerTime } from "../../clock";
import { checkRadio } from "../wirelessap";

export const setup: Family = {
  "/nodes/setup/IsAdminPasswordSetByUser": ({ account }) => ({
    isAdminPasswordSetByUser: account.isSetByUser,
  }),
  "/nodes/setup/VerifyRouterResetCode": ({ recovery, settings }, { resetCode }) => {
    // Read before the check, which may itself change the lock; the two values are needed to tell
    // an old lock from a new one.
    const wasLocked = recovery.lockedUntil !== undefined;
    if (recovery.check(resetCode)) return;
    const { lockedUntil, attemptsRemaining } = recovery;
    // The wrong code that causes a lock is still answered as an invalid code with the attempts
    // remaining. Only a try that meets an existing lock reports the lockout.
    if (!wasLocked || lockedUntil === undefined)
      throw new Refusal("ErrorInvalidResetCode", { attemptsRemaining });
    // An endless lock has no time that could be formatted, so the expiration is left out of the
    // answer.
    const isLockoutIndefinite = lockedUntil === Number.POSITIVE_INFINITY;
    throw new Refusal("ErrorConsecutiveInvalidResetCodeEntered", {
      isLockoutIndefinite,
      ...(!isLockoutIndefinite && { lockoutExpirationTime: routerTime(settings.clock, lockedUntil) }),
    });
  },
  "/nodes/setup/SetAdminPassword": ({ account, recovery }, { adminPassword, passwordHint, resetCode }) => {
    // The code is judged before the password, so with both wrong the caller learns of the code
    // first. Nothing is changed unless both pass.
    if (!recovery.check(resetCode)) {
      throw new Refusal("ErrorInvalidResetCode", { attemptsRemaining: recovery.attemptsRemaining });
    }
    if (!adminPassword) throw new Refusal("ErrorInvalidAdminPassword");
    account.recover(adminPassword, passwordHint);
  },

  "/nodes/setup/GetInternetConnectionStatus": ({ world, ipv4Line: line, hasLink }) => ({
    connectionStatus: !hasLink
      ? "NoPortConnected"
      : line === "Disconnected"
        ? "NoWANConnection"
        : line === "Connected" && world.internet.up
          ? "InternetConnected"
          : "NoInternetConnection",
  }),
  "/nodes/setup/GetWANDetectionStatus": ({ ipv4Line: line, modem, settings }) => ({
    wanStatus: line,
    detectedWANType: modem.detectedType(settings.wan),
  }),
  "/nodes/setup/GetPortConnectionStatus": ({ hasLink, hasExtraCable, cablePort, services, settings }) => {
    // The port that holds the cable wins over the one in the settings, which is only the fallback.
    const modemPort = cablePort ?? settings.wanPort;
    // Older versions of the service name just one port; from the fifth on, both ports are listed
    // with their state. With the modem on port 2, port 2 follows `hasLink` and port 1 follows
    // `hasExtraCable`.
    if (!services.offers("/nodes/setup/Setup5")) return { portId: modemPort };
    return {
      portConnectionStatus: [1, 2].map((portId) => ({
        portId,
        connectionState: (portId === modemPort ? hasLink : hasExtraCable) ? "Connected" : "Disconnected",
      })),
    };
  },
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
    // Worked on as a copy, so a refusal at a later radio leaves the stored radios untouched, even
    // those handled before it.
    const changed = structuredClone(radios.radios);
    for (const { band, ssid, security, passphrase } of simpleWiFiSettings) {
      // One entry applies to every radio of its band; an entry for a band that no radio has
      // changes nothing.
      for (const radio of changed.filter((candidate) => candidate.band === band)) {
        if (!radio.supportedSecurityTypes.includes(security)) throw new Refusal("ErrorUnsupportedSecurity");
        // Assigned first and checked after, which is harmless only because this is the copy. The
        // WPA settings are replaced as a whole, not merged.
        checkRadio(Object.assign(radio.settings, { ssid, security, wpaPersonalSettings: { passphrase } }));
      }
    }
    radios.radios = changed;
    call.interrupts("WirelessInterruption");
  },
  "/nodes/setup/SetUserAcknowledgedAutoConfiguration": () => {},
};
