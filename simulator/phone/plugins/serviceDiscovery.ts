import type { Phone } from "../phone";
import { type Plugin, Subscription } from "../plugin";

/** Milliseconds until devices have answered the question who is there. */
const answerTime = 150;

/** What the devices on the phone's network announce over mDNS. Routers do it for both of their services. */
export function serviceDiscovery(phone: Phone): Plugin {
  const stops = new Map<string, () => void>();
  return {
    reInit: () => undefined,
    watch: new Subscription((answer, type: string, domain: string) => {
      const stop = phone.world.clock.after(answerTime, () => {
        for (const { hostName: name, address } of phone.routers) {
          if (name === undefined) continue;
          const service = { name, type, domain, port: 443, hostname: `${name}.${domain}`, txtRecord: {} };
          answer({ action: "added", service: { ...service, ipv4Addresses: [] } });
          answer({ action: "resolved", service: { ...service, ipv4Addresses: [address] } });
        }
      });
      stops.set(type, stop);
      return stop;
    }),
    unwatch: (type: string) => stops.get(type)?.(),
  };
}
