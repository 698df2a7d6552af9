import { html } from "lit-html";
import { connectionTypeModel, type iPv6SettingsModel } from "../../../extensions/models/routerAdminModel";
import type { WanSettingsModel } from "../../../extensions/models/WANSettingsModel";
import { IPv6WANType, wanType } from "../../../extensions/stringsMap/internet";
import { ListBuilder, type ListItem, type ListValue } from "../../../extensions/ui/forms/listBuilder";
import { PageBaseView } from "../../../extensions/views/pageBaseView";
import { pressBack } from "../../../runtime/backButton";
import { globalEvent } from "../../../runtime/globalEvent";
import type { OptionsOf } from "../../../runtime/screenPaths";
import { type MarkupText, markup, t } from "../../../runtime/text/translate";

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
  connectionTypeModel
    .get("supportedWANCombinations")
    .some((pair) => pair.wanType === ipv4 && pair.wanIPv6Type === ipv6);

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
    const former = this.model.get("wanType");
    this.#list = new ListBuilder(this, {
      attr: "wanType",
      customList: (types) => types.map((type) => this.#item(type)),
      customSave: () => {
        // A bridge has no MTU of its own: who only had a look at it keeps the router's.
        if (former === "Bridge") this.model.set("mtu", this.model.source?.get("mtu") ?? "0");
        pressBack();
      },
    });
    this.#isPaired = this.#canBePaired ? undefined : false;
    if (this.#canBePaired) void this.#checkForHomePairing();
  }

  /** The user may go to Apple Home from here, remove the router there and come back. */
  override listen(): void {
    if (this.#canBePaired) this.listenTo(globalEvent, "onResume", () => this.#checkForHomePairing());
  }

  get #canBePaired(): boolean {
    return this.sandbox.homeKit.isHomekitCompatible;
  }

  async #checkForHomePairing(): Promise<void> {
    const { homeKit } = this.sandbox;
    homeKit.resetHomeKitPairedFlags();
    const isPaired = await homeKit.checkIsHomeKitPaired();
    // A failed read on the return tells nothing new.
    if (homeKit.hasCheckHomeKitPaired || this.#isPaired === undefined) this.#isPaired = isPaired;
    this.update();
  }

  override content() {
    if (this.#isPaired !== undefined) return html`${selectOne()} ${this.#list.build()}`;
    return html`<div class="loading" role="status" aria-label=${t("Loading...")}><div class="spinner"></div></div>`;
  }

  #item(type: ListValue): ListItem {
    // Older routers know only automatic IPv6, and name no type.
    const ipv6 = this.options.ipv6.get("wanType") ?? "Automatic";
    if (type !== "Bridge" || !this.#isPaired) return item(wanType, type, isAccepted(type, ipv6));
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
