import { html } from "lit-html";
import { PageBaseView } from "../../../extensions/views/pageBaseView";
import { settings } from "../../../runtime/settings";
import { t } from "../../../runtime/text/translate";
import { helpItem } from "../../../shared/sharedFunctions/helpItems";
import { topics } from "./topics";
import { webLink, webLinkEvents } from "./webLink";

/** The maker's support articles by topic. One topic is open at a time. */
export class HelpCenter extends PageBaseView {
  override viewName = "helpCenter";

  override events = {
    ...webLinkEvents,
    "tap .itemHeader": (_: Event, header: HTMLElement) => this.#closeTopics(header.parentElement),
  };

  override afterOpen(): void {
    this.#closeTopics();
  }

  override content() {
    return html`
      <h1 class="pageTitle">${t("Help")}</h1>
      <div class="card">
        ${topics().map(({ title, entries }) =>
          helpItem({ title, content: entries.map((entry) => webLink(entry.title, entry.location)) }),
        )}
      </div>
      <p class="subline">${t("Can't find what you're looking for?")}</p>
      <button class="button" data-url="${settings.website}/us/support/">${t("Visit the help center")}</button>
      <button class="button plain callUs">${t("Contact Us")}</button>
    `;
  }

  /** The browser folds and unfolds the tapped topic itself. */
  #closeTopics(except?: Element | null): void {
    for (const topic of this.$$<HTMLDetailsElement>("details")) if (topic !== except) topic.open = false;
  }
}
