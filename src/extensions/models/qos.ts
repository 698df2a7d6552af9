import { vrex } from "../../corvex-lib/corvex-vrex";
import type {
  GamingPrioritizationSettings,
  QosDeviceRule,
  QosSettings,
  SetQosRequest,
} from "../../corvex-lib/corvex-vrex/actions/qos";
import type { Answer } from "../../corvex-lib/corvex-vrex/contract";
import { create } from "../../runtime/create";
import { shareModels } from "./registry";
import { isUnanswered } from "./requests";
import { VantrelModel } from "./vantrelModel";
import { outputOf } from "./wireTypes";

/** One of the two kinds of priority. They exclude each other, so they are written together. */
class PriorityModel<Form extends object, Wire extends object = Form> extends VantrelModel<Form, Wire> {
  /** Reads that overlap the write are dropped, as during a save of the model's own. */
  async whileWritten(write: () => Promise<unknown>): Promise<void> {
    const { shared, attributes } = this;
    await shared.history.during(write).catch((failure: unknown) => {
      if (isUnanswered(failure)) shared.forgetRead();
      throw failure;
    });
    shared.deleteCache();
    this.commit(attributes);
  }
}

type QoSForm = SetQosRequest & Pick<QosSettings, "maxPrioritizedDevices" | "maxDescriptionLength">;

const applicationRule = { portRanges: [], trafficType: "Video", description: "" };
const deviceRule = { priority: "High", trafficType: "Video", description: "" };

/** What goes first on the way to the internet. Some routers keep only a switch and a list of devices. */
class QoSSettings extends PriorityModel<QoSForm, QosSettings | GamingPrioritizationSettings> {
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

  override initialize(): void {
    super.initialize();
    this.on("complete", () => this.emit("complete.getQoSSettings", this));
  }

  override parse(answer: Answer<QosSettings | GamingPrioritizationSettings>): Partial<QoSForm> | undefined {
    const output = outputOf(answer) as QosSettings | GamingPrioritizationSettings | undefined;
    // A write is answered with nothing that could be shown.
    if (!output || Object.keys(output).length === 0) return undefined;
    if ("macAddresses" in output) return fromGaming(output);
    const { deviceRules = [], applicationRules = [] } = output;
    return {
      ...output,
      deviceRules: deviceRules.map((rule) => ({ ...deviceRule, ...rule })),
      applicationRules: applicationRules.map((rule) => ({ ...applicationRule, ...rule })),
    };
  }

  override toJSON(): Partial<SetQosRequest> | GamingPrioritizationSettings {
    const { isQoSEnabled, deviceRules } = this.attributes;
    if (this.isServiceSupported("/gamingprioritization/GamingPrioritization")) {
      return { isEnabled: isQoSEnabled, macAddresses: deviceRules.map(({ macAddress }) => macAddress) };
    }
    return Object.fromEntries(Object.entries(this.attributes).filter(([name]) => !name.startsWith("max")));
  }
}

const fromGaming = ({
  isEnabled,
  macAddresses,
  ...limits
}: GamingPrioritizationSettings): Partial<QoSForm> => ({
  ...limits,
  isQoSEnabled: isEnabled,
  deviceRules: macAddresses.map((macAddress) => ({ macAddress }) as QosDeviceRule),
});

/** Whether video calls go first */
class LvvpSettings extends PriorityModel<{ isEnabled: boolean }> {
  override readonly getCommand = "/lvvp/GetLVVPSettings";
  override readonly setCommand = "/lvvp/SetLVVPSettings";
  override defaults = () => ({ isEnabled: false });

  override toJSON() {
    return { isEnabled: this.attributes.isEnabled };
  }
}

/** Whether the router knows any kind of priority */
export const hasPriority = (): boolean =>
  ["/qos/QoS", "/lvvp/LVVP", "/gamingprioritization/GamingPrioritization"].some((service) =>
    vrex.isServiceSupported(service),
  );

export const qosSettingsModel = create(QoSSettings);
export const lvvpSettingsModel = create(LvvpSettings);

/** Writes drafts in one transaction. The shared models take them once the router has accepted it. */
export async function saveTogether(drafts: readonly (QoSSettings | LvvpSettings)[]): Promise<void> {
  const transaction = vrex.transaction();
  for (const draft of drafts) transaction.add(draft.setCommand, draft.toJSON() as never);
  const sent = transaction.send();
  await Promise.all(drafts.map((draft) => draft.whileWritten(() => sent)));
}

const group = { qosSettingsModel, lvvpSettingsModel };

declare module "./registry" {
  interface SharedModels {
    qos: typeof group;
  }
}

shareModels("qos", group);
