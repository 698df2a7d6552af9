/*
 * Offers the name and password of one Wi-Fi band for passing on by text message, email or
 * clipboard. The band comes from the options or from the tab tapped last, and both the drawn
 * details and the outgoing text read it through the same getter, so they agree. Taps reach the
 * sharing methods through the event table. A share ends by clearing this dialog and then seeing to
 * the `hideWebview` option, either directly or by handing it to a follow-up alert.
 */
import copyIcon from "icon:content_copy";
import mail from "icon:mail";
import sms from "icon:sms";
import { html, nothing } from "lit-html";
import { icon } from "../../../partials/icon";
import { clipboard } from "../../../plugins/clipboard";
import { emailComposer } from "../../../plugins/email-composer";
import { inShell } from "../../../plugins/shell";
import { socialSharing } from "../../../plugins/social-sharing";
import type { EventTable } from "../../../runtime/mvc/gestures";
import { withoutIsolates } from "../../../runtime/text/isolates";
import { t } from "../../../runtime/text/translate";
import { Alert } from "./alert";
import { Dialog, type DialogOptions } from "./dialog";
import { kinds } from "./kinds";
import type { Areas } from "./template";

/** A network's name and password as they are, each with its translated label. */
export interface SharedNetwork {
  networkName: { label: string; value: string };
  password: { label: string; value: string };
}

/** A band that is left out is not offered. */
export interface ShareNetworkOptions extends DialogOptions {
  /** The band to show first, as a radio id or a band key. */
  selectedRadio?: string;
  /** The 2.4 GHz band, or the one network of all bands. */
  defaultNetwork?: SharedNetwork;
  fiveGhzNetwork?: { firstRadio?: SharedNetwork; secondRadio?: SharedNetwork };
  sixGhzNetwork?: SharedNetwork;
}

/**
 * `key` and `radio` are two names for the same band, and a choice may use either.
 */
interface Band {
  key: string;
  radio: string;
  label: string;
  network: SharedNetwork;
}

const logged = (error: unknown) => console.warn("sharing the network failed", error);

/** Hands the Wi-Fi's name and password on to somebody else. */
export class Share extends Dialog<ShareNetworkOptions> {
  protected readonly kind = kinds.Share;
  /**
   * Outranks `selectedRadio` while it is set; undefined leaves the choice to the options.
   */
  #chosen: string | undefined;

  /** Shows, and from now on shares, the network of that band. */
  displayRadio(radio: string): void {
    // Has to be set before the draw, which reads it back through `#selected`. A value that fits no
    // band, such as the empty string of a button without `data-radio`, ends at the first band.
    this.#chosen = radio;
    this.draw();
  }

  /**
   * For a network "Home" with the password "abc" the English body is "Connect to my Wi-Fi Network:
   * Home", a blank line, then "Password: abc". With no band on offer the values are empty, but the
   * labels stay.
   */
  buildMessage(): { subject: string; message: string } {
    const { networkName, password } = this.#selected?.network ?? {};
    const lines = [
      t("Connect to my Wi-Fi Network: {0}", [networkName?.value ?? ""]),
      t("Password: {0}", [password?.value ?? ""]),
    ];
    return { subject: t("Connect to my Wi-Fi"), message: withoutIsolates(lines.join("\n\n")) };
  }

  async shareViaSMS(): Promise<void> {
    if (!socialSharing.isPresent) {
      window.alert(t("Social sharing plugin is not available for web"));
      return;
    }
    // A failure is logged and goes no further, so the dialog closes whether or not the plugin
    // succeeded.
    await socialSharing.shareViaSMS(this.buildMessage()).catch(logged);
    this.#finish();
  }

  async shareVieEmail(): Promise<void> {
    if (!emailComposer.isPresent) return;
    const { subject, message } = this.buildMessage();
    try {
      await emailComposer.open({ subject, body: message });
      this.#finish();
    } catch (error) {
      logged(error);
      // `#finish` is not used here, because it would run `hideWebview` at once. The alert gets
      // that as its cancel callback instead, so the message can be seen first.
      this.clear();
      const { hideWebview = () => {} } = this.options;
      new Alert({
        title: t("The email could not be opened"),
        buttonLabels: { cancel: t("OK") },
        cancelCallback: hideWebview,
      }).open();
    }
  }

