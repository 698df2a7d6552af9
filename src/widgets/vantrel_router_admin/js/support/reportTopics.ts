/*
 * Lists the topics handed over in the options and leads from the tapped one to the report page.
 * The topic's optVal travels as the id of its row and arrives there as issueType.
 */
import { html, nothing } from "lit-html";
import { PageBaseView } from "../../../../extensions/views/pageBaseView";
import { row } from "../../../../partials/row";
import type { OptionsOf } from "../../../../runtime/screenPaths";
import { local } from "../../../../runtime/store";
import { t } from "../../../../runtime/text/translate";
import { unsentMessageKey } from "./report";

/** Asks what a report is about. */
export class ReportTopics extends PageBaseView<OptionsOf<"vantrel_router_admin/reportTopics">> {
  override viewName = "reportTopics";
  override restart = true;
  override events = {
    "tap .topic": (_: Event, topic: HTMLElement) => this.#choose(topic.dataset["id"] ?? ""),
  };

  override content() {
    const { title, message, selections } = this.options;
    return html`
      <h2 class="pageTitle"><bdi>${t(title)}</bdi></h2>
      ${message ? html`<p>${t(message)}</p>` : nothing}
      <div class="card">${selections.map(({ optVal, value }) => row({ title: t(value), class: "topic", id: optVal, arrow: true }))}</div>
    `;
  }

  #choose(issueType: string): void {
    // Without this the report page would fill in a message left over from an earlier report,
    // perhaps on another topic.
    local.remove(unsentMessageKey);
    const { requestId } = this.options;
    this.navigate("vantrel_router_admin/report", { issueType, requestId, backButtonPath: "vantrel_help" });
  }
}
