/*
 * Lists the nodes and client devices that sense motion, with a menu for each row that leads to its
 * history, its details or its removal. Once the engine is known, the page reads the active and the
 * compatible devices and shows a loading state until both reads are done. Later changes of the
 * device collection or the engine draw it again from the shared models, so the rows are not kept
 * here. A removal goes to the router first and then into the engine record.
 */
import add from "icon:add";
import more from "icon:more_vert";
import warning from "icon:warning-fill";
import { html, nothing } from "lit-html";
import { shownName } from "../../../../corvex-lib/device-manager";
import { deviceCollection } from "../../../../extensions/models/devicelist/deviceCollection";
import { nodesCollection } from "../../../../extensions/models/devicelist/nodes";
import {
  getOrganizedBotList,
  isWiredAlone,
  motionDeviceIDs,
  type OrganizedDevice,
} from "../../../../extensions/motion/devices";
import { engineManager } from "../../../../extensions/motion/engineManager";
import { handleCheckingVigil2Compatibility } from "../../../../extensions/motion/motion";
import { Alert } from "../../../../extensions/ui/dialogs/alert";
import { removeNodePopupTemplate } from "../../../../extensions/ui/dialogs/removeNodePopupTemplate";
import { icon } from "../../../../partials/icon";
import { navigate } from "../../../../runtime/navigate";
import { t } from "../../../../runtime/text/translate";
import { drawingOf } from "../../../../shared/deviceIcons";
import { setMotionDevices } from "../../../../shared/sharedMotion/engineConfig";
import { EnginePage } from "../motionPage";
import { loading, lockedUnless } from "../parts";
import { hasWarning, openDeviceMenu } from "./deviceMenu";
import { goToDeviceList } from "./goToDeviceList";
import "../../../../shared/listDevice.css";
import "../../css/devices.css";

/** The nodes and client devices that sense motion. */
export class ManageDevices extends EnginePage {
  override viewName = "manageDevices";
  override headerText = "Manage Devices";
  override restart = true;
  override events = { "tap .addDevice": goToDeviceList };

  #isLoading = true;
  /** Locked while the engine restarts. It opens unlocked: a stopped engine may be lacking a device. */
  #isLocked = false;
  /** The engine restarts after a removal, which the main screen must not show as an error. */
  #hasRemoved = false;

  /**
   * Runs for a new visit, so neither an old lock nor a finished loading state carries over from
   * the last one.
   */
  override beforeRender(): void {
    this.#isLoading = true;
    this.#isLocked = false;
  }

