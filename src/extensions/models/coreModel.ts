/*
 * Declares the models of the router's core settings and creates one of each. A class here mostly
 * names the actions that it reads or writes with and the attributes it starts from; the requests
 * themselves are inherited from `VantrelModel`. The results are exported for direct import, and
 * also gathered in one group that is registered as "core", so that other code can reach them
 * through the registry. The registry's type is taken from that same group, so the two can't drift
 * apart.
 */
import type { DeviceInfo } from "../../corvex-lib/corvex-vrex/actions/core";
import type { DeviceMode } from "../../corvex-lib/corvex-vrex/actions/nodes/smartmode";
import { create } from "../../runtime/create";
import { settings } from "../../runtime/settings";
import {
  adminPasswordModel,
  checkAdminPasswordModel,
  getAdminPasswordAuthStatus,
  nodeAdminPasswordModel,
} from "./adminPasswordModels";
import { shareModels } from "./registry";
import { resetCodeModel } from "./resetCodeModel";
import { VantrelModel } from "./vantrelModel";

class GetDeviceInfo extends VantrelModel<Partial<DeviceInfo>> {
  override readonly getCommand = "/core/GetDeviceInfo";
  /**
   * A function, so `settings.manufacturer` is looked up when the defaults are asked for, not when
   * the class is defined.
   */
  override defaults = () => ({
    manufacturer: settings.manufacturer,
    modelNumber: "",
    hardwareVersion: "",
    description: "",
    serialNumber: "",
    firmwareVersion: "",
    firmwareDate: "",
  });
}

class Reboot extends VantrelModel {
  override readonly setCommand = "/core/Reboot";
}

class OwnedNetworkId extends VantrelModel<{ ownedNetworkID?: string }> {
  override readonly getCommand = "/ownednetwork/GetOwnedNetworkID";
}

/** The router warns until its Wi-Fi has been set up. */
class UnsecuredWiFiWarning extends VantrelModel<{ enabled: boolean }> {
  override readonly getCommand = "/core/GetUnsecuredWiFiWarning";
  override readonly setCommand = "/core/SetUnsecuredWiFiWarning";
  override defaults = () => ({ enabled: false });

  /**
   * Gives the flag alone: whatever else an answer has put among the attributes stays out of the
   * serialized form.
   */
  override toJSON() {
    return { enabled: this.attributes.enabled };
  }
}

class IsAdminPasswordSetByUser extends VantrelModel<{ isAdminPasswordSetByUser?: boolean }> {
  override readonly getCommand = "/nodes/setup/IsAdminPasswordSetByUser";
}

class HealthCheckModules extends VantrelModel<{ supportedHealthCheckModules: string[] }> {
  override readonly getCommand = "/nodes/healthcheck/GetSupportedHealthCheckModules";
  /**
   * With an empty list the check below answers false before the first read, where `undefined`
   * would make it throw.
   */
  override defaults = () => ({ supportedHealthCheckModules: [] as string[] });

  isHealthCheckModuleSupported(name: string): boolean {
    // Compares whole names, with their case.
    return this.attributes.supportedHealthCheckModules.includes(name);
  }
}

/** The role of the node that the app talks to: "Master" for the parent. */
class DeviceModeModel extends VantrelModel<{ mode: DeviceMode | "" }> {
  override readonly getCommand = "/nodes/smartmode/GetDeviceMode";
  override readonly setCommand = "/nodes/smartmode/SetDeviceMode";
  /**
   * Empty means that the role isn't known yet, so a comparison with "Master" fails until an answer
   * is there.
   */
  override defaults = () => ({ mode: "" as const });
  override errorHandlerConfig = { ErrorAlreadyMaster: { ignore: true } };
}

export const getDeviceInfoModel = create(GetDeviceInfo);
export const rebootModel = create(Reboot);
export const ownedNetworkIdModel = create(OwnedNetworkId);
export const unsecuredWiFiWarning = create(UnsecuredWiFiWarning);
/**
 * Not exported, so other modules get it only through the "core" group.
 */
const isAdminPasswordSetByUserModel = create(IsAdminPasswordSetByUser);
export const healthCheckModulesModel = create(HealthCheckModules);
export const deviceMode = create(DeviceModeModel);
export {
  adminPasswordModel,
  checkAdminPasswordModel,
  getAdminPasswordAuthStatus,
  nodeAdminPasswordModel,
  resetCodeModel,
};

const group = {
  getDeviceInfoModel,
  rebootModel,
  adminPasswordModel,
  checkAdminPasswordModel,
  unsecuredWiFiWarning,
  nodeAdminPasswordModel,
  resetCodeModel,
  isAdminPasswordSetByUserModel,
  healthCheckModulesModel,
  ownedNetworkIdModel,
  deviceMode,
  getAdminPasswordAuthStatus,
};

/**
 * This adds the type only. The call of `shareModels` below registers the group at run time, and
 * both must use the same key.
 */
declare module "./registry" {
  interface SharedModels {
    core: typeof group;
  }
}

shareModels("core", group);
