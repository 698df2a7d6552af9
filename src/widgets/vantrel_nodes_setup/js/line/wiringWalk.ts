import gateway from "../../../../assets/setup/gateway.svg?no-inline";
import hidden from "../../../../assets/setup/hidden.svg?no-inline";
import inTheOpen from "../../../../assets/setup/in-the-open.svg?no-inline";
import { t } from "../../../../runtime/text/translate";
import type { WiringEvent } from "../../../../shared/machines/wiringMachine/parts";
import { option } from "../../../../shared/stepLayout";
import { plain } from "../setupPage";

const wiringStep = plain<WiringEvent>;

/** The screens that only the wiring machine opens */
export const wiringWalkViews = {
  chooseRouterType: wiringStep(() => ({
    leave: "back",
    title: t("What are you setting up?"),
    body: [
      option("NIMBRA", t("Nimbra Nodes")),
      option("MESH", t("Mesh Routers")),
      option("ROUTER", t("Non-Mesh Routers"), t("RV and KQ series")),
    ],
  })),
  explainDifference: wiringStep(
    () => ({
      leave: "close",
      title: t("What's the difference?"),
      lines: [
        t("A modem brings the internet into your home, and a router makes the Wi-Fi."),
        t("A gateway does both in one box."),
      ],
      picture: gateway,
      labels: [t("Modem and router"), t("Gateway")],
    }),
    { slidesUp: true },
  ),
  placeInTheOpen: wiringStep(() => ({
    leave: "back",
    title: t("Place it out in the open"),
    lines: [t("A table or a shelf near your modem is a good spot.")],
    picture: inTheOpen,
    main: ["NEXT", t("Next")],
  })),
  avoidHiding: wiringStep(() => ({
    leave: "back",
    title: t("Don't hide it away"),
    lines: [t("Cabinets and large furniture weaken the Wi-Fi signal.")],
    picture: hidden,
    main: ["NEXT", t("Next")],
  })),
};
