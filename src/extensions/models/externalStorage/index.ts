import { vrex } from "../../../corvex-lib/corvex-vrex";
import type { SmbServerSettings, StorageNode } from "../../../corvex-lib/corvex-vrex/actions/nodes/storage";
import type { StoragePartition } from "../../../corvex-lib/corvex-vrex/actions/storage";
import { ruleSet } from "../../../corvex-lib/validation";
import type { FieldConfig } from "../../../corvex-lib/vrex-field-config/field";
import { create } from "../../../runtime/create";
import { markupText, text } from "../../../runtime/text/translate";
import type { ErrorTable } from "../../errorHandler/errorTable";
import { shareModels } from "../registry";
import { Transaction } from "../transaction";
import { VantrelCollection } from "../vantrelCollection";
import { VantrelModel } from "../vantrelModel";
import { drivesOfNode, drivesOfRouter, type StorageDevice } from "./drives";

export const hasNodeStorage = (): boolean => vrex.isFeatureSupported("NodesExternalStorage");
export const hasMediaServer = (): boolean => vrex.isServiceSupported("/storage/UPnPMediaServer");
export const hasSmbServer = (): boolean => vrex.isServiceSupported("/nodes/storage/SMBServer");

class PartitionModel extends VantrelModel<StoragePartition> {}
class StorageNodeModel extends VantrelModel<StorageNode> {}

class MountedPartitions extends VantrelCollection<PartitionModel> {
  override readonly getCommand = "/storage/GetMountedPartitions";
  override outputKey = "partitions";
  override model = PartitionModel;

  get drives(): StorageDevice[] {
    return drivesOfRouter(this.map(({ attributes }) => attributes));
  }
}

/** Lists every node that has a USB port, also with nothing plugged in. */
class NodesPartitions extends VantrelCollection<StorageNodeModel> {
  override readonly getCommand = "/nodes/storage/GetNodesPartitions";
  override outputKey = "storageNodes";
  override model = StorageNodeModel;

  get drives(): StorageDevice[] {
    return this.models.flatMap(({ attributes }) => drivesOfNode(attributes));
  }
}

class FtpSettings extends VantrelModel<{ isEnabled: boolean }> {
  override readonly getCommand = "/storage/GetFTPServerSettings";
}

class MediaSettings extends VantrelModel<{ isEnabled: boolean }> {
  override readonly getCommand = "/storage/GetUPnPMediaServerSettings";
}

const element = ".form";

/** Who may open the shared drives */
export class SmbSettings extends VantrelModel<SmbServerSettings> {
  override readonly getCommand = "/nodes/storage/GetSMBServerSettings";
  override readonly setCommand = "/nodes/storage/SetSMBServerSettings";
  /** Another phone may have changed the password meanwhile. */
  override readsBeforeSave = true;
  override defaults = (): SmbServerSettings => ({
    isAnonymousAccessEnabled: true,
    username: "",
    password: "",
  });
  override validation = { username: ruleSet.smbUsername, password: ruleSet.smbPassword };
  override fieldConfig: FieldConfig = {
    username: { label: text("Username") },
    password: { label: text("Password"), kind: "password" },
  };
  override errorHandlerConfig: ErrorTable = {
    ErrorInvalidPassword: { message: markupText("Sorry that's the incorrect password."), element },
    ErrorInvalidUsername: { message: markupText("Sorry that's the incorrect username."), element },
    ErrorMissingPassword: { message: markupText("Password is required."), element },
    ErrorMissingUsername: { message: markupText("Username is required."), element },
    timeout: {
      message: markupText("Your request timed out. Please check your connection and try again."),
      element,
    },
  };

  /** The router tells more than it takes. */
  override toJSON(): SmbServerSettings {
    const { isAnonymousAccessEnabled, username, password } = this.attributes;
    return { isAnonymousAccessEnabled, username, password };
  }
}

const mountedPartitions = create(MountedPartitions);
export const getNodesPartitions = create(NodesPartitions);
export const ftpSettings = create(FtpSettings);
export const mediaSettings = create(MediaSettings);
export const smbSettings = create(SmbSettings);

/** The list that this kind of router keeps */
export const getPartitions = () => (hasNodeStorage() ? getNodesPartitions : mountedPartitions);

export const externalStorage = create(Transaction);
externalStorage.modelArray = () => [
  getPartitions(),
  ...(hasMediaServer() ? [ftpSettings, mediaSettings] : []),
  ...(hasSmbServer() ? [smbSettings] : []),
];

const group = {
  externalStorage,
  get getPartitions() {
    return getPartitions();
  },
  getNodesPartitions,
  ftpSettings,
  mediaSettings,
  smbSettings,
};

declare module "../registry" {
  interface SharedModels {
    externalStorage: typeof group;
  }
}

shareModels("externalStorage", group);
