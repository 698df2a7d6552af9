import { isArdentMesh, treatAsModel } from "../../corvex-lib/corvex-util/nodes";
import { vrex } from "../../corvex-lib/corvex-vrex";
import { type Device, deviceManager } from "../../corvex-lib/device-manager";
import { healthCheckModulesModel } from "../../extensions/models/coreModel";
import { mintReport } from "../../extensions/reports/mintReport";
import { reportFailure } from "../../runtime/failures";

/** A node as a screen hands it on, or as a push notification names it. */
export interface NetworkDevice {
  modelNumber?: string | undefined;
  hardwareVersion?: string | undefined;
  uuid?: string | undefined;
  model?: string | undefined;
  hwVers?: string | undefined;
}

const listed = ({ uuid }: NetworkDevice) => deviceManager.getDeviceByID(uuid?.toLowerCase())?.model;

/** The model, in lower case, whose texts and pictures stand for the node. */
export function getNodeModelNumber(device: NetworkDevice = {}): string {
  const modelNumber = device.modelNumber || listed(device)?.modelNumber || device.model;
  return (treatAsModel(modelNumber) || modelNumber || "qx300").toLowerCase();
}

export function getNodeHardwareVersion(device?: NetworkDevice): string | undefined {
  if (!device) return "1";
  return device.hardwareVersion || listed(device)?.hardwareVersion || device.hwVers;
}

/** Nodes of both lines stand in one home. */
export function isMixedNetworkEnvironment(): boolean {
  const lines = deviceManager.nodes.getAll().map(({ model }) => isArdentMesh(model.modelNumber));
  return new Set(lines).size > 1;
}

/** Who measures the internet's speed: the router, in one of two ways, or a web page. */
export function checkSpeedCheckSupported(): "samknows" | "ookla" | "external" {
  const has = (module: string) => healthCheckModulesModel.isHealthCheckModuleSupported(module);
  if (!has("SpeedTest")) return "external";
  return has("SpeedTestSamKnows") ? "samknows" : "ookla";
}

export const servicesAreSupported = (services: readonly string[]): boolean =>
  services.every((service) => vrex.isServiceSupported(service));

/** What the app notes of the phone it runs on. On a node it would hide what the node is. */
const phoneProperties = ["userDeviceOS", "userDeviceManufacturer", "userDeviceModelNumber"];

const described = ({ deviceID, deviceName, friendlyName, model, nodeType }: Device) => ({
  nodeInformation: { deviceID, deviceName: deviceName || friendlyName, model, nodeType },
});

export function isNodePropertiesCorrupted(deviceID: string | undefined): boolean {
  const node = deviceManager.getDeviceByID(deviceID);
  if (!node || !phoneProperties.some((name) => node.getCustomProperty(name))) return false;
  mintReport.logEvent("Devicelist: Found incorrect Node properties", described(node));
  return true;
}

/** Nobody has to wait: what fails now is found again on the next visit. */
export async function fixNodeCustomProperties(deviceID: string | undefined): Promise<void> {
  const node = deviceManager.getDeviceByID(deviceID);
  if (!node) return;
  try {
    await Promise.all(phoneProperties.map((name) => node.removeCustomProperty(name)));
    console.log("sharedFunctions", "fixNodeCustomProperties: Fixed node custom properties");
    mintReport.logEvent("Devicelist: Fixed incorrect Node properties", described(node));
  } catch (error) {
    reportFailure("fixNodeCustomProperties: Failed to fix node custom properties", error);
  }
}
