import hardDrive from "icon:hard_drive";
import { html } from "lit-html";
import { hasNodeStorage } from "../../../extensions/models/externalStorage";
import { type StorageDevice, unsupported } from "../../../extensions/models/externalStorage/drives";
import { refreshButton } from "../../../extensions/ui/refresh";
import { tile } from "../../../partials/tile";
import { t } from "../../../runtime/text/translate";
import type { DashboardTile } from "../../../shared/tile";
import { ejectHerald } from "../../../shared/vantrel_external_storage/ejectHerald";
import { partitionViews, warningNote } from "../../../shared/vantrel_external_storage/partitionView";
import { StorageList } from "../../../shared/vantrel_external_storage/storageList";
import { serverLines, storageNodeViews } from "../../../shared/vantrel_external_storage/storageView";

const shownPartitions = 2;

export class TileBody {
  readonly list: StorageList;
  readonly #tile: DashboardTile;

  constructor(owner: DashboardTile & { isOpen: boolean }) {
    this.#tile = owner;
    this.list = new StorageList(owner);
    if (owner.isOpen) this.listen();
  }

  listen(): void {
    this.list.listen();
    // The tile stops its taps with its last listener, which must come after the refresh button's.
    this.#tile.delegateEvents();
  }

  /** Undefined without drives, once the last one's eject has been confirmed. */
  template() {
    const { drives = [], hasEjected } = this.list;
    if (drives.length === 0 && !hasEjected) return undefined;
    const isMesh = hasNodeStorage();
    return html`
      ${tile({
        drawing: hardDrive,
        title: t("External Storage"),
        ...(isMesh && { view: "vantrel_external_storage" as const }),
        control: isMesh && refreshButton(),
      })}
      ${ejectHerald(hasEjected)} ${isMesh || drives.length === 0 ? storageNodeViews(drives) : summary(drives)}
    `;
  }
}

function summary(drives: readonly StorageDevice[]) {
  const partitions = drives
    .flatMap((drive) => (drive.isSupported ? drive.partitions : []))
    .filter(({ fileSystem }) => fileSystem !== unsupported)
    .slice(0, shownPartitions);
  return html`
    <div class="storageEntry">
      ${
        partitions.length > 0
          ? [partitionViews(partitions), serverLines()]
          : warningNote(t("Unsupported formatting or drive mapping on attached device(s)"))
      }
      <button class="formats navigate" data-view="vantrel_external_storage">${t("See details")}</button>
    </div>
  `;
}
