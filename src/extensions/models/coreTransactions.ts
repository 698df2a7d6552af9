/*
 * Puts together the reads of the start-up transaction and leaves it to `Transaction` to send them
 * and hand out the answers. The list is built from the fixed members, the optional ones whose
 * service the router offers, and the parental controls, in this order. The same list tells the
 * vrex library which read actions it may cache. The device collection fetches `startUp` after a
 * sign-in and with its polls.
 */
import { create } from "../../runtime/create";
import { adminPasswordModel, deviceMode, healthCheckModulesModel, ownedNetworkIdModel } from "./coreModel";
import { getScheduledRebootSettings } from "./diagnosticsModel";
import { portRangeForwardingRules, portRangeTriggeringRules, singlePortForwardingRules } from "./firewall";
import { getLocalTime } from "./localeModel";
import { getNetworkConnectionsCollection } from "./networkConnectionsModel";
import { parentalControlSettings } from "./parentalControls";
import { lvvpSettingsModel, qosSettingsModel } from "./qos";
import { shareModels } from "./registry";
import {
  connectionTypeModel,
  homekitServiceModel,
  iPv6SettingsModel,
  lanSettingsModel,
  nightModeSettings,
  nodeLightSettings,
  powerTableModel,
  timeZoneModel,
  userConsentModel,
} from "./routerAdminModel";
import { type Member, Transaction } from "./transaction";
import { VantrelModel } from "./vantrelModel";
import { macSettings } from "./WANSettingsModel";
import { dfs, macFilterModel, mlo, scheduler, wpsServerStatus } from "./wireless";

/** Keeps the WAN settings fresh in the cache, for the models that read them by themselves. */
class GetWANSettingsTrans extends VantrelModel {
  override readonly getCommand = "/router/GetWANSettings";
}

const getWanSettingsTrans = create(GetWANSettingsTrans);

/**
 * Asked of every router. `connectionTypeModel` is among them but goes outside the transaction, so
 * 13 of these 14 are sent in it.
 */
const always: readonly Member[] = [
  // Must come first: anywhere else in a transaction this read deadlocks the router.
  macFilterModel,
  macSettings,
  wpsServerStatus,
  ownedNetworkIdModel,
  connectionTypeModel,
  iPv6SettingsModel,
  getWanSettingsTrans,
  getNetworkConnectionsCollection,
  lanSettingsModel,
  singlePortForwardingRules,
  portRangeForwardingRules,
  portRangeTriggeringRules,
  getLocalTime,
  timeZoneModel,
];

/** Read only where the router lists one of the services. */
const optional: readonly [member: Member, ...services: string[]][] = [
  [healthCheckModulesModel, "/nodes/healthcheck/HealthCheckManager", "/healthcheck/HealthCheckManager"],
  [adminPasswordModel, "/core/Core3"],
  [qosSettingsModel, "/qos/QoS", "/gamingprioritization/GamingPrioritization"],
  [lvvpSettingsModel, "/lvvp/LVVP"],
  [scheduler, "/wirelessscheduler/WirelessScheduler"],
  [dfs, "/wirelessap/DynamicFrequencySelection"],
  [mlo, "/wirelessap/MultiLinkOperation"],
  [userConsentModel, "/core/Core4"],
  [homekitServiceModel, "/homekit/HomeKit"],
  [deviceMode, "/nodes/smartmode/SmartMode"],
  [powerTableModel, "/powertable/PowerTable"],
  [getScheduledRebootSettings, "/diagnostics/ScheduledReboot"],
  [nightModeSettings, "/routerleds/RouterLEDs3"],
  [nodeLightSettings, "/routerleds/RouterLEDs4"],
];

/** Reads the router's main settings: after sign-in, with every poll of the device list, and after a long pause. */
class StartUp extends Transaction {
  /**
   * Read by itself after the transaction. If this read fails, the whole run fails and no model
   * gets its answer.
   */
  override dontTransactArray = [connectionTypeModel];
  /**
   * Lets a run succeed although a member of the transaction fails: that member is repaired or left
   * out.
   */
  override canDoWithout = true;
  override modelArray = (): readonly Member[] => {
    // Must come before the list is used: it settles which action the parental controls read with,
    // and `readAction` is looked up below.
    parentalControlSettings.chooseActions();
    // One listed service is enough: the QoS settings are read with either "/qos/QoS" or
    // "/gamingprioritization/GamingPrioritization".
    const offered = optional.filter(([, ...services]) =>
      services.some((service) => this.vrex.isServiceSupported(service)),
    );
    const members = [...always, ...offered.map(([member]) => member), parentalControlSettings];
    // Keyed by action, so members that share a read action, like the two for the LEDs, make a
    // single entry.
    const supportedForCaching = Object.fromEntries(members.map(({ readAction }) => [readAction, true]));
    this.vrex.setOptions({ supportedForCaching });
    return members;
  };
}

export const startUp = create(StartUp);

const group = { startUp };

declare module "./registry" {
  interface SharedModels {
    coreTransactions: typeof group;
  }
}

// Runs when the module is loaded, so importing it is enough to register the group.
shareModels("coreTransactions", group);
