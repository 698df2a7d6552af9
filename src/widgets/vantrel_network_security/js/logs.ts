import binoculars from "icon:travel_explore";
import { html, nothing } from "lit-html";
import { guard } from "lit-html/directives/guard.js";
import { deviceCollection } from "../../../extensions/models/devicelist/deviceCollection";
import type { LogOptions, LogRecord } from "../../../extensions/models/networkSecurity";
import { PageBaseView } from "../../../extensions/views/pageBaseView";
import { icon } from "../../../partials/icon";
import { withLink } from "../../../partials/withLink";
import type { OptionsOf } from "../../../runtime/screenPaths";
import { type MarkupText, markupText, t, text } from "../../../runtime/text/translate";
import { logDateFormat } from "./displayDate";
import { needsAccount, openHelp, readFailed } from "./parts";
import { SecurityLog, threatsToDisplay } from "./securityLog";

interface LogKind {
  type: LogOptions["type"];
  /** The counter's field for the last 30 days */
  count: "threats" | "websiteattacks";
  title: string;
  subtitle: MarkupText;
  emptySubtitle: MarkupText;
}

/** A log that reads its next page when the middle of the last one comes into view. */
abstract class LogDetail extends PageBaseView<OptionsOf<"vantrel_network_security/networkThreatsDetails">> {
  override viewName = "networkSecurityLogDetail";
  override shouldReinitialize = "forward" as const;
  override events = {
    "tap .readAgain": () => this.#readNextPage(),
  };
  protected abstract readonly kind: LogKind;
  #log: SecurityLog | undefined;
  #formatDate: ((milliseconds: number) => string) | undefined;
  #observer: IntersectionObserver | undefined;

  /** What a row says below its date */
  protected abstract describe(record: LogRecord): unknown;
  /** Reads what the rows need beside their records. Never rejects. */
  protected prepare?(): Promise<unknown>;

  override beforeRender(): void {
    const { networkId } = this.sandbox.connectivity.getCredentials();
    this.#log = networkId ? new SecurityLog({ networkId, type: this.kind.type }) : undefined;
    this.#formatDate = undefined;
  }

  override async afterOpen(): Promise<void> {
    this.whenClosed(() => this.#observer?.disconnect());
    const log = this.#log;
    if (!log || log.pages.length > 0) return this.#observeMiddleRow();
    await this.prepare?.();
    if (this.isOpen && log === this.#log) await this.#readNextPage();
  }

  async #readNextPage(): Promise<void> {
    const read = this.#log?.readNextPage();
    this.update();
    await read;
    this.updateNow();
    if (this.isOpen) this.#observeMiddleRow();
  }

  /** After a failure the observer stays as it is, and asks again when its row returns. */
  #observeMiddleRow(): void {
    if (this.#log?.state !== "idle") return;
    this.#observer?.disconnect();
    const rows = this.$$(".log:last-of-type > li");
    const middle = rows[Math.floor(rows.length / 2)];
    if (!middle) return;
    const onChange = (reports: IntersectionObserverEntry[]) => {
      if (reports.at(-1)?.isIntersecting) void this.#readNextPage();
    };
    // The area reaches far above the screen, so a row that a fast fling has carried past it counts too.
    this.#observer = new IntersectionObserver(onChange, {
      root: this.$(".content"),
      rootMargin: "1000000px 0px 0px",
      threshold: 1,
    });
    this.#observer.observe(middle);
  }

  override content() {
    const log = this.#log;
    const title = html`<h1 class="pageTitle">${t(this.kind.title)}</h1>`;
    if (!log) return html`${title} ${needsAccount()}`;
    const hasRows = log.pages.length > 0;
    const isEmpty = !hasRows && log.state === "complete";
    const isLoading = log.state === "reading" || (log.state === "idle" && !hasRows);
    return html`
      ${title}
      <p class="lead">${withLink(isEmpty ? this.kind.emptySubtitle : this.kind.subtitle, openHelp)}</p>
      ${isEmpty ? html`<div class="disc large">${icon(binoculars)}</div>` : nothing}
      ${hasRows ? this.#list(log) : nothing}
      ${log.state === "failed" ? readFailed() : nothing}
      ${isLoading ? html`<p class="signature" role="status"><span class="spinner spinnerInline"></span> ${t("Loading...")}</p>` : nothing}
    `;
  }

  #list({ pages }: SecurityLog) {
    const threats = this.options.counter?.get(this.kind.count);
    const total =
      threats === 0
        ? t("No threats in the last 30 days")
        : t("Threats in the last 30 days: {threats}", { threats });
    const page = (records: readonly LogRecord[], index: number) =>
      guard(
        [records],
        () =>
          html`<ul class="log">${records.map((record, at) => this.#row(record, index * threatsToDisplay + at))}</ul>`,
      );
    return html`
      ${threats === undefined ? nothing : html`<h2 class="sectionTitle">${total}</h2>`}
      <div class="card">${pages.map(page)}</div>
      <p class="signature">${t("Only last 500 events are stored")}</p>
    `;
  }

  #row(record: LogRecord, number: number) {
    this.#formatDate ??= logDateFormat(this.sandbox.util.is24Hour.isUsing24Hour());
    return html`
      <li id="log_${number}">
        <p class="note">${this.#formatDate(Number.parseInt(String(record.time), 10))}</p>
        ${this.describe(record)}
      </li>
    `;
  }
}

const subject = (label: string, name: LogRecord["url"]) =>
  html`<p class="subject"><span>${label}</span> <bdi>${name}</bdi></p>`;

export class NetworkThreatsDetails extends LogDetail {
  protected readonly kind: LogKind = {
    type: "threat",
    count: "threats",
    title: text("Network Threats Blocked"),
    subtitle: markupText("We blocked these attempts to access your network. <span>Learn more</span>"),
    emptySubtitle: markupText(
      "We're on the lookout, but haven't found any threats yet. <span>Learn more</span>",
    ),
  };

  protected describe({ ruleName }: LogRecord) {
    return subject(t("Attack name:"), ruleName);
  }
}

export class MaliciousWebsitesDetails extends LogDetail {
  protected readonly kind: LogKind = {
    type: "websiteattack",
    count: "websiteattacks",
    title: text("Malicious Websites Blocked"),
    subtitle: markupText(
      "We identified these websites as malicious and blocked their access to your network. Likewise, we won't allow devices on your network to visit them. <span>Learn more</span>",
    ),
    emptySubtitle: markupText(
      "We're on the lookout, but haven't found any malicious websites yet. <span>Learn more</span>",
    ),
  };

  protected override async prepare(): Promise<void> {
    // Without the device list the rows only lack the names.
    if (deviceCollection.length === 0) await deviceCollection.fetch().catch(() => {});
  }

  protected describe({ url, mac }: LogRecord) {
    const device = mac ? deviceCollection.getByAddress(mac) : undefined;
    return html`
      ${subject(t("Blocked site:"), url)}
      <p class="note">${t("Device:")}&nbsp;<bdi>${device?.get("deviceName") ?? t("Disconnected")}</bdi></p>
    `;
  }
}
