import { globalEvent } from "../../../runtime/globalEvent";

/** Reads what the screens show of the router anew, after a long absence. Goes on whatever fails. */
export async function readRouterData(): Promise<void> {
  const [{ getDeviceInfoModel }, { startUp }, { devicelist }] = await Promise.all([
    import("../../../extensions/models/coreModel"),
    import("../../../extensions/models/coreTransactions"),
    import("../../../extensions/models/devicelist"),
  ]);
  const information = getDeviceInfoModel.fetch();
  globalEvent.emit("refreshCache");
  await Promise.allSettled([information]);
  await Promise.allSettled([startUp.fetch(), devicelist.deviceCollection.look()]);
}
