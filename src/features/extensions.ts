import { authentication } from "../extensions/authentication";
import { database } from "../extensions/database";
import { errorHandler } from "../extensions/errorHandler/errorHandler";
import { history } from "../extensions/history";
import { i18n } from "../extensions/i18n";
import { sharedModels } from "../extensions/models/registry";
import { nativeCommunicationsManager } from "../extensions/nativeCommunicationsManager";
import { productConfig } from "../extensions/productConfig/productConfig";
import { mintReport } from "../extensions/reports/mintReport";
import { storage } from "../extensions/storage";
import { storageOverrides } from "../extensions/storageOverrides";
import { dialogs } from "../extensions/ui/dialogs/dialogs";
import { uiInterface } from "../extensions/uiInterface";
import { appNavigator } from "../extensions/utils/appNavigator";
import { inAppBrowser } from "../extensions/utils/inAppBrowser";
import { is24Hour } from "../extensions/utils/is24Hour";
import { keyboard } from "../extensions/utils/keyboard";
import { sharedUtilities } from "../extensions/utils/shared";
import { vrexOverrides } from "../extensions/vrexOverrides";
import type { Application, Extension } from "../runtime/application";

const spinner: Extension = {
  initialize(app: Application): void {
    app.sandbox.uiInterface = uiInterface;
  },
};

/** Installed in this order: each may use what stands before it. */
export const extensions: readonly Extension[] = [
  i18n,
  sharedModels,
  storage,
  spinner,
  database,
  history,
  dialogs,
  keyboard,
  sharedUtilities,
  authentication,
  vrexOverrides,
  storageOverrides,
  errorHandler,
  mintReport,
  productConfig,
  appNavigator,
  inAppBrowser,
  is24Hour,
  nativeCommunicationsManager,
];
