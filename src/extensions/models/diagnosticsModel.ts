/*
 * Keeps the router's restart schedule in one shared model, read and written through a pair of
 * actions, and registers it for other code. The key in the module declaration gives the registered
 * group its type, so it must match the name passed to shareModels.
 */
import type { ScheduledRebootSettings } from "../../corvex-lib/corvex-vrex/actions/diagnostics";
import { create } from "../../runtime/create";
import { text } from "../../runtime/text/translate";
import { shareModels } from "./registry";
import { VantrelModel } from "./vantrelModel";

/** When the router restarts by itself. */
class GetScheduledRebootSettings extends VantrelModel<ScheduledRebootSettings> {
  override readonly getCommand = "/diagnostics/GetScheduledRebootSettings";
  override readonly setCommand = "/diagnostics/SetScheduledRebootSettings";
  override defaults = (): ScheduledRebootSettings => ({
    isScheduledRebootEnabled: false,
    rebootInterval: "Weekly",
  });
  /**
   * The options are the values that the model holds; only their labels go through text.
   */
  override listBuilder = {
    rebootInterval: {
      options: { src: ["Weekly", "Monthly"] },
      display: { values: { Weekly: text("Weekly"), Monthly: text("Monthly") } },
    },
  };
}

export const getScheduledRebootSettings = create(GetScheduledRebootSettings);

const group = { getScheduledRebootSettings };

declare module "./registry" {
  interface SharedModels {
    diagnosticsModel: typeof group;
  }
}

shareModels("diagnosticsModel", group);
