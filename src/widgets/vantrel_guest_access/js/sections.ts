import { html, nothing } from "lit-html";
import { live } from "lit-html/directives/live.js";
import type { GuestNetworksModel } from "../../../extensions/models/guestNetwork/guestNetwork";
import type { GuestRadio } from "../../../extensions/models/guestNetwork/guestRadio";
import { radioCollection } from "../../../extensions/models/wireless/radioCollection";
import { radios } from "../../../extensions/stringsMap/wireless";
import type { FormBuilder } from "../../../extensions/ui/forms/formBuilder";
import { row } from "../../../partials/row";
import { t, text } from "../../../runtime/text/translate";

const ssid = "guestSSID";

/** The one guest network of a mesh. It has no switch of its own. */
export const meshSection = (form: FormBuilder<GuestRadio>) =>
  form.build([ssid], { [ssid]: { label: text("Wi-Fi Name") } });

/** The guest network of one radio. `isLocked`: all guest networks together are off. */
export function radioSection(radio: GuestRadio, form: FormBuilder<GuestRadio>, isLocked: boolean) {
  const { radioID, isEnabled } = radio.attributes;
  // The main radio carries the guest network too.
  const isOff = radioCollection.get(radioID)?.get("settings.isEnabled") === false;
  if (isOff) form.disableTap(ssid);
  else form.enableTap(ssid);
  return html`
    ${row({
      title: t(radios[radioID as keyof typeof radios] ?? ""),
      class: "radioSwitch",
      control: html`
        <input class="switch" type="checkbox" role="switch" data-id=${radioID} .checked=${live(isEnabled)} ?disabled=${isLocked} />
      `,
    })}
    ${form.build([ssid])} ${isOff ? linkToRadio(radio) : nothing}
  `;
}

function linkToRadio({ id, band }: GuestRadio): unknown {
  const title =
    band === "5GHz"
      ? t("Go to 5 GHz Wi-Fi settings to enable Guest Wi-Fi")
      : band === "2.4GHz"
        ? t("Go to 2.4 GHz Wi-Fi settings to enable Guest Wi-Fi")
        : t("Go to Wi-Fi Settings");
  return row({ title, id, arrow: true, class: "wifiRadio" });
}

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

/** What holds for every guest network of the router. `canShare`: there is a guest network to join. */
export function sharedSection(
  network: GuestNetworksModel,
  form: FormBuilder<GuestNetworksModel["sharedSettings"]>,
  { isMesh, canShare }: { isMesh: boolean; canShare: boolean },
) {
  const hasLimit = network.get("suportsMaxSimultaneousGuests");
  const password = hasLimit ? "guestPassword" : "guestWPAPassphrase";
  const changes = {
    placeholder: text("Choose a password"),
    ...(isMesh && { label: text("Wi-Fi Password") }),
    ...(!canShare && { optionalLink: false as const }),
  };
  const limit = network.sharedSettings.get("maxSimultaneousGuests");
  const value = limit > 0 ? t(maxGuestStrings[limit] ?? String(limit)) : "";
  const hasChoice = limit > 0 || network.sharedSettings.get("maxSimultaneousGuestsValues").length > 0;
  return [
    form.build([password], { [password]: changes }),
    hasLimit && hasChoice
      ? row({ title: t("Total Guests Allowed"), value, arrow: true, class: "guestsOptions" })
      : nothing,
  ];
}