  protected override afterEngine(): void {
    this.listenTo(deviceCollection, "collectionSync", this.update);
    // Both properties lead to the same handler, which asks the engine itself, so it does not
    // matter which of them changes first.
    this.listenTo(this.engine, "change:engineconfig.run", this.#followEngine);
    this.listenTo(this.engine, "change:engineconfig.running", this.#followEngine);
    void Promise.all([
      engineManager.fetchMotionSensingActiveBots(),
      engineManager.fetchMotionSensingCompatibleDevices(),
    ]).then(() => {
      this.#isLoading = false;
      this.update();
    });
  }

  /**
   * Hands the pardon for the restarting engine to the main screen once. It is cleared afterwards,
   * so a later visit without a removal does not hide a real error.
   */
  override backButtonCallback(): void {
    this.sandbox.history.back("vantrel_monitoring", this.#hasRemoved ? { skipError: true } : {});
    this.#hasRemoved = false;
  }

  /**
   * The advice waits for the end of loading, because a count taken from half-read lists could be 2
   * by accident.
   */
  override content() {
    const { availableDevicesCount, devices } = getOrganizedBotList();
    const advice = t(
      "You only have 2 devices active on your Vantrel Vigil network. Add another so we can tell you where motion is happening.",
    );
    return lockedUnless(
      !this.#isLocked,
      html`
        ${!this.#isLoading && availableDevicesCount === 2 ? html`<p class="explanation">${advice}</p>` : nothing}
        <button class="button addDevice">${icon(add)} ${t("Add smart home device")}</button>
        ${
          this.#isLoading
            ? loading()
            : html`<div class="card">${devices.map((device) => this.#row(device))}</div>`
        }
      `,
    );
  }

  /**
   * Reacts to changes alone: an engine that had stopped before the page opened does not lock it.
   */
  #followEngine(): void {
    this.#isLocked = !this.engine.isSensing;
    this.update();
  }

  #row(device: OrganizedDevice) {
    const openMenu = () =>
      openDeviceMenu(device, {
        // With more than two sensing devices the history opens for this one. Otherwise the id is
        // false, and no single device is chosen.
        history: () =>
          navigate("vantrel_monitoring/historical", {
            historyDeviceId: motionDeviceIDs().length > 2 && device.id,
          }),
        details: () => showDetails(device),
        remove: () => void this.#remove(device),
      });
    return html`
      <button class="row motionDevice" aria-haspopup="dialog" @click=${openMenu}>
        <span class="disc">
          ${icon(drawingOf(device.deviceIcon))} ${hasWarning(device) ? icon(warning, { label: t("Warning") }) : nothing}
        </span>
        <span class="text">
          <span class="title"><bdi>${shownName(device.deviceName)}</bdi></span>
          ${device.isOnline ? nothing : html`<span class="subtitle">${t("Offline")}</span>`}
        </span>
        ${icon(more)}
      </button>
    `;
  }

  /**
   * Asks first, with a warning worked out from what would be left, then removes the device.
   */
  async #remove({ id, deviceName }: OrganizedDevice): Promise<void> {
    const deviceIDs = motionDeviceIDs().filter((deviceID) => deviceID !== id);
    // A wired node without devices of its own is not counted. Of four devices, one of them such a
    // node, removing an ordinary one leaves three, of which two count, so the text for 2 is shown.
    const left = getOrganizedBotList({ deviceIDs }).devices.filter((device) => !isWiredAlone(device));
    // Keyed by the number of devices left. For other numbers the question comes without a message.
    const consequences: Record<number, string> = {
      1: t(
        "Doing so will leave you with 1 motion device. You'll need at least 2 devices to use Vantrel Vigil.",
      ),
      2: t(
        "Doing so will leave you with 2 motion devices. You'll need at least 3 to know where in your home motion is happening.",
      ),
    };
    const isConfirmed = await new Alert({
      baseTemplate: removeNodePopupTemplate,
      nodesPopup: true,
      title: t("Are you sure you want to remove {deviceName} from Vantrel Vigil?", {
        deviceName: shownName(deviceName),
      }),
      message: consequences[left.length] ?? nothing,
      buttonLabels: { confirm: t("Remove device"), cancel: t("Cancel") },
    }).ask();
    if (!isConfirmed) return;

    // The order matters: the engine record drops the id after the router has accepted the change,
    // so a write that throws leaves the record and the row as they were. The compatibility check
    // comes last and thus sees the shorter list.
    const isRemoved = await this.write("", async () => {
      await setMotionDevices([id], false);
      this.engine.set({ botIDs: (this.engine.attributes.botIDs ?? []).filter((botID) => botID !== id) });
      if (await handleCheckingVigil2Compatibility(() => this.isShown)) this.#hasRemoved = true;
    });
    // Another phone may have removed it already.
    if (!isRemoved) void engineManager.fetchMotionSensingActiveBots();
  }
}

/**
 * A `nodeType` marks a node; anything else is looked up among the client devices. The origin goes
 * along on every path, so the target can tell where the user came from.
 */
function showDetails({ id, nodeType }: OrganizedDevice): void {
  const origin = { isComingFromMotionManageDevices: true };
  if (nodeType) {
    // A node that is offline or no longer known has no details to open, so the user lands on the
    // router screen instead.
    const model = nodesCollection.get(id);
    if (model?.get("isOnline")) navigate("vantrel_router_admin/routerDetails", { ...origin, model });
    else navigate("vantrel_router_admin", origin);
    return;
  }
  // The device may have left the collection since its row was drawn; then the whole device list
  // opens.
  const model = deviceCollection.get(id);
  if (model) navigate("vantrel_devicelist/detail", { ...origin, model });
  else navigate("vantrel_devicelist", origin);
}
