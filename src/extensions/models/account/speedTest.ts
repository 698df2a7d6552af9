import { create } from "../../../runtime/create";
import { Model } from "../../../runtime/mvc/model";
import { shareModels } from "../registry";

/** The last result of the speed check, as its screen shows it */
class SpeedTestModel extends Model<{ latency: string; download: string; upload: string }> {
  override defaults = () => ({ latency: "--", download: "---", upload: "---" });
}

interface Measurement {
  /** The router's time of the last good check */
  speedTimestamp: string;
  errorCode: string;
  running: boolean;
  /** The user has started the running check by hand. */
  isManual: boolean;
  /** Nothing can be prioritized while a check starts. */
  userActionDisabled: boolean;
  error: boolean;
}

/** What the prioritization of devices knows of the line */
class DevicePrioritizationSpeedTestModel extends Model<Measurement> {
  override defaults = (): Measurement => ({
    speedTimestamp: "",
    errorCode: "",
    running: false,
    isManual: false,
    userActionDisabled: false,
    error: false,
  });
}

export const speedTestModel = create(SpeedTestModel);
export const devPriSpeedTestModel = create(DevicePrioritizationSpeedTestModel);

const group = { speedTestModel, devPriSpeedTestModel };

declare module "../registry" {
  interface SharedModels {
    speedTest: typeof group;
  }
}

shareModels("speedTest", group);
