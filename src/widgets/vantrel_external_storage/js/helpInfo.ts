/*
 * Shows the help text for external storage, in one of two versions. Where the nodes can hold
 * storage, it explains the screen, the USB ports and the file formats; otherwise it gives a short
 * note for a single router. The choice is made at each drawing.
 */
import { html, nothing } from "lit-html";
import { vrex } from "../../../corvex-lib/corvex-vrex";
import { hasNodeStorage } from "../../../extensions/models/externalStorage";
import { PageBaseView } from "../../../extensions/views/pageBaseView";
import { markup, t } from "../../../runtime/text/translate";

/** Explains external storage for this kind of router. */
export class HelpInfo extends PageBaseView {
  override viewName = "helpInfo";
  override headerText = "Help";
  override restart = true;

  override content() {
    return html`
      <div class="card padded prose">
        <h2>${t("External Storage")}</h2>
        ${hasNodeStorage() ? forNodes() : forRouter()}
      </div>
    `;
  }
}

/**
 * Defined below the class that uses it, which works because content runs only after the whole
 * module has been loaded.
 */
const forNodes = () => html`
  <p>${t("The External Storage screen shows the node or router that a storage device is connected to, along with an Eject option, each partition's name, and how much space they are currently using. When Authentication is on, access to storage devices is available only to those who have the username and password that you set.")}</p>
  <p><b>${t("What can I connect to the USB port on my node or router?")}</b></p>
  <p>${t("You can connect external storage devices to the USB port on nodes and routers to share pictures, videos, and music on your network.")}</p>
  <p>${t("Supported USB file formats:")}</p>
  <p>${markup("<b>Windows®:</b><br />NTFS, FAT32")}</p>
  <p>${markup("<b>Mac®:</b><br />APFS (read only), HFS+, FAT32")}</p>
  <p>${t("The storage device must be formatted properly for the node or router to recognize it.")}</p>
`;

/**
 * The extra paragraph needs both conditions: the model is RK5500 and the ExternalStorage feature
 * is not supported. While the device info is not there, the model number is undefined and the
 * paragraph is left out.
 */
function forRouter() {
  const isReserved =
    vrex.cache.deviceInfo?.modelNumber === "RK5500" && !vrex.isFeatureSupported("ExternalStorage");
  return html`
    <p>${markup("(Not available for all models)<br><br>View an attached USB drive through the External Storage tile.")}</p>
    ${
      isReserved
        ? html`<p>${t("The USB port on the RK5500 is reserved for future expansion. Until then, it will not recognize connected storage devices.")}</p>`
        : nothing
    }
  `;
}
