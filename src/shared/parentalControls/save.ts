import { isAlwaysAllowed } from "../../corvex-lib/corvex-util/week";
import { deviceManager } from "../../corvex-lib/device-manager";
import { devicelist } from "../../extensions/models/devicelist";
import type { DeviceModel } from "../../extensions/models/devicelist/deviceModel";
import type { ParentalRuleModel, RuleRecord } from "../../extensions/models/parentalControls/rule";
import { isSameDevice } from "../../extensions/models/parentalControls/rules";
import { parentalControlSettings } from "../../extensions/models/parentalControls/settings";
import { currentRouter, refuseSave } from "../../extensions/models/requests";
import { runSave, type SaveResult } from "../../extensions/saving/runSave";
import { t } from "../../runtime/text/translate";
import { Failure } from "../../vrex-js/failure";
import { editDBSchedule, findSchedule, loadRulesDB, restoreRulesDB } from "../dbManager";
import { determineChangePCstatus, determineSetNewRule, type RuleAction } from "./decisions";
import { isKeptInList, removeDeviceFromParentalControls, setProperty, writeProperties } from "./properties";
import { followSettings, readSettings } from "./read";
import {
  copyOfRule,
  getRuleModel,
  isOwned,
  isScheduleFixRequired,
  ruleKeyOf,
  rulesBeforeSave,
  withinLimit,
} from "./rule";

// Every write of the parental-control settings. The router takes them only as a whole, so each save reads them
// first, and saves run one after the other. None of these functions rejects: the caller shows the outcome.

type Settings = typeof parentalControlSettings.attributes;
type Switches = Partial<
  Pick<
    Settings,
    "isParentalControlEnabled" | "isThreatDetectionEnabled" | "isMaliciousWebsiteDetectionEnabled"
  >
>;
export type SaveOutcome = Pick<SaveResult, "outcome" | "message">;

/** Changes a copy of the rule as the router holds it now, and names the action if there is one. */
export type RuleEdit = (rule: ParentalRuleModel) => RuleAction | undefined;

const { deviceCollection } = devicelist;
/** Milliseconds for which the router is asked whether a write without an answer has arrived */
const searchTime = 20_000;
let lastSave: Promise<unknown> = Promise.resolve();
let triedAddresses = 0;

/** Sets the given switches, and leaves the rules and the other switches as they are. */
export const saveSwitches = (switches: Switches): Promise<SaveOutcome> =>
  enqueue(() => writeSettings(() => switches));

/**
 * Gives the rules the addresses that their devices have got since. Each is tried once: a router may keep fewer of them.
 * Nobody asked for this write, so what else the rules hold stays.
 */
export function addNewAddresses(): void {
  const { newAddresses, isRead } = parentalControlSettings;
  if (newAddresses.size === triedAddresses || !isRead) return;
  triedAddresses = newAddresses.size;
  enqueue(async () => {
    // The devices may still be those of the last run.
    await deviceCollection.look();
    await parentalControlSettings.reread();
    const { rules: held, maxRuleMACAddresses } = parentalControlSettings.attributes;
    parentalControlSettings.verifyRuleMatchDevices();
    const rules = parentalControlSettings.get("rules").map((rule, index) => {
      const macAddresses = new Set([...rule.macAddresses, ...(held[index]?.macAddresses ?? [])]);
      return { ...rule, macAddresses: [...macAddresses].slice(0, maxRuleMACAddresses) };
    });
    await parentalControlSettings.save({ rules }, { isQuiet: true, wait: true });
  }).catch(logFailure);
}

/** Writes the router's rule, then the device's record, then the phone's store. */
export const saveRule = (device: DeviceModel, edit: RuleEdit): Promise<SaveOutcome> =>
  enqueue(() => writeRule(device, edit));

export const removeDevice = (device: DeviceModel): Promise<SaveOutcome> =>
  enqueue(() => writeRule(device, resetRule, { isRemoval: true }));

/** Keeps the device in the list even without a rule. The very first one switches parental controls on. */
export const addDevice = (device: DeviceModel): Promise<void> =>
  enqueue(async () => {
    const isFirst = !deviceCollection.find(isKeptInList);
    await setProperty(device, "showInPCList", "true").catch(logFailure);
    const { isParentalControlEnabled, rules } = parentalControlSettings.attributes;
    if (isFirst && !isParentalControlEnabled && !rules.some(isOwned))
      await writeSettings(() => ({ isParentalControlEnabled: true }));
  });

/** A save was cut off before the device's record, or schedules are off without a week to come back to. */
export const needsRepair = (device: DeviceModel): boolean =>
  isScheduleFixRequired(getRuleModel(device)) ||
  findSchedule(loadRulesDB(), ruleKeyOf(device), currentRouter())?.isUnfinished === true;

/** Brings the device's record and the store in line with the router's rule. */
export const checkScheduleRules = (device: DeviceModel): Promise<unknown> =>
  enqueue(async () => {
    if (!needsRepair(device)) return;
    const rule = getRuleModel(device);
    console.log("PARENTAL CONTROLS :: Fixing schedules settings of rule model");
    tidy(rule);
    await writeProperties(device, rule).then(() => editDBSchedule(currentRouter(), rule), logFailure);
  });

