/*
 * Gathers the wireless models into one group, registers it as "wireless" when this module is
 * loaded, and exports the same models for direct import. `SharedModels` takes its type from the
 * group, so an entry added there is typed in the registry too.
 */
import { shareModels } from "../registry";
import { bandSteeringSettings } from "./bandSteering";
import { macFilterModel } from "./macFilter";
import { nodeSettings } from "./nodeSettings";
import { Radio } from "./radio";
import { RadioCollection, radioCollection } from "./radioCollection";
import { scheduler } from "./scheduler";
import { dfs, mlo } from "./switches";
import { wps, wpsServerStatus } from "./wps";

const group = {
  Radio,
  RadioCollection,
  radioCollection,
  bandSteeringSettings,
  macFilterModel,
  nodeSettings,
  wps,
  wpsServerStatus,
  dfs,
  mlo,
  scheduler,
};

declare module "../registry" {
  interface SharedModels {
    wireless: typeof group;
  }
}

shareModels("wireless", group);

export {
  bandSteeringSettings,
  dfs,
  macFilterModel,
  mlo,
  nodeSettings,
  Radio,
  RadioCollection,
  radioCollection,
  scheduler,
  wps,
  wpsServerStatus,
};
