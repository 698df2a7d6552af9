/*
 * Shows and saves the settings of one radio, or of the radio that leads a group sharing one
 * network. `content` settles which radio that is and stores it in `model`, on which the drawing
 * helpers and the handlers then work. Taps open a list on another screen or change the draft, and
 * nothing reaches the router before a save. Turning Wi-Fi on or off saves at once, and a save on a
 * mesh first passes the questions in `confirmSave`. What is drawn depends on the security type, on
 * steering and on whether the router is part of a mesh.
 */
import { html, nothing } from "lit-html";
import { live } from "lit-html/directives/live.js";
import { dfs, mlo } from "../../../extensions/models/wireless";
import type { Radio } from "../../../extensions/models/wireless/radio";
import { radioCollection } from "../../../extensions/models/wireless/radioCollection";
import { saveSpinners } from "../../../extensions/saving/saveSpinners";
import { helpLink } from "../../../extensions/ui/help";
import { fieldHasFocus } from "../../../extensions/views/fields";
import { SettingsPage } from "../../../extensions/views/settingsPage";
import { row } from "../../../partials/row";
import { unbroken } from "../../../partials/unbroken";
import type { LinkPath, OptionsOf } from "../../../runtime/screenPaths";
import { t } from "../../../runtime/text/translate";
import { wifiRefusals } from "../../../shared/wifiSave/refusals";
import type { OptionType } from "./advancedSettingsOptions";
import { channelLabel, isRadioSteered, modeLabel, securityLabel, widthLabel } from "./labels";

/** Nodes with old firmware do not know them. */
const newSecurityTypes = [
  "WPA3-Personal",
  "WPA2/WPA3-Mixed-Personal",
  "Enhanced-Open+None",
  "Enhanced-Open-Only",
];

/**
 * The constant types keep each path a literal such as `settings.wepSettings.key1`, so the form can
 * check it.
 */
const wepKeys = ([1, 2, 3, 4] as const).map((number) => `settings.wepSettings.key${number}` as const);
const enterprise = (["radiusServer", "radiusPort", "sharedKey"] as const).map(
  (name) => `settings.wpaEnterpriseSettings.${name}` as const,
);
const hiddenKey = { "settings.wpaEnterpriseSettings.sharedKey": { display: { mask: "●" } } };
const passphrase = "settings.wpaPersonalSettings.passphrase";

/** Everything about one radio but its name and password. What is picked on further screens is saved here. */
export class AdvancedSettings extends SettingsPage<Radio, OptionsOf<"vantrel_wireless/advancedSettings">> {
  override viewName = "advancedSettings";
  override headerText = "Advanced Wi-Fi Settings";
  override holdsPolling = true;
  override helpOptions = { helpOption: "advancedSettings" };
  protected override readsOnEveryOpen = false;
  protected override saveSettings = { spinner: saveSpinners.radio };
  protected override refusals = wifiRefusals;
  /** The radios are saved together. `model` is one of this draft's. */
  readonly collection = this.draftOf(radioCollection);
  /**
   * The radio last opened. It is undefined before the first one, and `content` then falls back to
   * the first radio of the collection.
   */
  #radioID: string | undefined;
  /**
   * Whether the explanation of the WEP passphrase is unfolded. It belongs to the screen and is not
   * saved.
   */
  #explainsPassphrase = false;

  override events = {
    "tap .option": (_: Event, row: HTMLElement) => this.#openOptions(row.dataset["id"] as OptionType),
    "tap .generate": () => this.#generateKeys(),
    "change .broadcast": () => this.#toggleBroadcast(),
    "tap .turnOff": () => this.turnOff(),
    "tap .turnOn": () => this.#turn(true),
  };

