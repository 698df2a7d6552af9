import { html } from "lit-html";
import { PageBaseView } from "../../../extensions/views/pageBaseView";
import { settings } from "../../../runtime/settings";
import { t } from "../../../runtime/text/translate";
import { helpItem } from "../../../shared/sharedFunctions/helpItems";
import { browseList, browseListEvents } from "./browseList";
import { topics } from "./topics";
import { webLink, webLinkEvents } from "./webLink";

/** The maker's support articles by topic, and the app's own help pages. One topic is open at a time. */
export class HelpCenter extends PageBaseView {
  override viewName = "helpCenter";

  override events = {
    ...webLinkEvents,
    ...browseListEvents,
    "tap .itemHeader": (_: Event, header: HTMLElement) => this.#closeTopics(header.parentElement),
  };

  override afterOpen(): void {
    this.#closeTopics();
    // The view is kept, and the router may be another by now.
    this.update();
  }

  override content() {
    return html`
      <h1 class="pageTitle">${t("Help")}</h1>
      <div class="card">
        ${topics().map(({ title, entries }) =>
          helpItem({ title, content: entries.map((entry) => webLink(entry.title, entry.location)) }),
        )}
      </div>
      ${browseList()}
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
