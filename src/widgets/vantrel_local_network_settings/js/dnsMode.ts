/*
 * Lets the user pick a DNS mode for the draft it shares with the page before. A choice passes from
 * the list to #choose, which either writes the mode and goes back, or asks first when safe
 * browsing would be switched on or off. Switching it on leads to another screen, which receives
 * the same draft.
 */
import { html } from "lit-html";
import { type DnsMode, dnsModes } from "../../../extensions/models/dnsMode";
import type { LanSettingsModel } from "../../../extensions/models/lanSettingsModel";
import { ListBuilder } from "../../../extensions/ui/forms/listBuilder";
import { PageBaseView } from "../../../extensions/views/pageBaseView";
import { navigate } from "../../../runtime/navigate";
import { t } from "../../../runtime/text/translate";

/** Whose DNS servers the devices get. The page before saves it. */
export class DnsModeList extends PageBaseView<object, LanSettingsModel> {
  override viewName = "dnsMode";
  override headerText = "DNS Settings";
  override restart = true;
  #list!: ListBuilder<LanSettingsModel>;

  override beforeRender(): void {
    // Bridge mode takes safe browsing out of the list; the other modes stay.
    const isOffered = (mode: unknown) =>
      mode !== dnsModes.safeBrowsing || !this.sandbox.connectivity.isInBridgeMode();
    this.#list = new ListBuilder(this, {
      attr: "dnsMode",
      customList: (modes, _, names) =>
        modes.filter(isOffered).map((value) => ({ value, text: t(names[value] as string) })),
      // Number() keeps the strict comparisons in #choose working if the list hands over text.
      setValue: (mode) => void this.#choose(Number(mode) as DnsMode),
    });
  }

  override content() {
    return html`<h2 class="sectionTitle">${t("Select One")}</h2> ${this.#list.build()}`;
  }

  async #choose(mode: DnsMode): Promise<void> {
    const before = this.model.get("dnsMode");
    if (mode !== before) {
      // The mode is not written here, so cancelling the question leaves the draft as it was.
      if (mode === dnsModes.safeBrowsing) return this.#handOver();
      const title = t("This change will disable the Safe Browsing feature");
      // Declining stays on this page with the old mode; only leaving safe browsing needs this
      // question.
      if (before === dnsModes.safeBrowsing && !(await this.#ask(title, t("Continue")))) return;
      this.model.setDns(mode);
    }
    // Choosing the current mode again also ends here, without a write.
    this.backButtonCallback();
  }

  /** The safe-browsing screen chooses the filter in this page's draft. */
  async #handOver(): Promise<void> {
    if (!(await this.#ask(t("This change will enable the Safe Browsing feature"), t("Go to Safe Browsing"))))
      return;
    navigate("vantrel_safe_browsing", { fromNetworkSettings: this.model });
  }

  #ask(title: string, confirm: string): Promise<boolean> {
    const message = t("Safe Browsing requires custom DNS settings to work");
    return this.sandbox.dialog.alert({ title, message, buttonLabels: { cancel: t("Cancel"), confirm } });
  }
}
