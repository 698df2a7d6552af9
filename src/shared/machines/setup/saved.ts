import * as v from "valibot";
import { UserCredentials } from "../../../extensions/connectivity/credentials";
import { local } from "../../../runtime/store";
import { setupMachine } from "../setupMachine";
import type { SetupContext, SetupDevice } from "./context";
import { setupKeys } from "./keys";

const text = v.optional(v.string());
const flag = v.optional(v.boolean());

/** Parsing with these schemas drops every field that they do not name, so no secret can be saved by mistake. */
const Node = v.object({
  address: text,
  macAddress: text,
  serialNumber: text,
  deviceID: text,
  networkID: text,
  modelNumber: text,
  hardwareVersion: text,
  deviceLocation: text,
  isChild: flag,
  isArdentMesh: flag,
});
const Nodes = v.array(Node);

const Progress = v.object({
  resumeAt: v.picklist(["provision", "wifi", "name", "children", "childName", "finish"]),
  resumePoint: v.optional(v.picklist(["START", "ONBOARDING", "MONITOR"])),
  setupType: text,
  setupUUID: text,
  nid: text,
  fromDashboard: flag,
  upgradeNetwork: flag,
  newNetwork: flag,
  isAddingNodes: flag,
  configuredDevice: flag,
  isEnabled: flag,
  isBluetoothSetup: flag,
  isWifiSetup: flag,
  isWithoutInternet: flag,
  isWithoutAccount: flag,
  hasRouterPassword: flag,
  confirmUpgrade: flag,
  confirmReplace: flag,
  hasSentWifi: flag,
  hasFailedChildren: flag,
  userConsent: flag,
  parent: v.optional(Node),
  device: Node,
  pendingChildren: v.optional(Nodes),
  validChildren: Nodes,
  erroredChildren: Nodes,
  unsupportedChildren: Nodes,
});

const Secrets = v.object({
  credentials: UserCredentials,
  currentWifi: text,
  provisionId: text,
  ssid: text,
  passphrase: text,
});

/** The secure store is slow, and most announcements change nothing. */
let lastSecrets = "";

/** Does nothing until the node is being linked or has its password: before that a new start is clean. */
export function saveSetup(context: SetupContext): void {
  const { connectivity, storage } = setupMachine.sandbox;
  if (!context.resumeAt || connectivity.isLoggingOut) return;
  const { provisionId, ssid, passphrase } = context.parent ?? {};
  const { timestamp: _timestamp, ...credentials } = connectivity.getCredentials();
  const secrets = { credentials, currentWifi: context.currentWifi, provisionId, ssid, passphrase };
  const isFirst = local.get(setupKeys.progress) === null;
  if (isFirst || JSON.stringify(secrets) !== lastSecrets) storage.set(setupKeys.secrets, secrets);
  lastSecrets = JSON.stringify(secrets);
  local.set(setupKeys.progress, v.parse(Progress, context));
}

/** Lays the saved setup over the context and resolves with its credentials. Fails when there is none to go on with. */
export async function loadSetup(context: SetupContext): Promise<UserCredentials> {
  const progress = v.parse(Progress, local.read(setupKeys.progress, Progress));
  const { credentials, currentWifi, provisionId, ssid, passphrase } = await setupMachine.sandbox.storage.get(
    setupKeys.secrets,
    Secrets,
  );
  const parent: SetupDevice = { ...progress.parent, provisionId, ssid, passphrase };
  const joining = progress.resumePoint === "MONITOR" ? progress.device : undefined;
  const unnamed = progress.resumeAt === "childName" ? progress.validChildren.at(-1) : undefined;
  Object.assign(context, progress, { currentWifi, parent, device: joining ?? unnamed ?? parent });
  return credentials;
}
