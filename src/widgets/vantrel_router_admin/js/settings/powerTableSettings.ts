/*
 * Lets the user choose the region that limits the router's transmission power, as a settings page
 * or as a step of a setup that supplies a machine. The list writes the choice into a draft of
 * powerTableModel. On the settings page the save is preceded by questions about its side effects;
 * in a setup those are switched off, and the machine is told the result instead.
 */
import { html } from "lit-html";
import { getCountriesList } from "../../../../corvex-lib/corvex-util/powerTable";
import { powerTableModel } from "../../../../extensions/models/routerAdminModel";
import { radioCollection } from "../../../../extensions/models/wireless/radioCollection";
import type { SaveResult } from "../../../../extensions/saving/runSave";
import type { Content } from "../../../../extensions/ui/dialogs/template";
import { ListBuilder } from "../../../../extensions/ui/forms/listBuilder";
import { SettingsPage } from "../../../../extensions/views/settingsPage";
import { t, text } from "../../../../runtime/text/translate";

/** The country whose limit on transmission power the router keeps. A setup shows this screen too. */
export class PowerTableSettings extends SettingsPage<typeof powerTableModel> {
  override viewName = "powerTableSettings";
  override headerText = "Transmit Region";
  override holdsPolling = true;
  override model = this.draftOf(powerTableModel);
  protected override readsOnEveryOpen = false;
  protected override saveSettings = {
    spinner: {
      title: text("Saving your region settings..."),
      subtext: text("This could take a few minutes."),
    },
    searchTime: 300_000,
  };
  #list!: ListBuilder<typeof powerTableModel>;

  override beforeRender(): void {
    // A machine is present when a setup runs this screen, and then confirmSave is not wanted.
    this.confirmsSave = !this.machine;
    this.backButtonPath = this.options.backButtonPath;
    this.#list = new ListBuilder(this, {
      attr: "country",
      customList: (codes) =>
        getCountriesList(codes.map(String)).map(({ country, text }) => ({ value: country, text: t(text) })),
      // A new choice also takes away the confirmation of an earlier save, which would no longer
      // match the list.
      setValue: (country) => {
        this.hideConfirmationMsg();
        this.model.set("country", country);
      },
    });
  }

  override content() {
    return html`
      <p class="explanation">${t("Maximum allowed Wi-Fi transmission power varies by region. Choosing a region sets that limit.")}</p>
      <p class="explanation">${t("You could be subject to fines and penalties if you choose a region other than where you will use the router.")}</p>
      ${this.#list.build()}
    `;
  }

  protected override read(): Promise<void> {
    // Once the countries are known, the list can be drawn during the read, so the wait message is
    // kept for the first load.
    if (powerTableModel.get("supportedCountries").length > 0) return super.read();
    return this.sandbox.uiInterface.during(t("Please wait..."), () => super.read());
  }

  protected override async confirmSave(): Promise<boolean> {
    const channelNote = html`
      <p>${t('By changing your region, your wireless channel and channel width will be set to "Auto".')}</p>
      <p>${t("You can choose a channel and/or channel width later, if you like.")}</p>
    `;
    // The questions run in order and stop at the first refusal. With a chosen channel both dialogs
    // appear; with automatic channels only the restart is asked about. Cancelling either one
    // undoes the draft, so the list returns to the earlier region.
    const isAgreed =
      (!hasChosenChannel() || (await this.#ask(t("Channel Update"), channelNote, t("Ok")))) &&
      (await this.#ask(
        t("Restart required"),
        t("Changing your region requires restarting your router."),
        t("Continue"),
      ));
    if (!isAgreed) this.model.undo();
    return isAgreed;
  }

  protected override afterSave({ outcome, isCutOff }: SaveResult): void {
    // An outcome other than "saved" sends nothing, so the setup stays on this step. A save that
    // went through but lost the connection sends RECONNECT in place of DONE.
    if (outcome === "saved") this.machine?.service.send(isCutOff ? "RECONNECT" : "DONE");
  }

  #ask(title: string, message: Content, confirm: string): Promise<boolean> {
    const classes = { main: "vantrel_router_admin startAligned" };
    return this.sandbox.dialog.alert({
      title,
      message,
      classes,
      buttonLabels: { cancel: t("Cancel"), confirm },
    });
  }
}

/**
 * One radio is enough: a channel of "6" on a single radio gives true, while "0" with "Auto" on all
 * of them gives false. With band steering enabled the answer is false whatever the radios hold.
 */
const hasChosenChannel = (): boolean =>
  !radioCollection.defaults.isBandSteeringEnabled &&
  [...radioCollection].some(
    (radio) => radio.get("settings.channel") !== "0" || radio.get("settings.channelWidth") !== "Auto",
  );
