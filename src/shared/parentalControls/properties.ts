import { deviceManager } from "../../corvex-lib/device-manager";
import { propertyOf } from "../../corvex-lib/device-manager/describe";
import type { DeviceModel } from "../../extensions/models/devicelist/deviceModel";
import type { ParentalRuleModel } from "../../extensions/models/parentalControls/rule";
import { checkedWrite } from "../../extensions/saving/checkedWrite";
import { Failure } from "../../vrex-js/failure";
import { getBlockedDaysEncoded } from "./keptWeek";

// What a rule cannot hold is kept in the router's record of the device, so that every phone sees it.

const flags = ["blockAllManually", "disabledManually"] as const;
const names = ["disabledManually", "blockAllManually", "showInPCList", "actualWanSchedule"] as const;
type PropertyName = (typeof names)[number];

/** The library knows a write at once; a list from an earlier run is known only to the model. */
export const getProperty = (device: DeviceModel, name: PropertyName): string | undefined =>
  propertyOf((device.getDevice() ?? device.attributes).properties ?? [], name);

export const hasFlag = (device: DeviceModel, name: (typeof flags)[number]): boolean =>
  getProperty(device, name) === "true";

/** The device stays in the list of controlled devices without a rule. */
export const isKeptInList = (device: DeviceModel): boolean => Boolean(getProperty(device, "showInPCList"));

/** Without a value the property is removed. */
export async function setProperty(device: DeviceModel, name: PropertyName, value?: string): Promise<void> {
  const record = device.getDevice();
  if (!record) throw new Failure("refused", { result: "ErrorUnknownDevice" });
  await checkedWrite({
    save: () =>
      value === undefined ? record.removeCustomProperty(name) : record.setCustomProperty(name, value),
    readBack: async () => {
      await deviceManager.getDevices(true);
      return getProperty(device, name) === value;
    },
  });
}

/** Writes where the device's record differs from the rule: the flags first, then the week that is set aside. */
export async function writeProperties(device: DeviceModel, rule: ParentalRuleModel): Promise<void> {
  for (const flag of flags) {
    if (hasFlag(device, flag) !== rule.get(flag)) await setProperty(device, flag, String(rule.get(flag)));
  }
  const week = getBlockedDaysEncoded(rule.get("actualWanSchedule"));
  if (week === getProperty(device, "actualWanSchedule")) return;
  const write = setProperty(device, "actualWanSchedule", week);
  // A week that is left over does no harm without a flag.
  const counts = flags.some((flag) => rule.get(flag));
  await (counts ? write : write.catch(logFailedRemoval));
}

/** A failure is only logged: the rule has gone already. */
export async function removeDeviceFromParentalControls(device: DeviceModel): Promise<void> {
  const present = names.filter((name) => getProperty(device, name));
  await Promise.all(present.map((name) => setProperty(device, name).catch(logFailedRemoval)));
}

const logFailedRemoval = (error: unknown) =>
  console.warn("PARENTAL CONTROLS :: A device property was not removed", error);
