/*
 * Lists the devices the router knows, edits their properties and deletes offline ones.
 */
import { type Family, Refusal } from "../call";

export const devicelist: Family = {
  "/devicelist/GetDevices": ({ devices }, { sinceRevision }) => devices.list(sinceRevision),
  "/devicelist/SetDeviceProperties": ({ devices }, request) => {
    const { deviceID, propertiesToModify = [], propertiesToRemove = [] } = request;
    const entry = devices.find(deviceID);
    if (!entry) throw new Refusal("ErrorUnknownDevice");
    // Changed names are dropped along with the removed ones and then appended anew, so a changed
    // property does not appear twice.
    const replaced = new Set([...propertiesToRemove, ...propertiesToModify.map(({ name }) => name)]);
    const properties = [...entry.properties.filter(({ name }) => !replaced.has(name)), ...propertiesToModify];
    // The limit applies to the resulting list and is tested before the assignment. An entry
    // without a limit can hold no properties.
    if (properties.length > (entry.maxAllowedProperties ?? 0)) throw new Refusal("ErrorTooManyProperties");
    entry.properties = properties;
    devices.touch(entry);
  },
  "/devicelist/DeleteOfflineDevices": ({ devices }, { deviceIDs }) => ({
    deletedDeviceIDs: devices.deleteOffline(deviceIDs),
  }),
};
