import checkCircle from "icon:check_circle";
import errorIcon from "icon:error";
import home from "icon:home";
import lock from "icon:lock";
import wifi from "icon:wifi";
import { html } from "lit-html";
import { refreshButton } from "../../../extensions/ui/refresh";
import { header } from "../../../partials/header";
import { icon } from "../../../partials/icon";
import { row } from "../../../partials/row";
import { tile, tileLine } from "../../../partials/tile";
import { progressBar } from "../../../shared/progressBar";
import { named, say } from "./hardships";

const control = (label: string, isOn: boolean, isDisabled = false) => html`
  <input class="switch" type="checkbox" role="switch" aria-label=${label} .checked=${isOn} ?disabled=${isDisabled} />
`;

/** The parts that do not need a tap to be seen, by their heading. */
export const samples: Readonly<Record<string, () => unknown>> = {
  Headers: () => html`
    <div class="sample">${header({ title: say("Devices"), action: refreshButton() })}</div>
    <div class="sample">
      ${header({ title: named("Harbour"), dark: true, action: html`<button>${say("Save")}</button>` })}
    </div>
  `,
  Rows: () => html`
    <div class="card">
      ${row({ title: say("Plain") })}
      ${row({ title: named("Anna's phone"), subtitle: say("Online"), drawing: wifi, view: "vantrel_parts/form" })}
      ${row({ title: say("Network"), value: named("Home"), view: "vantrel_parts/form" })}
      ${row({ title: say("Guest access"), subtitle: say("On"), class: "guest", control: control("Guest access", true) })}
      ${row({ title: say("Parental controls"), class: "parental", control: control("Parental controls", false) })}
      ${row({ title: say("Not now"), class: "resting", control: control("Not now", true, true) })}
    </div>
  `,
  Buttons: () => html`
    <div class="stack">
      <button class="button primary">${say("Save changes")}</button>
      <button class="button">${say("Add a device")}</button>
      <button class="button danger">${say("Remove this device")}</button>
      <button class="button plain">${say("Not now")}</button>
      <button class="button primary" disabled>${say("Save changes")}</button>
    </div>
  `,
  Tiles: () => html`
    <div class="card tile">
      ${tile({ drawing: wifi, title: say("Wi-Fi"), status: say("On"), view: "vantrel_parts/form", lines: tileLine({ title: named("Home"), note: say("5 GHz") }) })}
    </div>
    <div class="card tile">
      ${tile({ drawing: lock, title: say("Guest access"), status: say("Off"), tone: "off", control: control("Guest access", false) })}
    </div>
    <div class="card tile">
      ${tile({ drawing: home, title: say("Internet"), status: say("No connection"), tone: "bad", view: "vantrel_parts/form" })}
    </div>
  `,
  Banners: () => html`
    <p class="confirmationMsg herald">${icon(checkCircle)} ${say("Saved")}</p>
    <p class="failMsg herald">${icon(errorIcon)} ${say("Your data has not been saved. Please try again.")}</p>
  `,
  Waiting: () => html`
    <div class="card padded">${progressBar()}</div>
    <div class="spinner"></div>
  `,
};
