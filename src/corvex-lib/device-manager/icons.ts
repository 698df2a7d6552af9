import type { DeviceEntry } from "../corvex-vrex/actions/devicelist";

type Described = Pick<DeviceEntry, "model"> & Partial<Pick<DeviceEntry, "nodeType" | "properties">>;

/** The name of a device's picture: the user's choice, a router's own, or that of its kind. */
export function findDeviceIcon({ model, nodeType, properties = [] }: Described): string {
  const chosen = properties.find(({ name }) => name === "userDeviceIcon")?.value;
  if (chosen) return chosen;
  const isRouter = nodeType !== undefined || model.deviceType === "Infrastructure";
  if (isRouter && model.modelNumber) return `router-${model.modelNumber.toLowerCase()}`;
  return model.deviceType || "generic-device-set";
}
