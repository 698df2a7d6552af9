import download from "icon:download";
import { html, nothing } from "lit-html";
import { connectivityMonitor } from "../../../corvex-lib/corvex-util/monitors";
import { vrex } from "../../../corvex-lib/corvex-vrex";
import { deviceCollection } from "../../../extensions/models/devicelist/deviceCollection";
import { nodesCollection } from "../../../extensions/models/devicelist/nodes";
import { firmwareUpdateCheck } from "../../../extensions/models/firmwareUpdateModel";
import { powerTableModel } from "../../../extensions/models/routerAdminModel";
import { uiInterface } from "../../../extensions/uiInterface";
import type { PageBaseView } from "../../../extensions/views/pageBaseView";
import { icon } from "../../../partials/icon";
import { t } from "../../../runtime/text/translate";
import { FirmwareUpdate, type UpdateOptions } from "../../../shared/firmwareUpdate";

type Page = Pick<
  PageBaseView,
  | "sandbox"
  | "isOpen"
  | "update"
  | "showConfirmationMsg"
  | "hideConfirmationMsg"
  | "showFailMsg"
  | "hideFailMsg"
>;

/** A screen's "Update" button: the online test before the update, and the reads after it. */
export class FirmwareOffer {
  readonly controller: FirmwareUpdate;
  /** Without its internet line the router cannot download anything. */
  isDisabled = false;
  readonly #page: Page;
  #isStarting = false;

  /** What a navigation may ask of the screen */
  readonly callable = {
    startFwUpdate: () => void this.start(),
    displaySuccessMessage: () => this.controller.displaySuccessMessage(),
  };

  constructor(page: Page) {
    this.#page = page;
    this.controller = new FirmwareUpdate(page);
    deviceCollection.listenToFirmwareUpdateCheck();
    nodesCollection.listenToFirmwareUpdateCheck();
  }

  async start(options: Pick<UpdateOptions, "viewToNavigate"> = {}): Promise<void> {
    if (this.#isStarting) return;
    this.#isStarting = true;
    this.#page.hideConfirmationMsg();
    this.#page.hideFailMsg();
    this.isDisabled = !(await uiInterface.during("", connectivityMonitor.testRouterOnline));
    this.#isStarting = false;
    this.#page.update();
    if (this.isDisabled || !this.#page.isOpen) return;
    await this.controller.updateFirmware({ ...options, success: readUpdatedRouter });
  }

  /** Nothing while no update waits */
  row(): unknown {
    if (!firmwareUpdateCheck.hasUpdate) return nothing;
    return html`
      <div class="card row firmwareRow">
        ${icon(download)}
        <span class="text">${t("Firmware update available")}</span>
        <button class="button primary" ?disabled=${this.isDisabled} @click=${() => this.start()}>${t("Update")}</button>
      </div>
    `;
  }
}

/** The screens follow the models, which tell a failure themselves. */
function readUpdatedRouter(): void {
  deviceCollection.forceUpdate().catch(() => {});
  if (vrex.isServiceSupported("/powertable/PowerTable")) powerTableModel.reread().catch(() => {});
}
