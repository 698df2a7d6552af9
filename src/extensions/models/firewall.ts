import type {
  PortRangeForwardingRule,
  PortRangeTriggeringRule,
  SinglePortForwardingRule,
} from "../../corvex-lib/corvex-vrex/actions/firewall";
import { type RuleSet, ruleSet, ruleSetInterop } from "../../corvex-lib/validation";
import type { FieldConfig } from "../../corvex-lib/vrex-field-config/field";
import { firewallFields } from "../../corvex-lib/vrex-field-config/firewall";
import { create } from "../../runtime/create";
import { markupText, t, text } from "../../runtime/text/translate";
import type { ErrorTable } from "../errorHandler/errorTable";
import { protocols } from "../stringsMap/firewall";
import { shareModels } from "./registry";
import { type AnyModel, VantrelCollection } from "./vantrelCollection";
import { VantrelModel } from "./vantrelModel";
import type { WithTexts } from "./wireTypes";

interface Limits {
  maxRules: number;
  maxDescriptionLength: number;
}

const limits: Limits = { maxRules: 50, maxDescriptionLength: 32 };

/** A rule without a visible name would be an empty row. */
const description: RuleSet = {
  ...ruleSet.applicationName,
  fn: (name) => (String(name).trim() === "" ? t("This field can't be empty.") : undefined),
};

const byDevice = {
  fields: { internalServerIPAddress: { optionalLink: text("Select a device") } },
  lists: { protocol: { options: { src: ["UDP", "TCP", "Both"] }, display: { values: protocols } } },
  rules: { description, internalServerIPAddress: ruleSet.ipAddressRequired },
};

/** One rule for ports. `Ports` are held as texts, as their fields have them. */
class PortRule<Rule extends object, Ports extends string> extends VantrelModel<WithTexts<Rule, Ports>, Rule> {
  override fieldConfig = firewallFields;
  /** What the kind of rule adds to the fields */
  protected readonly ownFields: FieldConfig = {};
  override formBuilderExtend = (): FieldConfig => ({
    ...this.ownFields,
    description: { maxlength: this.maxlength() },
  });

  /** Bytes that the router takes as a description, the same for all kinds */
  maxlength(): number {
    return singlePortForwardingRules.defaults.maxDescriptionLength ?? limits.maxDescriptionLength;
  }
}

type SinglePorts = "externalPort" | "internalPort";

class SinglePortForwarding extends PortRule<SinglePortForwardingRule, SinglePorts> {
  override toInteger = ["externalPort", "internalPort"];
  override defaults = () => ({
    isEnabled: true,
    description: "",
    protocol: "Both" as const,
    internalServerIPAddress: "",
    externalPort: "",
    internalPort: "",
  });
  override ownFields = byDevice.fields;
  override listBuilder = byDevice.lists;
  override validation = { ...byDevice.rules, externalPort: ruleSet.port, internalPort: ruleSet.port };
}

type RangePorts = "firstExternalPort" | "lastExternalPort";

class PortRangeForwarding extends PortRule<PortRangeForwardingRule, RangePorts> {
  override toInteger = ["firstExternalPort", "lastExternalPort"];
  override defaults = () => ({
    isEnabled: true,
    description: "",
    protocol: "Both" as const,
    internalServerIPAddress: "",
    firstExternalPort: "",
    lastExternalPort: "",
  });
  override ownFields = byDevice.fields;
  override listBuilder = byDevice.lists;
  override validation = {
    ...byDevice.rules,
    firstExternalPort: ruleSetInterop.firstExternalPort(),
    lastExternalPort: ruleSetInterop.lastExternalPort("computeValue"),
  };
}

type TriggerPorts = "firstTriggerPort" | "lastTriggerPort" | "firstForwardedPort" | "lastForwardedPort";

/** Opens ports while a device uses others. */
class PortRangeTriggering extends PortRule<PortRangeTriggeringRule, TriggerPorts> {
  override toInteger = ["firstTriggerPort", "lastTriggerPort", "firstForwardedPort", "lastForwardedPort"];
  override defaults = () => ({
    isEnabled: true,
    description: "",
    firstTriggerPort: "",
    lastTriggerPort: "",
    firstForwardedPort: "",
    lastForwardedPort: "",
  });
  override validation = {
    description,
    firstTriggerPort: ruleSetInterop.firstTriggerPort(),
    lastTriggerPort: ruleSetInterop.lastTriggerPort("computeValue"),
    firstForwardedPort: ruleSetInterop.firstForwardedPort(),
    lastForwardedPort: ruleSetInterop.lastForwardedPort("computeValue"),
  };
}

/** The router replaces its list by what it gets: save it with `forceSave`. */
class PortRules<M extends AnyModel> extends VantrelCollection<M, Limits> {
  override outputKey = "rules";
  override defaults: Partial<Limits> = limits;
  override errorHandlerConfig: ErrorTable = {
    ErrorRulesOverlap: {
      message: markupText(
        "The rule cannot be saved because this port/protocol combination is in use in another rule.",
      ),
      element: ".form",
    },
    ErrorInvalidInternalServerIPAddress: { message: markupText("Invalid IP Address"), element: ".form" },
  };
}

class SinglePortForwardingRules extends PortRules<SinglePortForwarding> {
  override readonly getUrl = "/firewall/GetSinglePortForwardingRules";
  override readonly setUrl = "/firewall/SetSinglePortForwardingRules";
  override model = SinglePortForwarding;
}

class PortRangeForwardingRules extends PortRules<PortRangeForwarding> {
  override readonly getUrl = "/firewall/GetPortRangeForwardingRules";
  override readonly setUrl = "/firewall/SetPortRangeForwardingRules";
  override model = PortRangeForwarding;
}

class PortRangeTriggeringRules extends PortRules<PortRangeTriggering> {
  override readonly getUrl = "/firewall/GetPortRangeTriggeringRules";
  override readonly setUrl = "/firewall/SetPortRangeTriggeringRules";
  override model = PortRangeTriggering;
}

export const singlePortForwardingRules = create(SinglePortForwardingRules);
export const portRangeForwardingRules = create(PortRangeForwardingRules);
export const portRangeTriggeringRules = create(PortRangeTriggeringRules);
export {
  PortRangeForwarding as portRangeForwardingModel,
  PortRangeTriggering as portRangeTriggeringModel,
  SinglePortForwarding as singlePortForwardingModel,
};

const group = {
  singlePortForwardingModel: SinglePortForwarding,
  portRangeForwardingModel: PortRangeForwarding,
  portRangeTriggeringModel: PortRangeTriggering,
  singlePortForwardingRules,
  portRangeForwardingRules,
  portRangeTriggeringRules,
};

declare module "./registry" {
  interface SharedModels {
    firewall: typeof group;
  }
}

shareModels("firewall", group);
