import type { Family } from "../call";

const gaming = "/gamingprioritization/GamingPrioritization";

export const qos: Family = {
  "/qos/GetQoSSettings": ({ settings, services }) =>
    services.offers(gaming)
      ? {
          isEnabled: settings.qos.isQoSEnabled,
          macAddresses: settings.qos.deviceRules.map(({ macAddress }) => macAddress),
        }
      : settings.qos,
  "/qos/SetQoSSettings": ({ settings: { qos } }, request) => {
    if ("macAddresses" in request) {
      qos.isQoSEnabled = request.isEnabled;
      qos.deviceRules = request.macAddresses.map((macAddress) => ({
        macAddress,
        priority: "High",
        trafficType: "Video",
        description: "",
      }));
      return;
    }
    const { isQoSEnabled, isQoSAutoPrioritizingEnabled, deviceRules, applicationRules } = request;
    const { upstreamBandwidthbps, downstreamBandwidthbps } = request;
    Object.assign(qos, {
      isQoSEnabled,
      isQoSAutoPrioritizingEnabled,
      upstreamBandwidthbps,
      downstreamBandwidthbps,
      deviceRules,
      applicationRules,
    });
  },
};
