import type { sharedSettings } from "../../../extensions/models/guestNetwork";
import { ListBuilder } from "../../../extensions/ui/forms/listBuilder";
import { PageBaseView } from "../../../extensions/views/pageBaseView";
import { pressBack } from "../../../runtime/backButton";

/** How many guests may be connected at once. The page before saves it. */
export class GuestsOptions extends PageBaseView<object, typeof sharedSettings> {
  override viewName = "guestsOptions";
  override headerText = "Total Guests Allowed";
  override restart = true;
  #list!: ListBuilder<typeof sharedSettings>;

  override beforeRender(): void {
    this.#list = new ListBuilder(this, {
      attr: "maxSimultaneousGuests",
      customList: (limits) => limits.map((value) => ({ value, text: String(value) })),
      setValue: (limit) => this.#choose(Number(limit)),
    });
  }

  override content() {
    return this.#list.build();
  }

  #choose(limit: number): void {
    if (this.model.get("maxSimultaneousGuests") === limit) return;
    this.model.set("maxSimultaneousGuests", limit);
    pressBack();
  }
}