  async copy(): Promise<void> {
    try {
      await clipboard.copy(this.buildMessage().message);
    } catch (error) {
      logged(error);
      // In the shell a failed copy ends like a finished share; in a browser the dialog stays open
      // behind the notice, with the details still on show.
      if (inShell()) this.#finish();
      else window.alert(t("Not available in web browser"));
      return;
    }
    this.clear();
    const { hideWebview = () => {} } = this.options;
    const copied = { title: t("Copied"), classes: { message: "successImg" }, autoClose: 2000, hideWebview };
    new Alert(copied).open();
  }

  override cancel(): void {
    super.cancel();
    this.options.hideWebview?.();
  }

  /**
   * Goes through this class's own `cancel`, so `hideWebview` runs on this way out as well.
   */
  protected override back(): () => void {
    return () => this.cancel();
  }

  /**
   * Without this, a later showing would start from the tab tapped last time and not from
   * `selectedRadio`.
   */
  protected override afterEnd(): void {
    this.#chosen = undefined;
  }

  #finish(): void {
    this.clear();
    this.options.hideWebview?.();
  }

  /**
   * The order counts twice: it is the order of the tabs, and the first band left after the filter
   * is the fallback of `#selected`.
   */
  get #bands(): Band[] {
    const { defaultNetwork, fiveGhzNetwork = {}, sixGhzNetwork } = this.options;
    const bands = [
      { key: "2_4GHz", radio: "RADIO_2.4GHz", label: t("2.4 GHz"), network: defaultNetwork },
      { key: "5GHz", radio: "RADIO_5GHz", label: t("5 GHz"), network: fiveGhzNetwork.firstRadio },
      { key: "5GHz_2", radio: "RADIO_5GHz_2", label: t("5 GHz-2"), network: fiveGhzNetwork.secondRadio },
      { key: "6GHz", radio: "RADIO_6GHz", label: t("6 GHz"), network: sixGhzNetwork },
    ];
    return bands.filter((band): band is Band => band.network !== undefined);
  }

  /** The first band, where the one that was asked for is not offered */
  get #selected(): Band | undefined {
    // With only the 2.4 GHz and 6 GHz networks given, a wanted "5GHz" matches neither, so 2.4 GHz
    // is taken; "RADIO_6GHz" and "6GHz" both find the last one.
    const wanted = this.#chosen ?? this.options.selectedRadio;
    const bands = this.#bands;
    return bands.find(({ key, radio }) => key === wanted || radio === wanted) ?? bands[0];
  }

  protected override events(): EventTable {
    return {
      ...super.events(),
      "tap .radio": (_, element) => this.displayRadio(element.dataset["radio"] ?? ""),
      "tap .sms": () => this.shareViaSMS(),
      "tap .email": () => this.shareVieEmail(),
      "tap .copy": () => this.copy(),
    };
  }

  protected override template({ header }: Areas): unknown {
    const bands = this.#bands;
    const selected = this.#selected;
    const tab = ({ key, radio, label }: Band) => html`
      <button class="radio" data-radio=${radio} aria-pressed=${key === selected?.key}>${label}</button>
    `;
    // Both parts are undefined when no band is offered, and the list below then stays empty.
    const { networkName, password } = selected?.network ?? {};
    return html`
      <div class="body">
        ${header} ${bands.length > 1 ? html`<div class="segments radioTab">${bands.map(tab)}</div>` : nothing}
        <dl class="infoToShare selectable">
          ${[networkName, password].map((part) => part && html`<div><dt>${part.label}</dt><dd><bdi>${part.value}</bdi></dd></div>`)}
        </dl>
      </div>
      <div class="shareOptions">
        <button class="row sms">${icon(sms)} ${t("Text Message")}</button>
        <button class="row email">${icon(mail)} ${t("Email")}</button>
        <button class="row copy">${icon(copyIcon)} ${t("Copy")}</button>
        <button class="button cancel">${t("Cancel")}</button>
      </div>
    `;
  }
}
