import type { GuestNetworkSettings } from "../../../corvex-lib/corvex-vrex/actions/guestnetwork";
import type { SimpleWiFiSettings } from "../../../corvex-lib/corvex-vrex/actions/nodes/setup";
import type { RadioInfo } from "../../../corvex-lib/corvex-vrex/actions/wirelessap";
import type { Device } from "../../../corvex-lib/device-manager";

/** A sub-machine's context can only be overwritten, so every field may be set to `undefined`. */
export type Optional<Fields> = { [Name in keyof Fields]?: Fields[Name] | undefined };

interface DeviceFields {
  // From the advertisement
  /** The phone's id for the node; on an iPhone it is not the MAC address. */
  address: string;
  name: string;
  rssi: number;
  /** 0 or 1 from the advertisement; a text once the node has been asked */
  wanStatus: number | string;
  /** 0: none; 4: it can only be a child; 8: it can only be the parent */
  modeLimitation: number;
  isCompanyMorvane: boolean;
  isCompanyVantrel: boolean;

  // From the node's answers
  macAddress: string;
  serialNumber: string;
  modelNumber: string;
  hardwareVersion: string;
  firmwareVersion: string;
  services: string[];
  connectionStatus: string;
  detectedWANType: string;
  isPowerTableSelectable: boolean;
  /** The node was found on the phone's network, so it has power already. */
  isNodes: boolean;
  isArdentMesh: boolean;

  // Its line
  wanSetting: "Static" | "PPPOE" | "PPPOEWithVLAN";
  wanConfigured: "Static" | "PPPOE";
  hasSetWANPort: boolean;

  // Its network in the cloud
  provisionId: string;
  provision: { status: number };
  networkID: string;

  // Its Wi-Fi
  ssid: string;
  passphrase: string;
  wifiSettings: SimpleWiFiSettings;
  radios: RadioInfo["radios"];
  guestNetwork: GuestNetworkSettings;
  /** The phone has not found the node again after a change of its Wi-Fi. */
  didFailToReconnect: boolean;

  // As a child
  isChild: boolean;
  fromDashboard: boolean;
  deviceID: string;
  setupAP: string;
  pin: string;
  /** The join was watched to its end. */
  isSetup: boolean;
  /** After setup: it has joined, and is not in the device list yet. */
  isWaiting: boolean;
  onboardingStatus: string;

  /** The name that the user gives it */
  deviceLocation: string;
}

/** A node during setup. Machines and screens share the record; an empty one stands for no node. */
export interface SetupDevice extends Optional<DeviceFields> {}

/** The radios of the router that is replaced */
export interface StoredWifi {
  serialNumber: string;
  radios: Pick<RadioInfo["radios"][number], "radioID" | "settings">[];
}

type ResumeStep = "provision" | "wifi" | "name" | "children" | "childName" | "finish";

interface ContextFields {
  // How setup was entered
  fromDashboard: boolean;
  upgradeNetwork: boolean;
  newNetwork: boolean;
  legacyRouterSetupOnly: boolean;
  isNimbra: boolean;
  isMesh: boolean;
  /** Nodes are added to a mesh that was there before. */
  isAddingNodes: boolean;
  didResume: boolean;
  /** Names the setup in the usage reports. */
  setupType: string;
  setupUUID: string;
  eventKey: string;
  /** The router in use when setup began */
  productBefore: Pick<SetupDevice, "modelNumber" | "hardwareVersion">;

  // The phone
  hasLocationService: boolean;
  hasLocation: boolean;
  /** New nodes are reached by its own Bluetooth, not by the parent's radio. */
  isEnabled: boolean;
  didDeclineBluetooth: boolean;
  /** The phone is behind a router that is set up already. */
  configuredDevice: boolean;
  /** The Wi-Fi on which the phone was when setup began */
  currentWifi: string;

