import modemCable from "../../../../assets/setup/modem-cable.svg?no-inline";
import { t } from "../../../../runtime/text/translate";
import { productVars } from "../product";
import { plain } from "../setupPage";

/** The new parent's way to the internet */
export const lineViews = {
  connectModem: plain(
    () => {
      const { txtHeader, txtBody, imageLabels } = productVars("SET_129");
      return {
        leave: "back",
        title: txtHeader,
        lines: [txtBody],
        picture: modemCable,
        labels: [t("Modem"), imageLabels?.txtDevice],
        main: ["NEXT", t("Next")],
      };
    },
    { screenId: "SET_129" },
  ),
};