  /** Edits of another radio would be saved with this one unseen. */
  protected override takeModel(radio: Radio): void {
    // Coming back from a list with the same radio keeps its edits, while opening another radio
    // drops whatever was left in the draft.
    if (radio.id !== this.#radioID) this.collection.undo();
    this.#radioID = radio.id;
  }

  override beforeRender(): void {
    // A fresh drawing folds the explanation away; `update()` leaves it as it is, or the toggle
    // would have no effect.
    this.#explainsPassphrase = false;
  }

  override afterOpen(): void {
    // A step back brings its options without drawing the screen afresh.
    this.backButtonPath = this.options.backButtonPath;
    if (!this.options.displaySuccessMsg) return;
    // The flag is cleared in a copy before the message is shown, so that opening the screen again
    // with these options does not repeat it.
    this.options = { ...this.options, displaySuccessMsg: false };
    this.showConfirmationMsg();
  }

  // What the screen shows

  override title() {
    return unbroken(t(this.headerText));
  }

  override content() {
    // An id that is unset or no longer in the collection leads to the first radio instead of an
    // empty page.
    const radio = this.collection.get(this.#radioID) ?? (this.collection.at(0) as Radio);
    // The guest page also leads to radios that carry the network of another one.
    this.model = this.collection.leaderOf(radio) ?? radio;
    const band = this.model.getRadioString();
    const help = helpLink(t("Learn more about Advanced Wi-Fi Settings"));
    // Both are asked because they can differ: if the leader is on but the radio that the guest
    // page named is off, the page still has to offer to turn the network on.
    if (![radio, this.model].every((each) => each.get("settings.isEnabled"))) {
      const label = band ? t("Turn on {0} Wi-Fi", [band]) : t("Turn on Wi-Fi");
      return html`<button class="button primary turnOn">${label}</button> ${help}`;
    }
    return html`${this.#settings()} ${this.sandbox.connectivity.isNodesRouter ? nothing : this.#ownControls(band)} ${help}`;
  }

  /** The radio's rules count also where none of its fields is drawn. */
  protected override get checkedModels(): Radio[] {
    return [this.model];
  }

  /** The security comes first where it has fields of its own. */
  #settings(): unknown {
    const wifi = html`<h2 class="sectionTitle">${t("Wi-Fi")}</h2>`;
    const security = html`<h2 class="sectionTitle">${t("Security Settings")}</h2>`;
    const type = row({
      title: t("Security Type"),
      value: this.collection.doShowMultipleSecurity
        ? securityLabel("Multiple")
        : securityLabel(this.model.get("settings.security")),
      view: "vantrel_wireless/security",
      class: "securityType",
    });
    const card = (...lines: unknown[]) => html`<div class="card">${lines}</div>`;
    const fields = this.#securityFields();
    // `undefined` means that the type has no fields to fill in here, as with an open network or a
    // password that is already stored. The tuning rows then share the card with the type.
    if (fields === undefined) return html`${wifi} ${card(type, this.#tuning())}`;
    // A new password comes below the Wi-Fi card, while enterprise and WEP fields move the whole
    // security section to the top.
    if (/personal/i.test(this.model.get("settings.security"))) {
      return html`${wifi} ${card(type)} ${security} ${card(fields)} ${card(this.#tuning())}`;
    }
    return html`${security} ${card(type, fields)} ${wifi} ${card(this.#tuning())}`;
  }

  /**
   * Returns the fields that the current security type needs on this page, or `undefined` for none,
   * which `#settings` uses to choose its layout.
   */
  #securityFields(): unknown {
    const security = this.model.get("settings.security");
    if (/enterprise/i.test(security)) return this.form.build(enterprise, hiddenKey);
    // The password is edited on the Wi-Fi page, unless the radio has only now got one.
    if (/personal/i.test(security) && !this.model.source?.has("settings.wpaPersonalSettings")) {
      return this.form.build([passphrase], { [passphrase]: { optionalLink: false } });
    }
    if (security !== "WEP") return undefined;
    // A radio that has only now been switched to WEP may have no settings for it yet, so both
    // values fall back to empty text.
    const { encryption = "", txKey = "" } = this.model.get("settings.wepSettings") ?? {};
    const links = Object.fromEntries(wepKeys.map((path) => [path, { optionalLink: false as const }]));
    return [
      this.#option("encryption", t("Encryption"), encryption.replace("-", " - ")),
      this.form.build(["wepPassphrase"]),
      this.#explainsPassphrase
        ? html`
            <div class="explanation">
              <p>${t("If you need to generate keys, create a passphrase and tap the Generate button.")}</p>
              <p>${t("If you already have keys, skip the passphrase and enter the key(s).")}</p>
            </div>
          `
        : nothing,
      html`<div class="inCard"><button class="button generate">${t("Generate")}</button></div>`,
      this.form.build(wepKeys, links),
      this.#option("txKey", t("TX Key"), txKey),
    ];
  }