  // The parent
  parent: SetupDevice;
  /** How the new parent is reached; never both. */
  isBluetoothSetup: boolean;
  isWifiSetup: boolean;
  isWithoutInternet: boolean;
  finishLocally: boolean;
  /** The user goes on with the router's password in place of an account. */
  isWithoutAccount: boolean;
  hasRouterPassword: boolean;
  finishedParentSetup: boolean;
  hasScanned: boolean;
  /** This search has asked for the cable once. */
  hasSeenNoCables: boolean;
  showNotFoundHelp: boolean;
  isWakingUp: boolean;
  hasRejectedHomekitWarning: boolean;

  // Its Wi-Fi
  /** The id of the network that is replaced */
  nid: string;
  storedWifi: StoredWifi;
  confirmUpgrade: boolean;
  confirmReplace: boolean;
  hasEnteredWifiSettings: boolean;
  /** The node may have its new Wi-Fi by now. */
  hasSentWifi: boolean;
  /** The form says "Unable to save network settings". */
  hasWifiSaveFailed: boolean;

  // Children
  childCount: number;
  totalChildCount: number | boolean;
  /** Nodes that were found and whose turn has not ended */
  pendingChildren: SetupDevice[];
  existingChildren: SetupDevice[];
  compatibleNodes: { modelNumber: string }[];
  isAddingMore: boolean;
  /** A node has failed in two batches. */
  hasFailedChildren: boolean;
  /** The last search found no node. */
  hasFailedOnboarding: boolean;
  supportsAutoOnboard: boolean;
  forceNoAutoOnboarding: boolean;
  waitingChildren: SetupDevice[];
  expectedRouterCount: number;
  /** Written by a screen that the user leaves for the one before it */
  backFrom: string;

  /** The answer on the diagnostics screen; missing until the user has touched it, which means yes */
  userConsent: boolean;

  // The parent's radio
  supportsSetup10: boolean;
  supportsBluetooth2: boolean;
  supportsPlyvo2: boolean;
  supportsPlyvo3: boolean;
  scanId: string;
  pinRequestId: string;
  clientRequestId: string;
  versionReads: number;
  /** How often the link to the present node was lost */
  btReconnects: number;
  /** The user has denied the node that was found, or backed out. */
  isDeclined: boolean;

  // Set for each run of a sub-machine
  isChild: boolean;
  simpleSetup: boolean;
  doQuickScan: boolean;
  commType: "parentToChild";
  resumePoint: "START" | "ONBOARDING" | "MONITOR";
  managedDevice: Device;
  error: unknown;

  // The sub-machines' own
  transfersGuests: boolean;
  isAlreadyParent: boolean;
  color: "blue" | "purple" | "red" | "yellow";
  isSingle: boolean;

  // Where the flow goes on
  /** The step at which a saved setup goes on. Nothing is saved while it is missing. */
  resumeAt: ResumeStep;
  /** The state that opened the present side state */
  returnTo: string;
  /** The state that follows once the phone has found the parent on its new Wi-Fi */
  afterReconnect: "setupWifiComplete" | "setLocation" | "welcome" | "resumeStep";
  hasStartScreen: boolean;
  /** The present step has failed before. */
  hasRetried: boolean;
  /** The last join ended well. */
  hasJoined: boolean;
}

/** The live record of a setup. Screens read it and write into it; sub-machines get a shallow copy. */
export interface SetupContext extends Optional<ContextFields> {
  /** The node that the present step is about */
  device: SetupDevice;
  children: SetupDevice[];
  validChildren: SetupDevice[];
  erroredChildren: SetupDevice[];
  unsupportedChildren: SetupDevice[];
  retries: number;
  provisionRetries: number;
  btConnectRetries: number;
  btDisconnectRetries: number;
  btStartClientRetries: number;
}

export const noRetries = {
  retries: 0,
  provisionRetries: 0,
  btConnectRetries: 0,
  btDisconnectRetries: 0,
  btStartClientRetries: 0,
};

export const freshSetupContext = (): SetupContext => ({
  ...noRetries,
  device: {},
  children: [],
  validChildren: [],
  erroredChildren: [],
  unsupportedChildren: [],
});
