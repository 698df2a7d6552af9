/*
 * Runs a page's read of the router and decides what its body shows. body() draws the page's
 * content as soon as #isKnown() holds, and otherwise the state of the read, with load() as the way
 * to try again. listen() ties the page to shared events: two of them redraw it, and
 * "connectivity:clear" starts a new read.
 */
import { deviceCollection } from "../../../extensions/models/devicelist/deviceCollection";
import type { PageBaseView } from "../../../extensions/views/pageBaseView";
import { readState } from "../../../partials/readState";
import { globalEvent } from "../../../runtime/globalEvent";
import { t } from "../../../runtime/text/translate";
import { areSettingsKnown } from "../../../shared/parentalControls/read";

type Page = Pick<PageBaseView, "update" | "listenTo" | "showFailMsg" | "hideFailMsg" | "isOpen">;

/** A screen's read of the router, and what the screen shows until it has something to show. */
export class PageData {
  readonly #page: Page;
  readonly #read: () => Promise<unknown>;
  readonly #isKnown: () => boolean;
  #hasFailed = false;
  #reads = 0;

  constructor(page: Page, read: () => Promise<unknown>, isKnown = areSettingsKnown) {
    this.#page = page;
    this.#read = read;
    this.#isKnown = isKnown;
  }

  listen(redraw = () => this.#page.update()): void {
    this.#page.listenTo(globalEvent, "parentalControls:update", redraw);
    this.#page.listenTo(deviceCollection, "collectionSync", redraw);
    this.#page.listenTo(globalEvent, "connectivity:clear", () => this.load());
  }

  /** After a failure the last known state stays, under a banner. Only the latest read counts. */
  async load(): Promise<void> {
    const page = this.#page;
    const read = ++this.#reads;
    if (this.#hasFailed) page.hideFailMsg();
    this.#hasFailed = false;
    page.update();
    // A read that ends without an error but leaves the page without known data counts as failed
    // too.
    const hasFailed = await this.#read().then(
      () => !this.#isKnown(),
      () => true,
    );
    // If a second load() starts while the first is running, #reads is 2 and the first, with read
    // 1, leaves the flag alone.
    if (read === this.#reads) this.#hasFailed = hasFailed;
    if (this.#hasFailed && this.#isKnown() && page.isOpen)
      page.showFailMsg(t("These settings could not be loaded."));
    page.update();
  }

  body(content: () => unknown): unknown {
    if (this.#isKnown()) return content();
    return readState(this.#hasFailed && t("These settings could not be loaded."), () => this.load());
  }
}
