import region from "../../../../assets/setup/region.svg?no-inline";
import { t } from "../../../../runtime/text/translate";
import { plain, view } from "../setupPage";
import { Diagnostics } from "./diagnostics";
import { FirmwareUpdateAvailable } from "./firmwareUpdateAvailable";
import { Personalize } from "./personalize";
import { SuccessSetup } from "./successSetup";

/** From the finished network to the dashboard */
export const finishViews = {
  successSetup: view(SuccessSetup, "SET_109"),
  firmwareUpdateAvailable: view(FirmwareUpdateAvailable),

  customizePowerTable: plain(() => ({
    title: t("Customize your transmit region?"),
    lines: [
      t("Maximum allowed Wi-Fi transmission power varies by region."),
      t("Customizing your region may give you more range."),
    ],
    picture: region,
    main: ["CUSTOMIZE", t("Customize")],
    others: [["DECLINE", t("Don't Customize")]],
  })),

  diagnostics: view(Diagnostics),
  personalize: view(Personalize),
};
