import { html } from "lit-html";
import { connectionTypeModel, type iPv6SettingsModel } from "../../../extensions/models/routerAdminModel";
import type { WanSettingsModel } from "../../../extensions/models/WANSettingsModel";
import { IPv6WANType, wanType } from "../../../extensions/stringsMap/internet";
import { ListBuilder, type ListItem, type ListValue } from "../../../extensions/ui/forms/listBuilder";
import { PageBaseView } from "../../../extensions/views/pageBaseView";
import type { OptionsOf } from "../../../runtime/screenPaths";
import { type MarkupText, markup, t } from "../../../runtime/text/translate";
import { getHomekitSettings } from "../../../shared/homekit";

type Vocabulary = Readonly<
  Record<string, { label: string; description: MarkupText; "description-disabled"?: MarkupText }>
>;

/** A type that the app does not know is shown by the router's name for it. */
export const labelOf = (vocabulary: Vocabulary, type: ListValue = ""): string =>
  t(vocabulary[type]?.label ?? String(type));

function item(vocabulary: Vocabulary, value: ListValue, isAvailable: boolean): ListItem {
  const texts = vocabulary[value];
  const description = (!isAvailable && texts?.["description-disabled"]) || texts?.description;
  return {
    value,
    text: labelOf(vocabulary, value),
    description: description && markup(description),
    classes: isAvailable ? "" : "disabled",
  };
}

const isAccepted = (ipv4: unknown, ipv6: unknown): boolean =>
  (connectionTypeModel.get("supportedWANCombinations") ?? []).some(
    (pair) => pair.wanType === ipv4 && pair.wanIPv6Type === ipv6,
  );

export const selectOne = () => html`<h2 class="sectionTitle">${t("SELECT ONE")}</h2>`;

/** The IPv4 types, of which those can be chosen that pair with the IPv6 type */
export class ConnectionTypeList extends PageBaseView<
  OptionsOf<"vantrel_node_internet_settings/connectionTypeView">,
  WanSettingsModel
> {
  override viewName = "connectionTypeView";
  override headerText = "Connection Type";
  override restart = true;
  #list!: ListBuilder<WanSettingsModel>;
  /** With Apple Home; unknown while the router is asked */
  #isPaired: boolean | undefined;

  override beforeRender(): void {
    this.#list = new ListBuilder(this, {
      attr: "wanType",
      customList: (types) => types.map((type) => this.#item(type)),
    });
    this.#isPaired = false;
    if (this.sandbox.homeKit.isHomekitCompatible) void this.#checkForHomePairing();
  }

  async #checkForHomePairing(): Promise<void> {
    this.#isPaired = undefined;
    // Asked at every visit: the user may come from the Home app, where the router was to be removed.
    this.#isPaired = await getHomekitSettings().then(
      ({ output }) => output.isPaired === true,
      () => false,
    );
    this.update();
  }

  override content() {
    if (this.#isPaired !== undefined) return html`${selectOne()} ${this.#list.build()}`;
    return html`<div class="loading" role="status" aria-label=${t("Loading...")}><div class="spinner"></div></div>`;
  }

  #item(type: ListValue): ListItem {
    if (type !== "Bridge" || !this.#isPaired)
      return item(wanType, type, isAccepted(type, this.options.ipv6.get("wanType")));
    return {
      ...item(wanType, type, false),
      description: t(
        "Bridge mode and HomeKit cannot be enabled at the same time. To use bridge mode, go to the Apple Home app and remove your router. Then come back here to turn bridge mode on.",
      ),
    };
  }
}

/** The IPv6 types, of which those can be chosen that pair with the IPv4 type */
export class IPv6TypeList extends PageBaseView<
  OptionsOf<"vantrel_node_internet_settings/ipv6WanTypesView">,
  typeof iPv6SettingsModel
> {
  override viewName = "ipv6WanTypesView";
  override headerText = "IPv6";
  override restart = true;
  #list!: ListBuilder<typeof iPv6SettingsModel>;

  override beforeRender(): void {
    const ipv4 = this.options.wan.get("wanType");
    this.#list = new ListBuilder(this, {
      attr: "wanType",
      customList: (types) => types.map((type) => item(IPv6WANType, type, isAccepted(ipv4, type))),
    });
  }

  override content() {
    return html`${selectOne()} ${this.#list.build()}`;
  }
}
