/*
 * Serves one stored set of QoS settings in two shapes: the full rules, or a short list of
 * prioritized MAC addresses where the gaming service is offered. A write tells the shapes apart by
 * the request itself, not by the services.
 */
import { type Family, Refusal } from "../call";

const gaming = "/gamingprioritization/GamingPrioritization";

export const qos: Family = {
  "/qos/GetQoSSettings": ({ settings, services }) =>
    services.offers(gaming)
      ? {
          isEnabled: settings.qos.isQoSEnabled,
          macAddresses: settings.qos.deviceRules.map(({ macAddress }) => macAddress),
          maxPrioritizedDevices: settings.qos.maxPrioritizedDevices,
        }
      : settings.qos,
  "/qos/SetQoSSettings": ({ settings: { qos } }, request) => {
    if ("macAddresses" in request) {
      qos.isQoSEnabled = request.isEnabled;
      // The list replaces all device rules, while application rules and bandwidths stay as they
      // were.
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
    // Counts bytes, not characters: "é" takes two.
    const isTooLong = ({ description }: { description: string }) =>
      Buffer.byteLength(description) > qos.maxDescriptionLength;
    if ([...deviceRules, ...applicationRules].some(isTooLong)) throw new Refusal("ErrorDescriptionTooLong");
    // Limits such as maxDescriptionLength are not copied from the request.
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