  /** How the radio speaks. Where the router steers it, the router decides that. */
  #tuning(): unknown {
    const { model, collection } = this;
    const isMesh = this.sandbox.connectivity.isNodesRouter;
    // Steering is judged by the collection's stored defaults and this radio's band.
    const isSteered = isRadioSteered(collection.defaults, model.get("band"));
    const { mode, channelWidth, channel } = model.get("settings");
    // On a mesh with a mixed default the row says "Mixed" whatever the mode itself is.
    const ownMix = isMesh && model.get("defaultMixedMode");
    // A steered row lacks the `option` class, so the tap handler does not match it and no list can
    // be opened.
    const line = (id: OptionType, title: string, value: string) =>
      isSteered ? row({ title, value: t("Auto") }) : this.#option(id, title, value);
    return [
      line("mode", t("Wi-Fi Mode"), ownMix ? t("Mixed") : modeLabel(model, mode)),
      isMesh ? this.#feature("vantrel_wireless/channelOptimizer", t("Channel Finder")) : nothing,
      dfs.get("isDFSSupported")
        ? this.#feature(
            "vantrel_wireless/dfs",
            t("Dynamic Frequency Selection (DFS)"),
            dfs.get("isDFSEnabled"),
          )
        : nothing,
      mlo.get("isMLOSupported")
        ? this.#feature("vantrel_wireless/mlo", t("Multi-Link Operation (MLO)"), mlo.get("isMLOEnabled"))
        : nothing,
      isMesh
        ? nothing
        : [
            line("channelWidth", t("Channel width"), widthLabel(channelWidth)),
            line("channel", t("Channel"), channelLabel(model, channel)),
          ],
    ];
  }

  /**
   * The id becomes the row's `data-id`, which the tap handler reads back and casts to an
   * `OptionType` without a check; the parameter type is what keeps the two in step.
   */
  #option(id: OptionType, title: string, value: string): unknown {
    return row({ title, value, id, arrow: true, class: "option" });
  }

  #feature(view: LinkPath, title: string, isOn?: boolean): unknown {
    // Three cases: no state at all leaves the row without a value, as for the channel finder, and
    // otherwise it reads "On" or "Off".
    const value = isOn === undefined ? undefined : isOn ? t("On") : t("Off");
    return row({ title, value, view, class: "feature" });
  }

  /** A mesh keeps its radios on and its names in sight. */
  #ownControls(band: string): unknown {
    // The browser flips the switch by itself on a tap. `live` compares with the real state of the
    // element and not with the last drawn value, so that a later undo also moves the switch back.
    const isVisible = this.model.get("settings.broadcastSSID");
    return html`
      <div class="card">
        ${row({
          title: t("Broadcast SSID"),
          subtitle: t(
            "Broadcasting your Wi-Fi names is strongly recommended. Not doing so will not increase security, and will disable WPS.",
          ),
          class: "broadcast",
          control: html`<input class="switch" type="checkbox" role="switch" .checked=${live(isVisible)} />`,
        })}
      </div>
      <button class="button danger turnOff">
        ${band ? t("Turn off {0} Wi-Fi", [band]) : t("Turn off Wi-Fi")}
      </button>
    `;
  }

  // What can be done

  #openOptions(optionType: OptionType): void {
    // A tap while a field has the focus is ignored, so the user does not leave the page in the
    // middle of typing.
    if (!fieldHasFocus())
      this.navigate("vantrel_wireless/advancedSettingsOptions", { model: this.model, optionType });
  }

  /**
   * Folds the explanation in or out from the link at a form field. The key and password fields are
   * built with `optionalLink: false`, the passphrase field is not.
   */
  optionalLinkCb(): void {
    this.#explainsPassphrase = !this.#explainsPassphrase;
    this.update();
  }

  /** Without a passphrase there are no keys to put in the place of those that were typed. */
  #generateKeys(): void {
    if (this.model.get("wepPassphrase")) {
      void this.model.generateKeys();
      return;
    }
    this.#explainsPassphrase = true;
    this.update();
  }

  #toggleBroadcast(): void {
    // Turns around the draft's value without reading the switch; the change waits for Save like
    // any other edit.
    this.model.set("settings.broadcastSSID", !this.model.get("settings.broadcastSSID"));
  }

  async turnOff(): Promise<void> {
    const isSure = await this.sandbox.dialog.alert({
      title: unbroken(t("Are you sure you want to turn off Wi-Fi?")),
      message: t("Your devices will disconnect from your wireless network."),
      buttonLabels: { cancel: t("Cancel"), confirm: t("Yes") },
    });
    // Turning on goes straight to `#turn`; only turning off can cut the user's devices off and
    // needs this question first.
    if (isSure) await this.#turn(false);
  }

  /** A network that several radios carry goes on or off on all of them. */
  async #turn(isEnabled: boolean): Promise<void> {
    const others = this.collection.filter((radio) => this.collection.leaderOf(radio) === this.model);
    // Each radio's own state is kept, since they need not agree: with one on and one off, a failed
    // attempt must bring back that mix and not simply the opposite of `isEnabled`.
    const before = others.map((radio) => [radio, radio.get("settings.isEnabled")] as const);
    // The radios are saved together, so the others have to be changed in the draft before the save
    // begins.
    for (const radio of others) radio.set("settings.isEnabled", isEnabled);
    // A falsy result covers a refusal by the router as well as a question that the user declined.
    if (await this.saveValue("settings.isEnabled", isEnabled)) return;
    for (const [radio, wasEnabled] of before) radio.set("settings.isEnabled", wasEnabled);
  }

  /** What a mesh stands to lose */
  protected override async confirmSave(): Promise<boolean> {
    const { dialog, connectivity } = this.sandbox;
    if (!connectivity.isNodesRouter) return true;
    // This looks at the type as it stands and not at whether it changed, so turning on a radio
    // that already has WPA3-Personal asks as well.
    if (newSecurityTypes.includes(this.model.get("settings.security"))) {
      const isSure = await dialog.alert({
        title: t("Changing security type"),
        message: html`
          <p>${t("Choosing this security type can cause problems with your network if any of your nodes do not support it.")}</p>
          <p>${t("Are you sure you want to select this security type?")}</p>
        `,
        buttonLabels: { cancel: t("Cancel"), confirm: t("Yes") },
      });
      // Declining here ends the save before the second question is put.
      if (!isSure) return false;
    }
    if (this.model.hasChanged("settings.mode")) return true;
    const message = t(
      "Changing security types will cause all wireless devices to disconnect from your Wi-Fi network. You will have to reconnect each device. Do you want to continue?",
    );
    return dialog.alert({
      message: unbroken(message),
      buttonLabels: { cancel: t("Cancel"), confirm: t("Continue") },
    });
  }
}
