import { html } from "lit-html";
import { PageBaseView } from "../../../extensions/views/pageBaseView";
import { row } from "../../../partials/row";
import { device } from "../../../runtime/device";
import { local } from "../../../runtime/store";
import { currentLanguage, currentOSLanguage, languages } from "../../../runtime/text/languages";
import { t } from "../../../runtime/text/translate";

const pixels = (size: number): string =>
  devicePixelRatio === 1 ? String(size) : `${size} (${size * devicePixelRatio}px)`;

const facts = () => ({
  "Native Shell:": window.device?.shellVersion,
  "Platform:": `${device.os} ${device.version}`,
  "OS Language:": currentOSLanguage(),
  "UI Language:": currentLanguage(),
  "Manufacturer:": window.device?.manufacturer,
  "Model:": window.device?.model,
  "Width:": pixels(screen.width),
  "Height:": pixels(screen.height),
  "Pixel Ratio:": devicePixelRatio,
  "UUID:": window.device?.uuid,
  "User Agent:": navigator.userAgent,
});

/** What the app knows about the phone, and the language for its next start. */
export class Debug extends PageBaseView {
  override viewName = "debug";

  override events = {
    "change select": (_: Event, select: HTMLElement) => {
      local.set("debugLanguage", (select as HTMLSelectElement).value);
      this.sandbox.connectivity.restartApp();
    },
  };

  override title() {
    return "Debug";
  }

  /** An iPhone has no back key. */
  override hasBackButton(): boolean {
    return device.os !== "android";
  }

  override content() {
    const chosen = local.get("debugLanguage") ?? currentLanguage() ?? "en-US";
    const choices = Object.entries(languages).sort(([, one], [, other]) => (one < other ? -1 : 1));
    const hasOverlay = local.get("displayNetworkOverlay") !== null;
    return html`
      <h2 class="sectionTitle">Tools</h2>
      <div class="card">
        ${row({
          title: t("Network Overlay"),
          // No build has the overlay, so the switch changes nothing.
          control: html`<input class="switch" type="checkbox" role="switch" ?checked=${hasOverlay} />`,
        })}
      </div>
      <h2 class="sectionTitle">${t("Language")}</h2>
      <div class="card">
        <select aria-label=${t("Language")}>
          ${choices.map(([code, name]) => html`<option value=${code} ?selected=${code === chosen}>${name}</option>`)}
        </select>
      </div>
      <h2 class="sectionTitle">App and Device Info</h2>
      <div class="card">${Object.entries(facts()).map(([title, value]) => row({ title, value }))}</div>
    `;
  }
}
