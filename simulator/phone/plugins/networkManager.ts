/*
 * Answers the app's questions about Wi-Fi and lets it join or forget networks. The phone holds the
 * state; this plugin keeps only the functions that end its listeners. Actions that need a
 * connection go through joined, which throws when there is none, while getSSID answers with a
 * placeholder name instead.
 */
import type { Phone } from "../phone";
import { type Plugin, Subscription } from "../plugin";
import { type NetworkRecord, quoted } from "../wifi";

/** Milliseconds that a phone takes to join a network, or to find that it cannot. */
const joinTime = 1000;

export function networkManager(phone: Phone): Plugin {
  let stops: (() => void)[] = [];
  const joined = () => {
    if (!phone.network) throw new Error("not connected to Wi-Fi");
    return phone.network;
  };
  const dns = () => ({ dns: [joined().gateway], gateway: joined().gateway });

  return {
    /** The first answer says where the phone is. */
    listenToWiFiChanges: new Subscription((answer) => {
      const tell = (record: NetworkRecord) => answer({ ...record, ssid: quoted(record.ssid) });
      tell(phone.networkRecord);
      const stop = phone.events.on("network", tell);
      stops.push(stop);
      return stop;
    }),
    stopListeningToWiFiChanges() {
      // Ends the listeners of all subscriptions so far, as the app names none in this call.
      for (const stop of stops) stop();
      stops = [];
      return "OK";
    },
    isWiFiRadioOn: () => phone.wifiRadio,
    isWiFiOnAndConnected: () => phone.wifiRadio && phone.network !== undefined,
    async connectToWiFi(ssid: string, password: string) {
      await phone.world.clock.sleep(joinTime);
      // A failed join is an answer, "ERROR", and not a thrown error.
      return phone.join(ssid, password) ? "OK" : "ERROR";
    },
    forgetNetwork: (ssid: string) => phone.forget(ssid),
    getSSID: () => (phone.network ? quoted(phone.network.ssid) : "<unknown ssid>"),
    getGatewayIPAddress: () => joined().gateway,
    getDeviceIPAddress: () => joined().phoneAddress,
    getDNSSettings: dns,
    // Being built on joined, this throws without Wi-Fi rather than giving partial settings.
    getNetworkSettings: () => ({ ...dns(), ipAddress: joined().phoneAddress, ssid: quoted(joined().ssid) }),
    getServerIPAddress: (host: string) => addressOf(phone, host),
    registerNetworkCallback: () => undefined,
    unregisterNetworkCallback: () => undefined,
    forceWifiNetwork: () => undefined,
    toggleSetup: () => undefined,
  };
}

/** The name service: every host has an address of its own, from a range that belongs to nobody. */
function addressOf(phone: Phone, host: string): string {
  // A host of digits and dots is taken as an address and returned even when the phone is offline.
  if (/^[\d.]+$/.test(host)) return host;
  if (!phone.isOnline) throw new Error("host not found");
  // The same host gets the same number each time. The remainder is 0 to 253, so the last part
  // stays within 1 to 254. For the host "a": 7 * 31 + 97 = 314, 314 % 254 = 60, and the address
  // ends in 61.
  const sum = [...host].reduce((total, letter) => (total * 31 + letter.charCodeAt(0)) % 254, 7);
  return `203.0.113.${sum + 1}`;
}
