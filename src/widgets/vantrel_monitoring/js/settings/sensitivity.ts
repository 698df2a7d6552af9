/*
 * Lets the user pick one of four levels on a slider and writes it to the engine's configuration.
 * Until a level is chosen, the page draws the one that the stored sensitivity falls into. A slider
 * event stores the choice and redraws, whereupon the header offers Save if the choice differs from
 * the stored value, and saving turns the level back into a sensitivity.
 */
import { html, nothing } from "lit-html";
import { live } from "lit-html/directives/live.js";
import { styleMap } from "lit-html/directives/style-map.js";
import { helpLink } from "../../../../extensions/ui/help";
import { navigate } from "../../../../runtime/navigate";
import { markup, t } from "../../../../runtime/text/translate";
import { sensitivityOf } from "../../../../shared/sharedMotion/engineConfig";
import { openArticle } from "../articles";
import { EnginePage } from "../motionPage";
import { lockedUnless } from "../parts";
import { levelOf, levels } from "./levels";
import "../../css/settings.css";

const noticeTime = 3000;

/** How much movement counts as motion. */
export class Sensitivity extends EnginePage {
  override viewName = "sensitivity";
  override headerText = "Motion Sensitivity";
  override shouldReinitialize = "forward" as const;
  /**
   * The last two classes sit on buttons inside the translated sentence in content, so the names
   * must agree in both places.
   */
  override events = {
    "tap .save": () => this.#save(),
    "tap .goToMotionAlertSchedule": () => navigate("vantrel_monitoring/scheduleList"),
    "tap .goToHistory": () => navigate("vantrel_monitoring/historical", { historyDeviceId: false }),
  };

  /** Undefined until the user has moved or tapped the slider */
  #chosen: number | undefined;

  override beforeRender(): void {
    this.#chosen = undefined;
  }

  /** After a long absence the screen is not built anew, which would lose the chosen level. */
  override onResume(): void {}

  override headerAction() {
    // Levels count from 1 and the array from 0, so without a choice this reads index -1 and gets
    // undefined. The stored value is compared exactly: 6 eighths reads as Medium, yet choosing
    // Medium still offers Save, because it would write 4.
    const level = levels[(this.#chosen ?? 0) - 1];
    if (!level || level.eighths === sensitivityOf(this.engine.config)) return nothing;
    return html`<button class="save" ?disabled=${!this.engine.isSensing}>${t("Save")}</button>`;
  }

  override goToHelp(): void {
    openArticle("317889#b");
  }

  override content() {
    // Level 0, a value outside the scale, gets the texts of Low and the slider's first position,
    // but no handle.
    const level = this.#chosen ?? levelOf(sensitivityOf(this.engine.config));
    const { title, description, suggestion } = (levels[level - 1] ?? levels[0]).texts();
    // Bound to click as well as input, since a tap on the position already set fires no input
    // event. Otherwise level 1 could not be chosen directly from level 0.
    const choose = ({ target }: Event) => {
      this.#chosen = Number((target as HTMLInputElement).value);
      this.update();
    };
    const group = html`
      <div class="card padded levels">
        <p>${markup("The <b>higher</b> your setting, the <b>more motion</b> will be reported.")}</p>
        <div class="slider" style=${styleMap({ "--share": Math.max(level - 1, 0) / (levels.length - 1) })}>
          <input type="range" min="1" max=${levels.length} aria-label=${t("Motion Sensitivity")} aria-valuetext=${title} .value=${live(String(level || 1))} @input=${choose} @click=${choose} />
          <div class="marks" aria-hidden="true">
            ${levels.map((_, index) => html`<i class=${index < level ? "reached" : ""}></i>`)}
            ${level ? html`<span class="handle">${level}</span>` : nothing}
          </div>
        </div>
        <h2>${title}</h2>
        <p>${description}</p>
        <p class="suggestion">${suggestion}</p>
      </div>
    `;
    return html`
      <p class="explanation">
        ${markup(
          'This setting tells us what you view as meaningful motion. Meaningful motion is what triggers <button class="link goToMotionAlertSchedule">motion alerts</button> and what displays in <button class="link goToHistory">History</button>.',
        )}
      </p>
      ${lockedUnless(this.engine.isSensing, group)}
      ${helpLink(t("Learn more about Motion Sensitivity"))}
    `;
  }

  async #save(): Promise<void> {
    const level = levels[(this.#chosen ?? 0) - 1];
    if (!level) return;
    const { overallSensitivity } = this.engine.config;
    const isSaved = await this.saveEngineConfig(
      { overallSensitivity: 8 * level.eighths },
      { overallSensitivity },
    );
    // The page may have been closed during the write.
    if (!isSaved || !this.isShown) return;
    this.showConfirmationMsg();
    const timer = setTimeout(() => this.hideConfirmationMsg(), noticeTime);
    this.whenClosed(() => clearTimeout(timer));
  }
}
