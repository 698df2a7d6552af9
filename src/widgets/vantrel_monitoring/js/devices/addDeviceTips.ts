/*
 * Walks the user through a fixed list of tips, one at a time, each drawn with the shared step
 * layout. A private index is the only state: the buttons change it through `#show`, which redraws,
 * and `beforeRender` sets it back to the start. On the last tip the main button leaves for the
 * device list instead of advancing.
 */
import arrowBack from "icon:arrow_back";
import close from "icon:close";
import { html, nothing } from "lit-html";
import battery from "../../../../assets/motion/battery.svg";
import devices from "../../../../assets/motion/devices.svg";
import spacing from "../../../../assets/motion/spacing.svg";
import wall from "../../../../assets/motion/wall.svg";
import inTheOpen from "../../../../assets/setup/in-the-open.svg";
import { icon } from "../../../../partials/icon";
import { t, text } from "../../../../runtime/text/translate";
import { stepLayout } from "../../../../shared/stepLayout";
import { MotionPage } from "../motionPage";

/**
 * Built once when the module loads, so the wording is only marked with `text` here and translated
 * by `t` when a tip is drawn.
 */
const tips = [
  {
    picture: devices,
    title: text("Add enough devices"),
    advice: text(
      "Motion is sensed between devices, so you need at least two, including your router. With three or more we can also tell you where it happens.",
    ),
  },
  {
    picture: spacing,
    title: text("Spread them out"),
    advice: text(
      "Choose one device per room, or devices that are at least 15 feet apart. Your routers count too.",
    ),
  },
  {
    picture: inTheOpen,
    title: text("Let the signals travel"),
    advice: text(
      "Choose devices that stand in the open. Furniture and large objects block their Wi-Fi signals.",
    ),
  },
  {
    picture: wall,
    title: text("Mind shared walls"),
    advice: text(
      "A device near a shared wall may sense your neighbors. If you get false alarms, lower the motion sensitivity.",
    ),
  },
  {
    picture: battery,
    title: text("Skip devices with batteries"),
    advice: text(
      "They sleep to save power and miss motion meanwhile. Sensing would also drain their batteries.",
    ),
  },
] as const;

/** Which devices sense well, one tip at a time. */
export class AddDeviceTips extends MotionPage {
  override viewName = "addDeviceTips";
  override restart = true;
  /**
   * The main button has two meanings, chosen at the moment of the tap: go back on the last tip,
   * otherwise one step on. This keeps the index from running past the list.
   */
  override events = {
    "tap .previous": () => this.#show(this.#index - 1),
    "tap [data-event]": () => (this.#isLast ? this.backButtonCallback() : this.#show(this.#index + 1)),
  };

  #index = 0;

  get #isLast(): boolean {
    return this.#index === tips.length - 1;
  }

  override beforeRender(): void {
    // The index belongs to the instance, so without this a new rendering could begin at the tip
    // where the user left off.
    this.#index = 0;
  }

  /** The user may have been away to follow a tip. */
  override onResume(): void {}

  /**
   * Leads to the device list from whichever tip is showing; stepping back through the tips is left
   * to the Previous button.
   */
  override backButtonCallback(): void {
    this.sandbox.history.back("vantrel_monitoring/deviceList");
  }

  override template() {
    // The fallback covers an index outside the list, which the type checker cannot rule out.
    const { picture, title, advice } = tips[this.#index] ?? tips[0];
    // The index counts from zero and the text from one: index 0 reads "Tip 1 of 5".
    const counter = t("Tip {number} of {count}", { number: this.#index + 1, count: tips.length });
    const back = html`<button class="previous" aria-label=${t("Previous")}>${icon(arrowBack, { directed: true })}</button>`;
    // The first tip gets no Previous button, so the index cannot fall below zero.
    const step = {
      headerStart: this.#index === 0 ? nothing : back,
      headerAction: html`<button class="backButton" aria-label=${t("Close")}>${icon(close)}</button>`,
      lead: html`<p class="counter">${counter}</p>`,
      title: t(title),
      lines: [t(advice)],
      picture,
      main: ["NEXT", this.#isLast ? t("Back to Device List") : t("Next")],
    } as const;
    return stepLayout(step, this.banners());
  }

  #show(index: number): void {
    this.#index = index;
    this.update();
    // A long tip may have been scrolled down, and the next should start at its top. The call is
    // skipped where the element or `scrollTo` does not exist.
    this.$(".content")?.scrollTo?.({ top: 0 });
  }
}
