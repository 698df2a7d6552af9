import { html } from "lit-html";
import { PageBaseView } from "../../../../extensions/views/pageBaseView";
import { t } from "../../../../runtime/text/translate";
import { badges } from "../presetBadge";
import { presetPicture } from "./pictures";

/** Explains the presets, before the content filter is shown for the first time. */
export class BastionFilterBlockingIntro extends PageBaseView {
  override viewName = "bastionFilterBlockingIntro";
  override headerText = "How to use it";
  override eraseFromHistory = true;
  override holdsPolling = true;
  override events = {
    "tap .gotIt": () => {
      this.sandbox.storage.set("categoryBlockingIntroSeen", { seen: true });
      this.navigate("vantrel_parental_controls/setBastionFilters");
    },
  };

  override content() {
    return html`
      <p>${t("Select from 4 presets: Child, Pre-Teen, Teen, Adult")}</p>
      <div class="presetPictures">${badges.map(({ name }) => presetPicture(name))}</div>
      <p>${t("Then fine tune to suit your family's needs.")}</p>
      <button class="button primary gotIt">${t("Got it")}</button>
    `;
  }
}
