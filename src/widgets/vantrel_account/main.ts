/*
 * Ties the account screens to their names for the runtime, with the account page as the default
 * view and the styles loaded alongside. The names match the second part of the paths the screens
 * use to reach each other, such as vantrel_account/twoSVEnabled, so a renamed view needs its
 * callers changed too.
 */
import "./css/account.css";
import type { WidgetDefinition } from "../../runtime/widgets";
import { HelpInfo } from "./js/helpInfo";
import { MyAccount } from "./js/index";
import { SelectCountryCode } from "./js/selectCountryCode";
import { TwoStepVerification } from "./js/twoStepVerification";
import { TwoSVEnabled } from "./js/twoSVEnabled";
import { TwoSVEnterPhoneNumber } from "./js/twoSVEnterPhoneNumber";
import { TwoSVEnterVerificationCode } from "./js/twoSVEnterVerificationCode";

/**
 * Shared by the views below the account page, which alone is a full "page".
 */
const viewType = "internalPage";

/** The user's cloud account and its two-step verification. */
const widget: WidgetDefinition = {
  viewList: {
    defaultView: "index",
    views: {
      index: { View: MyAccount, viewType: "page" },
      helpInfo: { View: HelpInfo, viewType },
      twoStepVerification: { View: TwoStepVerification, viewType },
      twoSVEnterPhoneNumber: { View: TwoSVEnterPhoneNumber, viewType },
      twoSVEnterVerificationCode: { View: TwoSVEnterVerificationCode, viewType },
      twoSVEnabled: { View: TwoSVEnabled, viewType, colorStyle: "dark" },
      selectCountryCode: { View: SelectCountryCode, viewType },
    },
  },
};

export default widget;
