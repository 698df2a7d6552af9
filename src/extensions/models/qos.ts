import type {
  GamingPrioritizationSettings,
  QosApplicationRule,
  QosDeviceRule,
  QosSettings,
  SetQosRequest,
} from "../../corvex-lib/corvex-vrex/actions/qos";
import type { Answer } from "../../corvex-lib/corvex-vrex/contract";
import { create } from "../../runtime/create";
import { Collection } from "../../runtime/mvc/collection";
import { Model } from "../../runtime/mvc/model";
import { shareUnchanged } from "../../runtime/paths";
import { shareModels } from "./registry";
import { VantrelModel } from "./vantrelModel";
import { outputOf } from "./wireTypes";

/** A device whose traffic goes first */
export class DeviceRuleModel extends Model<QosDeviceRule> {
  override idAttribute = "macAddress";
  override defaults = () => ({ macAddress: "", priority: "High", trafficType: "Video", description: "" });
}

/** An application whose traffic goes first */
export class ApplicationRuleModel extends Model<QosApplicationRule> {
  override defaults = (): QosApplicationRule => ({ portRanges: [], trafficType: "Video", description: "" });
}

class DeviceRulesCollection extends Collection<DeviceRuleModel> {
  override model = DeviceRuleModel;
}

class ApplicationRulesCollection extends Collection<ApplicationRuleModel> {
  override model = ApplicationRuleModel;
}

type QoSForm = SetQosRequest & Partial<QosSettings>;

/**
 * What goes first on the way to the internet. Screens edit the two collections and copy them into the attributes of
 * the same names, which are what is written. Some routers keep only a switch and a list of devices.
 */
class QoSSettings extends VantrelModel<QoSForm, QosSettings | GamingPrioritizationSettings> {
  override readonly getCommand = "/qos/GetQoSSettings";
  override readonly setCommand = "/qos/SetQoSSettings";
  override defaults = (): QoSForm => ({
    isQoSEnabled: false,
    isQoSAutoPrioritizingEnabled: false,
    upstreamBandwidthbps: 0,
    downstreamBandwidthbps: 0,
    deviceRules: [],
    applicationRules: [],
  });
  readonly deviceRules = create(DeviceRulesCollection);
  readonly applicationRules = create(ApplicationRulesCollection);

  override initialize(): void {
    super.initialize();
    this.on("complete", () => this.emit("complete.getQoSSettings", this));
  }

  override parse(answer: Answer<QosSettings | GamingPrioritizationSettings>): Partial<QoSForm> | undefined {
    const output = outputOf(answer) as QosSettings | GamingPrioritizationSettings | undefined;
    // A write is answered with nothing that could be shown.
    if (!output || Object.keys(output).length === 0) return undefined;
    const settings = "macAddresses" in output ? fromGaming(output) : output;
    refill(this.deviceRules, settings.deviceRules);
    refill(this.applicationRules, settings.applicationRules);
    return settings;
  }

  override toJSON(): Partial<SetQosRequest> | GamingPrioritizationSettings {
    const { isQoSEnabled, deviceRules } = this.attributes;
    if (this.isServiceSupported("/gamingprioritization/GamingPrioritization")) {
      return { isEnabled: isQoSEnabled, macAddresses: deviceRules.map(({ macAddress }) => macAddress) };
    }
    return Object.fromEntries(Object.entries(this.attributes).filter(([name]) => !name.startsWith("max")));
  }
}

/** Rules that are as they were announce nothing: a quiet poll draws nothing. */
function refill(
  collection: DeviceRulesCollection | ApplicationRulesCollection,
  rules: readonly object[] = [],
): void {
  const shown: readonly object[] = collection.models.map(({ attributes }) => attributes);
  const next = rules.map((rule, index) => ({ ...shown[index], ...rule }));
  if (shareUnchanged(shown, next) !== shown) collection.reset(rules as never);
}

const fromGaming = ({ isEnabled, macAddresses }: GamingPrioritizationSettings): Partial<QoSForm> => ({
  isQoSEnabled: isEnabled,
  deviceRules: macAddresses.map((macAddress) => ({ macAddress }) as QosDeviceRule),
});

/** Whether video calls go first */
class LvvpSettings extends VantrelModel<{ isEnabled: boolean }> {
  override readonly getCommand = "/lvvp/GetLVVPSettings";
  override readonly setCommand = "/lvvp/SetLVVPSettings";
  override defaults = () => ({ isEnabled: false });

  override toJSON() {
    return { isEnabled: this.attributes.isEnabled };
  }
}

export const qosSettingsModel = create(QoSSettings);
export const lvvpSettingsModel = create(LvvpSettings);

const group = { qosSettingsModel, DeviceRuleModel, ApplicationRuleModel, lvvpSettingsModel };

declare module "./registry" {
  interface SharedModels {
    qos: typeof group;
  }
}

shareModels("qos", group);
