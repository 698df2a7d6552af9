/*
 * Lists the security types that a radio can take and puts the chosen one into its model, without
 * sending anything to the router. The list stays hidden until it is known whether the router is
 * paired with Apple Home, because pairing narrows the choice. A tap goes through the warnings for
 * weak types, and only after a yes is the model changed and the screen left. Types that do not
 * suit are named below the list.
 */
import { html, nothing } from "lit-html";
import { isWeakEncryptionType } from "../../../corvex-lib/corvex-util/wifiSecurity";
import type { Radio } from "../../../extensions/models/wireless/radio";
import { radioCollection } from "../../../extensions/models/wireless/radioCollection";
import { securityModes } from "../../../extensions/stringsMap/wireless";
import { closeButton } from "../../../extensions/ui/dialogs/template";
import { ListBuilder, type ListItem } from "../../../extensions/ui/forms/listBuilder";
import { PageBaseView } from "../../../extensions/views/pageBaseView";
import { pressBack } from "../../../runtime/backButton";
import { type MarkupText, markup, t } from "../../../runtime/text/translate";
import { securityTypesOf } from "./choices";
import { incompatibleList } from "./incompatible";
import { securityLabel } from "./labels";

/**
 * Widened to string keys so that any type a radio reports can be looked up. One without an entry
 * gives undefined, and the list leaves it out.
 */
type Texts = Readonly<Record<string, { label: string; description?: MarkupText }>>;
const texts: Texts = securityModes;

/** The security type of one radio. The screen before saves it. */
export class Security extends PageBaseView<object, Radio> {
  override viewName = "security";
  override headerText = "Security Type";
  override restart = true;
  #list!: ListBuilder<Radio>;
  /** Apple Home has said whether it has a say. */
  #isReady = false;

  override beforeRender(): void {
    this.#list = new ListBuilder(this, {
      attr: "settings.security",
      customList: () => this.#items(),
      setValue: (type) => void this.#choose(type),
    });
    // Not awaited, so that rendering can go on. If the answer is already known, `#isReady` is set
    // before this call returns, and the first drawing has the list; otherwise `update` draws it
    // later.
    void this.#askAppleHome();
  }

  async #askAppleHome(): Promise<void> {
    const { homeKit, uiInterface } = this.sandbox;
    // There is nothing to ask when the check has been made before or the router does not work with
    // HomeKit.
    this.#isReady = homeKit.hasCheckHomeKitPaired || !homeKit.isHomekitCompatible;
    if (this.#isReady) return;
    await uiInterface.during("", async () => homeKit.checkIsHomeKitPaired());
    this.#isReady = true;
    this.update();
  }

  override content() {
    if (!this.#isReady) return nothing;
    const { incompatible } = securityTypesOf(this.model);
    const label = t("{0} security types are not compatible", [incompatible.length]);
    return html`${this.#list.build()} ${incompatibleList(label, incompatible.map(securityLabel))}`;
  }

  #items(): ListItem[] {
    // Stands for radios with differing types. It is the only entry, and `#choose` ignores a tap on
    // it.
    if (radioCollection.doShowMultipleSecurity)
      return [{ value: "Multiple", text: securityLabel("Multiple") }];
    const { connectivity, homeKit } = this.sandbox;
    // Leaves out types that have no text, and WEP on a mesh.
    const offered = securityTypesOf(this.model).compatible.filter(
      (type) => texts[type] && !(type === "WEP" && connectivity.isNodesRouter),
    );
    if (homeKit.isHomekitPaired) {
      const description = t("Remove your router from the Apple Home app to change your security type.");
      const isOnlyOne = (type: string) => type === "WPA2-Personal";
      // Filters what is on offer instead of naming the type outright, so a radio without
      // WPA2-Personal gets no entry it could not use.
      return offered.filter(isOnlyOne).map((value) => ({ value, text: securityLabel(value), description }));
    }
    return offered.map((value) => {
      const { description } = texts[value] ?? {};
      return { value, text: securityLabel(value), ...(description && { description: markup(description) }) };
    });
  }

  async #choose(type: string): Promise<void> {
    // A no in either dialog leaves the model untouched and the screen open.
    if (radioCollection.doShowMultipleSecurity || !(await this.#isSure(type))) return;
    this.model.set("settings.security", type);
    pressBack();
  }

  /**
   * Strong types pass without a question, weak ones need one yes, and WEP needs two.
   */
  async #isSure(type: string): Promise<boolean> {
    if (!isWeakEncryptionType(type)) return true;
    const { dialog } = this.sandbox;
    const isSure = await dialog.alert({
      title: t("You chose a risky security type"),
      message: html`
        <p>${t("The most secure choices use WPA2 or WPA3.")}</p>
        <p>${t("Are you sure you want to continue?")}</p>
      `,
      buttonLabels: { cancel: t("Cancel"), confirm: t("Continue") },
      baseTemplate: ({ header, message, buttons }) =>
        html`${closeButton()}<div class="body">${header} ${message}</div>${buttons}`,
    });
    // Ends here after a no, and after a yes for a weak type other than WEP. WEP goes on to a
    // second question, since it also costs WPS and the faster modes.
    if (!isSure || type !== "WEP") return isSure;
    return dialog.alert({
      title: t("Switching to WEP will disable WPS and Wireless-N/AC network mode."),
      message: t("Do you want to continue?"),
      buttonLabels: { cancel: t("Cancel"), confirm: t("Yes") },
    });
  }
}
