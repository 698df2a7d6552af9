import { deviceCollection } from "../../extensions/models/devicelist/deviceCollection";
import { nodesCollection } from "../../extensions/models/devicelist/nodes";
import { externalStorage, getPartitions, hasNodeStorage } from "../../extensions/models/externalStorage";
import type { StorageDevice } from "../../extensions/models/externalStorage/drives";
import { Refresh } from "../../extensions/ui/refresh";
import { globalEvent } from "../../runtime/globalEvent";
import type { View } from "../../runtime/mvc/view";
import { strandedDrives } from "./ejectMachine";

const heraldTime = 5000;

/** What the storage screen and the tile share: the drives, their refresh, and the confirmation of an eject. */
export class StorageList {
  /** A drive has just been ejected. */
  hasEjected = false;
  readonly #view: Pick<View, "el" | "update" | "listenTo">;
  readonly #refresh = new Refresh();
  #heraldTimer: ReturnType<typeof setTimeout> | undefined;

  constructor(view: Pick<View, "el" | "update" | "listenTo">) {
    this.#view = view;
  }

  /** Undefined until this router has been read. */
  get drives(): StorageDevice[] | undefined {
    return getPartitions().isRead ? [...getPartitions().drives, ...strandedDrives()] : undefined;
  }

  /** Call each time the view opens. */
  listen(onRefreshError?: () => void): void {
    const view = this.#view;
    const update = () => view.update();
    view.listenTo(externalStorage, "complete", update);
    view.listenTo(deviceCollection, "collectionSync", update);
    view.listenTo(nodesCollection, "collectionSync", update);
    view.listenTo(globalEvent, "externalStorage:sync", update);
    view.listenTo(globalEvent, "showEjectHerald", () => this.#showHerald());
    const action = hasNodeStorage()
      ? "/nodes/storage/RefreshStorageDevices"
      : "/storage/GetMountedPartitions";
    this.#refresh.init({
      view,
      refreshID: "externalStorage",
      refreshConfig: { nextSendTimeout: 5000, send: [{ action }, { model: externalStorage }] },
      onError: () => onRefreshError?.(),
    });
  }

  /** Past the cache: drives come and go without the app's doing. */
  async read(): Promise<void> {
    externalStorage.deleteCache();
    await externalStorage.fetch();
  }

  #showHerald(): void {
    const show = (isShown: boolean) => {
      this.hasEjected = isShown;
      this.#view.update();
    };
    show(true);
    clearTimeout(this.#heraldTimer);
    this.#heraldTimer = setTimeout(() => show(false), heraldTime);
  }
}
