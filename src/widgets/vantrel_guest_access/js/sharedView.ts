import { nothing } from "lit-html";
import { guestNetworksModel, type sharedSettings } from "../../../extensions/models/guestNetwork";
import { row } from "../../../partials/row";
import { t, text } from "../../../runtime/text/translate";
import { FormSection } from "../../../shared/wifiSave/formSection";

/** The limits that routers offer */
const maxGuestStrings: Readonly<Record<number, string>> = {
  5: text("5 Guests"),
  10: text("10 Guests"),
  15: text("15 Guests"),
  20: text("20 Guests"),
  25: text("25 Guests"),
  30: text("30 Guests"),
  35: text("35 Guests"),
  40: text("40 Guests"),
  45: text("45 Guests"),
  50: text("50 Guests"),
};

interface SharedOptions {
  share(): void;
}

/** What holds for every guest network of the router */
export class SharedView extends FormSection<typeof sharedSettings, SharedOptions> {
  /** There is a guest network to join. */
  displayShareIcon = false;

  override template() {
    const hasLimit = guestNetworksModel.get("suportsMaxSimultaneousGuests");
    const password = hasLimit ? "guestPassword" : "guestWPAPassphrase";
    const changes = {
      placeholder: text("Choose a password"),
      ...(this.sandbox.connectivity.isNodesRouter && { label: text("Wi-Fi Password") }),
      ...(!this.displayShareIcon && { optionalLink: false as const }),
    };
    const limit = this.model.get("maxSimultaneousGuests");
    return [
      this.formBuilder.build([password], { [password]: changes }),
      hasLimit
        ? row({
            title: t("Total Guests Allowed"),
            value: t(maxGuestStrings[limit] ?? String(limit)),
            view: "vantrel_guest_access/guestsOptions",
            class: "guestsOptions",
          })
        : nothing,
    ];
  }

  optionalLinkCb(): void {
    this.options.share();
  }
}
