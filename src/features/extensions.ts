import { authentication } from "../extensions/authentication/authentication";
import { bleFace } from "../extensions/ble";
import { connectivity } from "../extensions/connectivity/connectivity";
import { setupConnectivity } from "../extensions/connectivity/setupConnectivity";
import { database } from "../extensions/database";
import { discoveredRouters } from "../extensions/discoveredRouters/discoveredRouters";
import { errorHandler } from "../extensions/errorHandler/errorHandler";
import { history } from "../extensions/history";
import { homeKit } from "../extensions/homeKit";
import { i18n } from "../extensions/i18n";
import { sharedModels } from "../extensions/models/registry";
import { nativeCommunicationsManager } from "../extensions/nativeCommunicationsManager";
import { notifications } from "../extensions/notifications/notifications";
import { productConfig } from "../extensions/productConfig/productConfig";
import { ratings } from "../extensions/ratings/ratings";
import { mintReport } from "../extensions/reports/mintReport";
import { sendFeedback } from "../extensions/reports/sendFeedback";
import { storage } from "../extensions/storage";
import { storageOverrides } from "../extensions/storageOverrides";
import { twoStepVerification } from "../extensions/twoStepVerification/twoStepVerification";
import { dialogs } from "../extensions/ui/dialogs/dialogs";
import { heralds } from "../extensions/ui/heralds/heraldsManager";
import { uiAids } from "../extensions/ui/ui";
import { uiInterface } from "../extensions/uiInterface";
import { appNavigator } from "../extensions/utils/appNavigator";
import { inAppBrowser } from "../extensions/utils/inAppBrowser";
import { is24Hour } from "../extensions/utils/is24Hour";
import { keyboard } from "../extensions/utils/keyboard";
import { sharedUtilities } from "../extensions/utils/shared";
import { vrexOverrides } from "../extensions/vrexOverrides";
import type { Extension } from "../runtime/application";

/** Installed in this order: each may use what stands before it. */
export const extensions: readonly Extension[] = [
  i18n,
  sharedModels,
  storage,
  uiInterface,
  database,
  history,
  uiAids,
  dialogs,
  keyboard,
  sharedUtilities,
  authentication,
  twoStepVerification,
  discoveredRouters,
  setupConnectivity,
  connectivity,
  vrexOverrides,
  storageOverrides,
  errorHandler,
  mintReport,
  sendFeedback,
  productConfig,
  appNavigator,
  inAppBrowser,
  is24Hour,
  homeKit,
  notifications,
  bleFace,
  heralds,
  ratings,
  nativeCommunicationsManager,
];
