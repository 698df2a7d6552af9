import type { DiscoveredRouter } from "../../extensions/discoveredRouters/types";
import type { CodeMethod } from "../../extensions/twoStepVerification/twoStepVerification";
import { screen } from "../../runtime/screenPaths";

interface Failed {
  /** Why the last sign-in failed */
  errorResponse?: unknown;
}

interface LoginOptions extends Failed {
  loginType?: string | undefined;
  nthNode?: boolean | undefined;
  /** The router that the user has chosen from several */
  router?: DiscoveredRouter | undefined;
  /** The app itself has come here, behind a router that it knows already. */
  isAutoForwarded?: boolean;
}

const screens = {
  vantrel_login: screen<Failed>(),
  "vantrel_login/addPhoneNumber": screen(),
  "vantrel_login/adminLogin": screen<LoginOptions>(),
  "vantrel_login/asociateNetwork": screen(),
  "vantrel_login/checkLocalConnection": screen(),
  "vantrel_login/cloudLogin": screen<LoginOptions>(),
  "vantrel_login/confirmRouterAssociation": screen(),
  "vantrel_login/createNodePassword": screen(),
  "vantrel_login/enterNodePin": screen(),
  "vantrel_login/forgotPassword": screen(),
  "vantrel_login/localSelect": screen(),
  "vantrel_login/login2": screen<LoginOptions>(),
  "vantrel_login/login2/showLocal": screen(),
  "vantrel_login/nativeSetup": screen(),
  "vantrel_login/networkSelect": screen<{
    /** The network whose wizard the user has just left */
    networkIdOffline?: string | undefined;
  }>(),
  "vantrel_login/networkSelectPage": screen(),
  "vantrel_login/noAssociatedNetworks": screen(),
  "vantrel_login/nodesLogin": screen<Failed>(),
  "vantrel_login/notifyAccountHolder": screen(),
  "vantrel_login/resetRouterPassword": screen(),
  "vantrel_login/routerAssociation": screen(),
  "vantrel_login/routerTips": screen(),
  "vantrel_login/selectLogin": screen(),
  "vantrel_login/signup": screen(),
  "vantrel_login/twoSVChooseDeliveryMethod": screen(),
  "vantrel_login/twoSVEnterVerificationCode": screen<{
    currentMethod?: CodeMethod;
    /** The code is still being sent. */
    sending?: Promise<void>;
  }>(),
};

type Declared = typeof screens;
declare module "../../runtime/screenPaths" {
  interface Screens extends Declared {}
}

export default screens;