function enqueue<T>(work: () => Promise<T>): Promise<T> {
  const save = lastSave.then(work).finally(followSettings);
  lastSave = save.catch(() => {});
  return save;
}

/** `change` runs once the settings have been read. The shared model takes its values only if the router does. */
function writeSettings(
  change: () => Partial<Settings>,
  alsoRead?: () => Promise<unknown>,
): Promise<SaveResult> {
  let draft = parentalControlSettings;
  const save = async () => {
    await Promise.all([readSettings({ isQuiet: false }), alsoRead?.()]).catch(refuseSave);
    draft = parentalControlSettings.draft();
    draft.set(change());
    await draft.save(null, { isQuiet: true });
  };
  return runSave({ save, readBack: () => draft.readBack() }, { spinner: false, searchTime });
}

async function writeRule(
  device: DeviceModel,
  edit: RuleEdit,
  { isRemoval = false } = {},
): Promise<SaveOutcome> {
  const serialNumber = currentRouter();
  let before = getRuleModel(device);
  let rule = before;
  let settingsBefore = parentalControlSettings.attributes;
  const stored = loadRulesDB();
  const keepUnfinished = () => editDBSchedule(serialNumber, rule, { isUnfinished: true });

  const change = () => {
    before = getRuleModel(device);
    if (before.get("macAddresses").length === 0)
      throw new Failure("refused", { result: "ErrorUnknownDevice" });
    rulesBeforeSave.set(device, before);
    settingsBefore = parentalControlSettings.attributes;
    rule = copyOfRule(before);
    const action = edit(rule);
    // Another client may have switched the rule off, and then the router would ignore the change.
    rule.set("isEnabled", true);
    tidy(rule);
    // Until the device's record is written, the store holds the only copy of a week that is set aside. The app may be
    // closed before that, or never learn whether the router has the rule.
    if (rule.isManuallyBlocked() || rule.isDisabledManually()) keepUnfinished();
    const rules = withinLimit(determineSetNewRule(settingsBefore.rules, rule, action));
    const kept = deviceCollection.filter(isKeptInList);
    const removesLastDevice = isRemoval && kept.length === 1 && kept[0] === device;
    const wasEnabled = settingsBefore.isParentalControlEnabled;
    // A cleared device may come back: its rule leaves parental controls on, but does not keep them off.
    const counted = wasEnabled ? rules : rules.filter(isOwned);
    return {
      rules,
      isParentalControlEnabled: determineChangePCstatus(wasEnabled, {
        rules: counted,
        action,
        removesLastDevice,
      }),
    };
  };

  /** The router has the rule but not the record that explains it. False if the old rule could not be put back. */
  const takeBack = async (): Promise<boolean> => {
    const { rules, isParentalControlEnabled } = settingsBefore;
    const isOwn = ({ macAddresses }: RuleRecord) => isSameDevice(macAddresses, before.get("macAddresses"));
    const { outcome } = await writeSettings(() => ({
      isParentalControlEnabled,
      rules: [
        ...parentalControlSettings.get("rules").filter((other) => !isOwn(other)),
        ...rules.filter(isOwn),
      ],
    }));
    if (outcome === "saved") {
      // A failed write may have arrived all the same.
      await deviceManager.getDevices(true).catch(logFailure);
      await writeProperties(device, before).catch(logFailure);
    }
    await readSettings().catch(logFailure);
    return outcome === "saved";
  };

  // Each property write would start a read of the device list, whose answer could undo the next write.
  devicelist.blockDevicelistRefresh();
  try {
    const result = await writeSettings(change, () => deviceManager.getDevices(true));
    if (result.outcome === "refused") restoreRulesDB(stored);
    if (result.outcome !== "saved") {
      logFailure(result.failure);
      return result;
    }
    try {
      await (isRemoval ? removeDeviceFromParentalControls(device) : writeProperties(device, rule));
    } catch (error) {
      logFailure(error);
      if (await takeBack()) {
        restoreRulesDB(stored);
        return { outcome: "refused", message: t("Your data has not been saved. Please try again.") };
      }
      keepUnfinished();
      return {
        outcome: "refused",
        message: t("Some of your changes have not been saved. Please try again."),
      };
    }
    editDBSchedule(serialNumber, rule);
    console.log("PARENTAL CONTROLS :: SUCCESS SAVING RULE");
    return result;
  } finally {
    rulesBeforeSave.delete(device);
    devicelist.unblockDevicelistRefresh();
    deviceCollection.parse(deviceManager.devices);
  }
}

const resetRule: RuleEdit = (rule) => {
  rule.resetRules();
  return "remove";
};

/** A week is set aside only while there is a reason to, and schedules are off only while there are any. */
function tidy(rule: ParentalRuleModel): void {
  if (isScheduleFixRequired(rule)) rule.setIsDisabledManually(false);
  const isSetAside = rule.isManuallyBlocked() || rule.isDisabledManually();
  if (!isSetAside || isAlwaysAllowed(rule.get("actualWanSchedule"))) rule.set("actualWanSchedule", {});
}

const logFailure = (error: unknown) => console.warn("error saving rules - parental control", error);
