/*
 * Lists the drives of the network with the instructions for reaching their files. StorageList
 * holds the drives and tells of failures, while the page starts the reads and decides which state
 * to draw. A read begins when the page starts to listen, on each return to it and on a retry.
 * Reads are numbered, so that only the latest one may change what the page shows.
 */
import { html, nothing } from "lit-html";
import { hasNodeStorage, hasSmbServer } from "../../../extensions/models/externalStorage";
import { helpLink } from "../../../extensions/ui/help";
import { refreshButton } from "../../../extensions/ui/refresh";
import { PageBaseView } from "../../../extensions/views/pageBaseView";
import { readState } from "../../../partials/readState";
import { row } from "../../../partials/row";
import { t } from "../../../runtime/text/translate";
import { ejectHerald } from "../../../shared/vantrel_external_storage/ejectHerald";
import { StorageList } from "../../../shared/vantrel_external_storage/storageList";
import { storageNodeViews, storageViews } from "../../../shared/vantrel_external_storage/storageView";

/** Every drive of the network, and how to reach its files. */
export class ExternalStorage extends PageBaseView {
  override viewName = "externalStorage";
  override headerText = "External Storage";
  override events = { "tap .refreshBtn": () => this.hideFailMsg() };
  readonly #list = new StorageList(this);
  #isReading = true;
  /**
   * The number of the latest read. It goes up with each fetch and is not reset.
   */
  #reads = 0;

  override listen(): void {
    this.#list.listen(() => this.#tellFailure());
    void this.fetch();
  }

  override async fetch(): Promise<void> {
    const read = ++this.#reads;
    this.#isReading = true;
    this.update();
    // Both outcomes become a boolean, so a failed read does not reject the fetch, which is started
    // in several places without anyone waiting for it.
    const isRead = await this.#list.read().then(
      () => true,
      () => false,
    );
    // The answer to an earlier visit's read may come last.
    if (read !== this.#reads) return;
    // If visit one starts read 1 and visit two read 2, a late end of read 1 has already returned
    // above and can neither show its failure nor end the reading state of read 2.
    if (!isRead) this.#tellFailure();
    this.#isReading = false;
    this.update();
  }

  override onResume(): void {
    void this.fetch();
  }

  /** Without a list, the failed state stands in its place. */
  #tellFailure(): void {
    // A message appears over drives that were read before. With no list yet, this does nothing and
    // the failed state is drawn instead.
    if (this.isOpen && this.#list.drives) this.showFailMsg(t("Something went wrong. Please try again"));
  }

  override headerAction() {
    return refreshButton();
  }

  override banners() {
    return [super.banners(), ejectHerald(this.#list.hasEjected)];
  }

  override content() {
    const authentication = row({
      title: t("Authentication"),
      view: "vantrel_external_storage/authentication",
    });
    return html`
      ${this.#drives()} ${hasSmbServer() ? html`<div class="card">${authentication}</div>` : nothing}
      ${instructions()}
      ${helpLink(t("Learn more about External Storage"))}
    `;
  }

  /**
   * No list yet, an empty list and a filled one are three cases. An empty array is truthy, so it
   * passes the first check and is told as no drives. While a read runs, readState gets false in
   * place of the failure text.
   */
  #drives() {
    const { drives } = this.#list;
    if (!drives)
      return readState(!this.#isReading && t("These settings could not be loaded."), () => this.fetch());
    if (drives.length === 0) return html`<p class="empty">${t("No connected drives.")}</p>`;
    return html`<div class="card storage">${hasNodeStorage() ? storageNodeViews(drives) : storageViews(drives)}</div>`;
  }
}

/**
 * Inside these strings a backslash has to be escaped, so four in the code stand for the two that a
 * Windows path begins with.
 */
const instructions = () => html`
  <h2 class="sectionTitle">${t("Network File Sharing (SMB)")}</h2>
  <div class="card padded prose">
    <p>${t("Devices on your network can access connected storage.")}</p>
    <p>${t("For PC's, enter \\\\ plus the IP address for the storage drive you want to access into Windows Explorer. (Example: \\\\192.168.1.100)")}</p>
    <p>${t("For Macs, open Finder and navigate to Go > Connect to Server. Enter smb:// plus the IP address for the storage drive you want to access. (Example: smb://192.168.1.100)")}</p>
    <p>${t("For iOS devices with iOS 13 or higher, open the Files app and select Browse > More (...) > Connect to Server. Enter SMB:// plus the IP address listed for the storage drive you want to access. (Example: smb://192.168.1.100)")}</p>
    <p>${t('All Android devices and iOS devices with an older version of iOS require an app to access external storage drives. Search for "smb manager" in the Google Play store or the iOS App Store. In the app, enter SMB:// plus the IP address listed for the storage drive you want to access. (Example: smb://192.168.1.100)')}</p>
  </div>
`;
