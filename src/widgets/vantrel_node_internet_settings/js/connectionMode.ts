import info from "icon:info";
import { html } from "lit-html";
import type { WanSettingsModel } from "../../../extensions/models/WANSettingsModel";
import { SettingsPage } from "../../../extensions/views/settingsPage";
import { choice } from "../../../partials/choice";
import { t } from "../../../runtime/text/translate";
import { selectOne } from "./typeLists";

/** Each behaviour has one number. */
const numbers = { ConnectOnDemand: "maxIdleMinutes", KeepAlive: "reconnectAfterSeconds" } as const;
type Behavior = keyof typeof numbers;

const groupOf = (wan: WanSettingsModel) => (wan.get("wanType") === "PPPoE" ? "pppoeSettings" : "tpSettings");

export function behaviorText(wan: WanSettingsModel): string {
  const { behavior, reconnectAfterSeconds, maxIdleMinutes } = wan.get(groupOf(wan)) ?? {};
  return behavior === "KeepAlive"
    ? t("Keep Alive (Redial Period: {reconnectTime} seconds)", { reconnectTime: reconnectAfterSeconds })
    : t("Connect on Demand (Max Idle Time: {maxIdleTime} minutes)", { maxIdleTime: maxIdleMinutes });
}

/** Whether a dialled connection stays up, or is made when it is needed */
export class ConnectionMode extends SettingsPage<WanSettingsModel> {
  override viewName = "connectionModeView";
  override headerText = "Connection Mode";
  override editOnly = true;

  override content() {
    return html`
      ${selectOne()} ${this.#behavior("ConnectOnDemand", t("Connect on Demand"))} ${this.#behavior("KeepAlive", t("Keep Alive"))}
    `;
  }

  get #chosen(): Behavior {
    return this.model.get(`${groupOf(this.model)}.behavior`) === "KeepAlive"
      ? "KeepAlive"
      : "ConnectOnDemand";
  }

  #behavior(behavior: Behavior, title: string) {
    const isSelected = behavior === this.#chosen;
    return html`
      <div class="card">
        ${choice({ title, isSelected, select: () => this.#choose(behavior) })}
        <fieldset class="group" ?disabled=${!isSelected}>${this.form.build([`${groupOf(this.model)}.${numbers[behavior]}`])}</fieldset>
      </div>
    `;
  }

  async #choose(behavior: Behavior): Promise<void> {
    if (behavior === this.#chosen) return;
    if (behavior === "ConnectOnDemand") {
      await this.sandbox.dialog.alert({
        dialogIcon: info,
        message: t(
          "If you use the Connect on Demand: Max Idle Time option, you won't be able to access your router remotely since the router will disconnect from the internet when not in use",
        ),
        buttonLabels: { cancel: t("Close") },
      });
    }
    const group = groupOf(this.model);
    // An error in a locked field could not be corrected.
    const locked = `${group}.${numbers[this.#chosen]}`;
    this.model.setAt(locked, this.model.source?.getAt(locked));
    this.form.formValidation.removeErrorMsg(locked);
    this.model.set(`${group}.behavior`, behavior);
  }
}
