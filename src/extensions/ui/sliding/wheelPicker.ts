import { html } from "lit-html";
import { live } from "lit-html/directives/live.js";
import type { EventTable } from "../../../runtime/mvc/gestures";
import { t } from "../../../runtime/text/translate";
import { Dialog, type DialogOptions } from "../dialogs/dialog";
import { kinds } from "../dialogs/kinds";
import { type Slider, slideTo, startSlider } from "./slider";
import "./wheelPicker.css";

interface WheelEntry {
  value: number;
  /** Already translated, as are the title and the confirm label. */
  label: string;
  isDisabled?: boolean;
}

export interface WheelOptions extends Pick<DialogOptions, "classes"> {
  title: string;
  entries: readonly WheelEntry[];
  /** Where the wheel starts; at the first entry if none has this value. */
  value: number;
  /** In place of "Done" */
  confirmLabel?: string;
  /** A tap outside the sheet takes the shown entry instead of cancelling. */
  confirmsOutside?: boolean;
  /** False for entries that form no circle, such as names */
  loops?: boolean;
}

/** Five rows are visible, so a shorter wheel would show a gap while it loops. */
const fewestToLoop = 6;

/** A sheet with one wheel. It is a radio group, so the arrow keys and screen readers can work it too. */
class WheelPicker extends Dialog<WheelOptions & DialogOptions> {
  protected readonly kind = kinds.WheelPicker;
  #slider: Slider | undefined;
  #index = this.#nearestEnabled(this.options.entries.findIndex(({ value }) => value === this.options.value));

  get value(): number | undefined {
    return this.options.entries[this.#index]?.value;
  }

  protected override template(): unknown {
    const { title, entries, confirmLabel = t("Done") } = this.options;
    const entry = ({ label, isDisabled }: WheelEntry, index: number) => html`
      <label class="wheelEntry">
        <input
          type="radio"
          name="wheel"
          .checked=${live(index === this.#index)}
          ?autofocus=${index === this.#index}
          ?disabled=${isDisabled}
          @change=${() => this.#select(index)}
        />
        <bdi>${label}</bdi>
      </label>
    `;
    return html`
      <div class="header"><h2 class="title">${title}</h2></div>
      <div class="wheel" role="radiogroup" aria-label=${title}><div>${entries.map(entry)}</div></div>
      <div class="buttons">
        <button class="button cancel">${t("Cancel")}</button>
        <button class="button primary confirm">${confirmLabel}</button>
      </div>
    `;
  }

  protected override events(): EventTable {
    return {
      ...super.events(),
      "keydown input": (event) => {
        if ((event as KeyboardEvent).key !== "Enter") return;
        // The key would go on to press the button that gets the focus back.
        event.preventDefault();
        this.confirm(event);
      },
      tap: (event, dialog) => {
        if (event.target !== dialog) return;
        if (this.options.confirmsOutside) this.confirm(event);
        else this.cancel();
      },
    };
  }

  protected override afterOpen(): void {
    const wheel = this.$template?.querySelector<HTMLElement>(".wheel");
    if (!wheel) return;
    wheel.scrollTop = 0;
    const slider = startSlider(wheel, {
      axis: "y",
      loop: this.options.loops !== false && this.options.entries.length >= fewestToLoop,
      containScroll: false,
      skipSnaps: true,
      watchSlides: false,
      startIndex: this.#index,
    });
    slider?.on("pointerUp", () => this.#select(this.#nearestEnabled(slider.selectedScrollSnap())));
    this.#slider = slider;
  }

  protected override afterEnd(): void {
    // Without its slider the wheel jumps to the first entry, so that waits until the sheet has faded.
    const slider = this.#slider;
    if (slider) setTimeout(() => slider.destroy(), 300);
  }

  #select(index: number): void {
    this.#index = index;
    this.draw();
    this.$template?.querySelector<HTMLElement>(":checked")?.focus({ preventScroll: true });
    slideTo(this.#slider, index);
  }

  #nearestEnabled(wanted: number): number {
    const enabled = this.options.entries.flatMap(({ isDisabled }, index) => (isDisabled ? [] : [index]));
    return enabled.find((index) => index >= wanted) ?? enabled.at(-1) ?? 0;
  }
}

/** Shows a wheel at the foot of the screen, and answers the chosen value, or nothing when it was cancelled. */
export async function pickFromWheel(options: WheelOptions): Promise<number | undefined> {
  const picker = new WheelPicker(options);
  return (await picker.ask()) ? picker.value : undefined;
}
