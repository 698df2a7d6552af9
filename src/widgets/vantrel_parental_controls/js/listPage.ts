/*
 * Gives device lists their shared frame: a large title, a help link and a scroll listener that
 * marks when the title is out of sight. Subclasses put largeTitle() and helpLink() into their
 * content, and title() supplies the text.
 */
import { html } from "lit-html";
import { helpLink } from "../../../extensions/ui/help";
import { settings } from "../../../runtime/settings";
import { t } from "../../../runtime/text/translate";
import { LongListPage } from "../../../shared/longList";
import { linkToExternalWebsite } from "../../../shared/sharedFunctions/webPages";
import { isKinwell } from "./product";

/** A list of devices under a large title. The header takes the title over once that has scrolled away. */
export class ListPage extends LongListPage {
  override shouldReinitialize = "always" as const;

  /**
   * The title is looked up on each scroll, since a redraw can add or remove it. A title 40 pixels
   * high counts as away from a scroll position of 41.
   */
  override afterRender(): void {
    super.afterRender();
    const content = this.$(".content");
    const follow = () => {
      const title = this.$(".pageTitle");
      const isAway = !!content && !!title && content.scrollTop > title.offsetHeight;
      content?.parentElement?.classList.toggle("titleAway", isAway);
    };
    content?.addEventListener("scroll", follow, { passive: true });
  }

  override goToHelp(): void {
    linkToExternalWebsite(`${settings.website}/support-article?articleNum=${isKinwell() ? 59180 : 49513}`);
  }

  protected largeTitle(): unknown {
    return html`<p class="pageTitle" aria-hidden="true">${this.title()}</p>`;
  }

  protected helpLink(): unknown {
    return helpLink(isKinwell() ? t("Learn more about Kinwell") : t("Learn more about Parental Controls"));
  }
}
