/*
 * Lists the screens that can follow the landing screen, each under the key of its route with its
 * view and display options, for the runtime to look up. The stylesheet is imported only for its
 * effect. Options that several entries share sit in constants, which entries take whole or spread
 * and then extend; a key written after a spread wins over the same key inside it.
 */
import "../css/main.css";
import type { ViewList } from "../../../runtime/screens";
import { AsociateNetworkView } from "./asociateNetwork";
import { CheckLocalConnection } from "./checkLocalConnection";
import { ConfirmRouterAssociationView } from "./confirmRouterAssociation";
import { CreateNodePasswordView } from "./createNodePassword";
import { EnterNodePinView } from "./enterNodePin";
import { ForgotPasswordView } from "./forgotPassword";
import { LocalSelectView } from "./localSelect";
import { Login2View } from "./login2";
import { NetworkSelectView } from "./networkSelect";
import { NoAssociatedNetworksView } from "./noAssociatedNetworks";
import { NotifyAccountHolderView } from "./notifyAccountHolder";
import { ResetRouterPasswordView } from "./resetRouterPassword";
import { RouterAssociationView } from "./routerAssociation";
import { RouterTips } from "./routerTips";
import { SelectLoginView } from "./selectLogin";
import { SignupView } from "./signup";
import { TwoSVChooseDeliveryMethodView } from "./twoSVChooseDeliveryMethod";
import { TwoSVEnterVerificationCodeView } from "./twoSVEnterVerificationCode";

const viewType = "internalPage";
/** For a screen whose title is the question below its header */
const dark = { viewType, colorStyle: "dark" } as const;
/**
 * Stands under three keys, cloudLogin, login2 and adminLogin, so an option added here changes all
 * three routes. The table does not tell them apart.
 */
const login = { View: Login2View, viewType } as const;
/**
 * The page variant spreads this object and then sets viewType to "page". The spread has to come
 * first there, or "internalPage" would win; holds reaches both variants.
 */
const networkSelect = { View: NetworkSelectView, viewType, holds: "notifications" } as const;

/** Everything that comes after the landing screen */
const views: ViewList["views"] = {
  selectLogin: { View: SelectLoginView, viewType },
  cloudLogin: login,
  login2: login,
  notifyAccountHolder: { View: NotifyAccountHolderView, ...dark },
  networkSelect,
  networkSelectPage: { ...networkSelect, viewType: "page" },
  noAssociatedNetworks: { View: NoAssociatedNetworksView, ...dark },
  adminLogin: login,
  signup: { View: SignupView, viewType, cutoutBackground: "none" },
  forgotPassword: { View: ForgotPasswordView, viewType, cutoutBackground: "none" },
  confirmRouterAssociation: { View: ConfirmRouterAssociationView, ...dark },
  routerAssociation: { View: RouterAssociationView, ...dark },
  createNodePassword: { View: CreateNodePasswordView, viewType },
  enterNodePin: { View: EnterNodePinView, viewType, screenId: "LPC_100" },
  asociateNetwork: { View: AsociateNetworkView, ...dark },
  localSelect: { View: LocalSelectView, viewType },
  checkLocalConnection: { View: CheckLocalConnection, ...dark, cutoutBackground: "none" },
  routerTips: { View: RouterTips, viewType },
  twoSVChooseDeliveryMethod: { View: TwoSVChooseDeliveryMethodView, ...dark },
  twoSVEnterVerificationCode: { View: TwoSVEnterVerificationCodeView, ...dark },
  resetRouterPassword: { View: ResetRouterPasswordView, viewType },
};

export default views;
