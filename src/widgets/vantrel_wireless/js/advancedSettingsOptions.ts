import { html, nothing } from "lit-html";
import type { Radio } from "../../../extensions/models/wireless/radio";
import type { FormPath } from "../../../extensions/ui/forms/formOptions";
import { ListBuilder, type ListItem } from "../../../extensions/ui/forms/listBuilder";
import { PageBaseView } from "../../../extensions/views/pageBaseView";
import type { OptionsOf } from "../../../runtime/screenPaths";
import { t, text } from "../../../runtime/text/translate";
import { type Choices, channelsOf, modesOf, widthsOf } from "./choices";
import { incompatibleList } from "./incompatible";
import { channelLabel, modeLabel, widthLabel } from "./labels";

interface ListScreen {
  attr: FormPath<Radio>;
  headerText: string;
  /** Where the radio's other settings narrow the choice */
  sorted?: {
    title: string;
    incompatible: string;
    choices(radio: Radio, isMesh: boolean): Choices<string> | Choices<number>;
    label(radio: Radio, value: string | number, isMesh: boolean): string;
  };
}

const lists = {
  mode: {
    attr: "settings.mode",
    headerText: text("Wi-Fi Mode"),
    sorted: {
      title: text("Compatible Modes"),
      incompatible: text("{0} modes are not compatible"),
      choices: modesOf,
      label: (radio, mode, isMesh) =>
        isMesh && mode === radio.get("defaultMixedMode") ? t("Mixed") : modeLabel(radio, String(mode)),
    },
  },
  channel: {
    attr: "settings.channel",
    headerText: text("Channel"),
    sorted: {
      title: text("Compatible Channels"),
      incompatible: text("{0} channels are not compatible"),
      choices: channelsOf,
      label: channelLabel,
    },
  },
  channelWidth: {
    attr: "settings.channelWidth",
    headerText: text("Channel Width"),
    sorted: {
      title: text("Compatible Channel Widths"),
      incompatible: text("{0} channel widths are not compatible"),
      choices: widthsOf,
      label: (_, width) => widthLabel(String(width)),
    },
  },
  txKey: { attr: "settings.wepSettings.txKey", headerText: text("TX Key") },
  encryption: { attr: "settings.wepSettings.encryption", headerText: text("Encryption") },
} satisfies Record<string, ListScreen>;

export type OptionType = keyof typeof lists;

/** One setting of one radio, to be picked from a list. The screen before saves it. */
export class AdvancedSettingsOptions extends PageBaseView<
  OptionsOf<"vantrel_wireless/advancedSettingsOptions">,
  Radio
> {
  override viewName = "advancedSettingsOptions";
  override restart = true;
  #list!: ListBuilder<Radio>;
  #screen!: ListScreen;
  #choices: Choices<string | number> | undefined;

  override beforeRender(): void {
    this.#screen = lists[this.options.optionType];
    const { attr, headerText, sorted } = this.#screen;
    this.headerText = headerText;
    this.#choices = sorted?.choices(this.model, this.sandbox.connectivity.isNodesRouter);
    const customList = () => this.#items();
    this.#list = new ListBuilder(this, { attr, ...(sorted && { customList }) });
  }

  #items(): ListItem[] {
    return (this.#choices?.compatible ?? []).map((value) => ({ value, text: this.#label(value) }));
  }

  #label(value: string | number): string {
    return this.#screen.sorted?.label(this.model, value, this.sandbox.connectivity.isNodesRouter) ?? "";
  }

  override content() {
    const { sorted } = this.#screen;
    const { incompatible = [] } = this.#choices ?? {};
    const labels = incompatible.map((value) => this.#label(value));
    return html`
      ${sorted ? html`<h2 class="sectionTitle">${t(sorted.title)}</h2>` : nothing} ${this.#list.build()}
      ${sorted ? incompatibleList(t(sorted.incompatible, [labels.length]), labels) : nothing}
    `;
  }
}
