import { create } from "../../../runtime/create";
import { VantrelModel } from "../vantrelModel";

interface DfsSettings {
  isDFSSupported: boolean;
  isDFSEnabled: boolean;
}

/** Whether the router may use channels that it has to leave for a radar. */
class Dfs extends VantrelModel<DfsSettings> {
  override readonly getCommand = "/wirelessap/GetDFSSettings";
  override readonly setCommand = "/wirelessap/SetDFSSettings";
  override defaults = (): DfsSettings => ({ isDFSSupported: false, isDFSEnabled: false });

  override toJSON() {
    return { isDFSEnabled: this.attributes.isDFSEnabled };
  }
}

interface MloSettings {
  isMLOSupported: boolean;
  isMLOEnabled: boolean;
}

/** Whether new devices may use several bands at once. */
class Mlo extends VantrelModel<MloSettings> {
  override readonly getCommand = "/wirelessap/GetMLOSettings";
  override readonly setCommand = "/wirelessap/SetMLOSettings";
  override defaults = (): MloSettings => ({ isMLOSupported: false, isMLOEnabled: false });

  override toJSON() {
    return { isMLOEnabled: this.attributes.isMLOEnabled };
  }
}

export const dfs = create(Dfs);
export const mlo = create(Mlo);
