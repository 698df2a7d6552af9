import { speedCheckOf } from "../router/actions/healthcheck";
import { type Scene, services } from "../scene";
import type { World } from "../world";

export const trafficOrders = {
  /** What the router's speed check will measure: `ping` in milliseconds, the others in Mbps. */
  lineMeasures(
    { router }: World,
    { ping, download, upload }: { ping?: number; download?: number; upload?: number },
  ) {
    const { line } = speedCheckOf(router);
    if (ping !== undefined) line.latency = ping;
    if (download !== undefined) line.downloadBandwidth = download * 1000;
    if (upload !== undefined) line.uploadBandwidth = upload * 1000;
  },
};

export const trafficScenes = {
  withoutSpeedTest: ({ router }) => {
    router.settings.healthCheckModules = [];
  },
  /** The router can favour video calls, and has a rule that was added on its own web pages. */
  videoCalls: ({ router }) => {
    router.services.switch("/lvvp/LVVP", true);
    const portRanges = [{ protocol: "UDP" as const, firstPort: 5060, lastPort: 5061 }];
    router.settings.qos.applicationRules = [{ description: "Home phone", trafficType: "Voice", portRanges }];
  },
  mobileGaming: services({ "/qos/QoS": false, "/gamingprioritization/GamingPrioritization": true }),
  /** A full list of forwarded ports; every tenth rule is off. */
  fiftyPortRules: ({ router: { settings } }) => {
    settings.singlePorts.rules = Array.from({ length: 50 }, (_, index) => ({
      isEnabled: index % 10 !== 9,
      description: `Server ${index + 1}`,
      protocol: "TCP",
      internalServerIPAddress: settings.lan.dhcpSettings.firstClientIPAddress,
      externalPort: 8001 + index,
      internalPort: 80,
    }));
  },
} satisfies Record<string, Scene>;
