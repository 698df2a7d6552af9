import guest from "icon:group";
import share from "icon:ios_share";
import { html, nothing } from "lit-html";
import { live } from "lit-html/directives/live.js";
import type { SchedulerEvent } from "../../../corvex-lib/corvex-util/schedule";
import { guestNetworksCollection, guestNetworksModel } from "../../../extensions/models/guestNetwork";
import type { GuestNetworksModel } from "../../../extensions/models/guestNetwork/guestNetwork";
import { saveSpinners } from "../../../extensions/saving/saveSpinners";
import { radios } from "../../../extensions/stringsMap/wireless";
import { icon } from "../../../partials/icon";
import { tile, tileLine } from "../../../partials/tile";
import { navigate } from "../../../runtime/navigate";
import { t } from "../../../runtime/text/translate";
import { DashboardTile } from "../../../shared/tile";
import { readSchedule, scheduleText } from "../../../shared/wifiSave/schedule";
import { networksOf, shareGuestNetwork } from "./network";

/** The guest Wi-Fi on the dashboard: one tap turns it on, another one shares it. */
export default class GuestAccessTile extends DashboardTile {
  #schedule: SchedulerEvent | undefined;
  /** What is being saved shows at once. */
  #saving: GuestNetworksModel | undefined;

  override events = {
    "change .switch": () => this.toggleGuestAccess(),
    "tap .share": (_: Event, button: HTMLElement) =>
      shareGuestNetwork(this.sandbox, guestNetworksModel, button.dataset["id"]),
  };

  override listen(): void {
    this.listenTo(guestNetworksCollection, "collectionSync", () => this.update());
  }

  override async fetch(): Promise<void> {
    const [, schedule] = await Promise.all([guestNetworksCollection.init(), readSchedule()]);
    this.#schedule = schedule;
    this.update();
  }

  override template() {
    const isMesh = this.sandbox.connectivity.isNodesRouter;
    const model = this.#saving ?? guestNetworksModel;
    const { isGuestNetworkEnabled: isOn, canEnableGuestNetwork } = model.attributes;
    const networks = networksOf(model, isMesh).filter((radio) => radio.get("isEnabled"));
    const isFixed = guestNetworksCollection.length === 1 && !canEnableGuestNetwork;
    const title = t("Guest Access");
    return tile({
      drawing: guest,
      title,
      status: isOn && networks.length > 0 && scheduleText(this.#schedule, "tile"),
      tone: isOn ? "on" : "off",
      view: "vantrel_guest_access",
      control:
        guestNetworksCollection.length === 0 || isFixed
          ? undefined
          : html`<input class="switch" type="checkbox" role="switch" aria-label=${title} .checked=${live(isOn)} />`,
      lines: isOn
        ? networks.map((radio) => {
            const name = radio.get("guestSSID");
            const id = radio.get("radioID");
            return tileLine({
              title: html`<bdi>${name}</bdi>`,
              note: isMesh ? undefined : t(radios[id as keyof typeof radios] ?? ""),
              view: "vantrel_guest_access",
              action: html`
                <button class="iconButton share" data-id=${id} aria-label=${t("Share {name}", { name })}>${icon(share)}</button>
              `,
            });
          })
        : nothing,
    });
  }

  /** Nobody is let in with a password that everybody knows: the page asks for another one first. */
  async toggleGuestAccess(): Promise<void> {
    if (this.#saving) {
      this.update();
      return;
    }
    const wanted = !guestNetworksModel.get("isGuestNetworkEnabled");
    if (wanted && guestNetworksModel.isDefaultPassword()) {
      this.update();
      navigate("vantrel_guest_access", { methodToCall: "turnOn" });
      return;
    }
    const draft = guestNetworksModel.draft();
    draft.turn(wanted);
    this.#saving = draft;
    this.update();
    const { runSave } = await import("../../../extensions/saving/runSave");
    const { message } = await runSave(draft, { spinner: saveSpinners.guestAccess });
    this.#saving = undefined;
    this.update();
    if (message) await this.sandbox.dialog.alert({ message, buttonLabels: { cancel: t("OK") } });
  }
}
