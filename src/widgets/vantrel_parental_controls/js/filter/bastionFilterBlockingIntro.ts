/*
 * Shows a short introduction to the presets, with one picture per badge, and leads on to the
 * content filter. After the transition it asks for the filter screen to be preloaded, so that work
 * falls into the reading time. The button is what records the introduction as seen and then opens
 * the filter.
 */
import { html } from "lit-html";
import { PageBaseView } from "../../../../extensions/views/pageBaseView";
import { globalEvent } from "../../../../runtime/globalEvent";
import { afterTap, whenIdle } from "../../../../runtime/idle";
import { t } from "../../../../runtime/text/translate";
import { badges } from "../presetBadge";
import { presetPicture } from "./pictures";

const filterPath = "vantrel_parental_controls/setBastionFilters";

/** Explains the presets, before the content filter is shown for the first time. */
export class BastionFilterBlockingIntro extends PageBaseView {
  override viewName = "bastionFilterBlockingIntro";
  override headerText = "How to use it";
  override eraseFromHistory = true;
  override holdsPolling = true;
  override events = {
    "tap .gotIt": (event: Event) => {
      // Written before navigating, and only on this tap: leaving the page another way does not
      // mark it as seen.
      this.sandbox.storage.set("categoryBlockingIntroSeen", { seen: true });
      afterTap(event, () => this.navigate(filterPath));
    },
  };

  /** The filter is drawn for this device while the user reads. */
  override afterTransition(): void {
    // Waits for an idle moment, so that the preloading does not compete with the page's own
    // drawing.
    whenIdle(() => globalEvent.emit("preloadViews", [filterPath]));
  }

  override content() {
    return html`
      <p>${t("Select from 4 presets: Child, Pre-Teen, Teen, Adult")}</p>
      <div class="presetPictures">${badges.map(({ name }) => presetPicture(name))}</div>
      <p>${t("Then fine tune to suit your family's needs.")}</p>
    `;
  }

  override footer() {
    return html`<footer><button class="button primary gotIt">${t("Got it")}</button></footer>`;
  }
}
