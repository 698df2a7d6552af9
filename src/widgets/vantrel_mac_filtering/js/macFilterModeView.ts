/*
 * Shows the filter's modes as a list bound to the `macFilterMode` attribute. `beforeRender` makes
 * the list builder and `content` draws from it, so `beforeRender` has to run first.
 */
import type { MacFilterModel } from "../../../extensions/models/wireless/macFilter";
import { ListBuilder } from "../../../extensions/ui/forms/listBuilder";
import { PageBaseView } from "../../../extensions/views/pageBaseView";
import type { OptionsOf } from "../../../runtime/screenPaths";

/** Off, allow or deny. The screen before saves the choice. */
export class MacFilterModeView extends PageBaseView<
  OptionsOf<"vantrel_mac_filtering/macFilterModeView">,
  MacFilterModel
> {
  override viewName = "macFilterModeView";
  override headerText = "Wi-Fi MAC Filters";
  override restart = true;
  #list!: ListBuilder<MacFilterModel>;

  override beforeRender(): void {
    this.#list = new ListBuilder(this, { attr: "macFilterMode" });
  }

  override content() {
    return this.#list.build();
  }
}
