import arrowBack from "icon:arrow_back";
import { html, nothing } from "lit-html";
import { guard } from "lit-html/directives/guard.js";
import { tallyoData } from "../../../extensions/models/account/tallyo";
import { PageBaseView } from "../../../extensions/views/pageBaseView";
import { header } from "../../../partials/header";
import { icon } from "../../../partials/icon";
import { readState } from "../../../partials/readState";
import type { OptionsOf } from "../../../runtime/screenPaths";
import { t } from "../../../runtime/text/translate";
import { linkToExternalWebsite } from "../../../shared/sharedFunctions/webPages";
import { sanitize } from "./sanitize";

const trackedAs = "Vantrel Tallyo Overview";

const formatted = (markup: string) => guard([markup], () => sanitize(markup));

const item = ({ title, body }: { title: string; body: string }) => html`
  <article class="card padded" data-splunk-anchor=${sanitize(title).textContent}>
    <h3>${formatted(title)}</h3>
    <div>${formatted(body)}</div>
  </article>
`;

/** A followed page would take the app's place in the web view. Phone numbers and e-mail are for the phone's own apps. */
function openLink(event: Event): void {
  const link = (event.target as Element).closest("a");
  if (!link?.protocol.startsWith("http")) return;
  event.preventDefault();
  linkToExternalWebsite(link.href);
}

/** The maker's news, read anew at every visit. */
export class News extends PageBaseView<OptionsOf<"vantrel_tallyo">> {
  override viewName = "news";
  override headerText = "Vantrel Tallyo";
  override restart = true;
  #state: "reading" | "failed" | "known" = "reading";
  #reads = 0;

  override beforeRender(): void {
    void this.#read();
  }

  override template() {
    const back = html`
      <button
        class="backButton"
        aria-label=${t("Back")}
        data-splunk="sendEvent|viewVisible"
        data-splunk-action=${this.options.notification ? "from notification" : "from dashboard"}
      >${icon(arrowBack, { directed: true })}</button>
    `;
    return html`
      <div data-splunk-event=${trackedAs}>${header({ title: this.title(), start: back })}</div>
      <section class="content" data-splunk-event=${trackedAs} data-splunk-tracking="viewVisible|timeSpent" @click=${openLink}>
        ${this.content()}
      </section>
    `;
  }

  override content() {
    if (this.#state !== "known") {
      return readState(this.#state === "failed" && t("The news could not be loaded."), () => this.#read());
    }
    const { subject, contents } = tallyoData.get("data");
    if (!subject && contents.length === 0)
      return html`<p class="empty">${t("There is no news right now.")}</p>`;
    return html`
      ${subject ? html`<div class="info">${formatted(subject)}</div>` : nothing}
      ${contents.map(
        ({ category, items }) =>
          html`<h2 class="sectionTitle">${sanitize(category).textContent?.toUpperCase()}</h2> ${items.map(item)}`,
      )}
    `;
  }

  async #read(): Promise<void> {
    const read = ++this.#reads;
    this.#state = "reading";
    this.update();
    const state = await tallyoData.reread().then(
      () => "known" as const,
      () => "failed" as const,
    );
    if (read === this.#reads) this.#state = state;
    this.update();
  }
}
