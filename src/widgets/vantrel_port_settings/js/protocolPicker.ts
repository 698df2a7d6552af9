import { html } from "lit-html";
import type { singlePortForwardingModel } from "../../../extensions/models/firewall";
import { ListBuilder } from "../../../extensions/ui/forms/listBuilder";
import { PageBaseView } from "../../../extensions/views/pageBaseView";
import { t } from "../../../runtime/text/translate";

/** Chooses the protocol of a forwarding rule. The editor saves it. */
export class ProtocolPicker extends PageBaseView<object, singlePortForwardingModel> {
  override viewName = "portRules";
  override headerText = "Protocol";
  override restart = true;
  override holdsPolling = true;
  #list!: ListBuilder<singlePortForwardingModel>;

  override beforeRender(): void {
    this.#list = new ListBuilder(this, { attr: "protocol" });
  }

  override content() {
    return html`<h2 class="sectionTitle">${t("SELECT ONE")}</h2>${this.#list.build()}`;
  }
}
