import type { OptionsOf } from "../../../runtime/screenPaths";
import { RulePage } from "./rulePage";
import { session } from "./session";

/** One device's state, and the ways to change it. */
export class DeviceHandle extends RulePage<OptionsOf<"vantrel_parental_controls/deviceHandle">> {
  override viewName = "deviceHandle";
  override shouldReinitialize = "forward" as const;

  override beforeRender(): void {
    const { model, parentPath = "vantrel_parental_controls" } = this.options;
    if (model) Object.assign(session, { device: model, parentPath });
  }
}
