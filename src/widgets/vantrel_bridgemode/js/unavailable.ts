import { html } from "lit-html";
import { PageBaseView } from "../../../extensions/views/pageBaseView";
import type { OptionsOf } from "../../../runtime/screenPaths";
import type { NavigationOptions } from "../../../runtime/screens";
import { t } from "../../../runtime/text/translate";
import { modeText } from "./mode";

/** Opened in place of a feature, with its name as `title`. */
export class Unavailable extends PageBaseView<OptionsOf<"vantrel_bridgemode/index">> {
  override viewName = "unavailableFeature";
  override restart = true;

  override title() {
    return this.options.title || t("Unavailable Feature");
  }

  override content() {
    const { isNodesRouter } = this.sandbox.connectivity;
    const text = isNodesRouter
      ? t(
          "This feature is unavailable when your router is in bridge mode. To use this feature and others, you'll need to choose another connection type in Advanced Settings > Internet Settings.",
        )
      : modeText(isNodesRouter);
    return html`<p class="card padded">${text}</p>`;
  }

  /** Another feature was chosen while this page was open. */
  override onReload({ title }: NavigationOptions): void {
    this.options = { ...this.options, title: title as string };
    this.update();
  }
}
