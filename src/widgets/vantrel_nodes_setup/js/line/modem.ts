import { html, nothing } from "lit-html";
import check from "../../../../assets/products/check.svg?no-inline";
import identifyModem from "../../../../assets/setup/identify-modem.svg?no-inline";
import modemPlugIn from "../../../../assets/setup/modem-plug-in.svg?no-inline";
import modemPluggedIn from "../../../../assets/setup/modem-plugged-in.svg?no-inline";
import modemUnplug from "../../../../assets/setup/modem-unplug.svg?no-inline";
import { navigate } from "../../../../runtime/navigate";
import { settings } from "../../../../runtime/settings";
import { markup, t } from "../../../../runtime/text/translate";
import { linked, option, type Step } from "../../../../shared/stepLayout";
import { StepPage } from "../../../../shared/stepPage";
import { view } from "../setupPage";
import { wiringLabels } from "./cables";
import { articleLink, lineStep } from "./linePage";
import { RestartModemStep2 } from "./modemWait";

class RestartModemStep4 extends StepPage<"NEXT"> {
  readonly answers = { NEXT: () => navigate("vantrel_nodes_setup/checkConnection") };

  step(): Step<"NEXT"> {
    return { title: t("Completed"), picture: check, main: ["NEXT", t("Next")] };
  }
}

const whichIsTheModem = () => ["IDENTIFYMODEM", t("Not sure which device is the modem?")] as const;

/** Restarting the modem, and what to try when that has not helped */
export const modemViews = {
  restartModem: lineStep((page) => ({
    leave: "back",
    title: t("Let's give your modem a quick restart"),
    lines: [t("Most ISPs require this when switching routers")],
    picture: modemPluggedIn,
    main: ["NEXT", t("Next")],
    others: [page.can("ISPSETTINGS") && ["ISPSETTINGS", t("Do you have ISP settings to enter?")]],
  })),
  restartModemStep1: lineStep(() => ({
    leave: "back",
    title: t("Unplug your modem"),
    picture: modemUnplug,
    main: ["NEXT", t("It's Unplugged")],
    others: [whichIsTheModem()],
  })),
  restartModemStep2: view(RestartModemStep2),
  restartModemStep3: lineStep(() => ({
    leave: "back",
    title: t("Plug your modem back in"),
    lines: [t("Check that all cables and cords are secured")],
    picture: modemPlugIn,
    main: ["NEXT", t("It's plugged in")],
  })),
  restartModemStep4: view(RestartModemStep4),
  identifyModem: lineStep(
    () => ({
      leave: "back",
      title: t("Identifying your modem"),
      lines: [
        html`<span class="stressed">${markup(
          "Modems are usually connected to the internet via a <span>coaxial cable</span> or <span>phone cable</span> coming into your home.",
        )}</span>`,
      ],
      picture: identifyModem,
      labels: wiringLabels("SET_276"),
      footnote: html`<span class="stressed">${markup("<span>Note:</span> Modems can be horizontal or vertical depending on the brand.")}</span>`,
    }),
    { screenId: "SET_276" },
  ),
  lightsStillOn: lineStep((page) => ({
    leave: "back",
    title: t("Your modem may be unplugged or you may have a battery-powered modem that requires extra help"),
    picture: modemPluggedIn,
    note: articleLink(
      page,
      settings.batteryModemArticle,
      t("Learn more about restarting a battery-powered modem"),
    ),
    others: [whichIsTheModem()],
  })),
  troubleshootModem: lineStep((page) => ({
    title: t("We weren't able to connect with your modem"),
    lines: [t("These are some common fixes:")],
    body: [
      page.can("WIRING")
        ? option(
            "WIRING",
            t("Checking your wiring"),
            t("It might seem silly, but wiring issues can be hard to spot. These are some quick tips."),
          )
        : nothing,
      page.can("RESTART")
        ? option(
            "RESTART",
            t("Restarting your modem again"),
            t("Some modems can be stubborn starting a new connection."),
          )
        : nothing,
    ],
    note: html`<p>${t("Do you have ISP settings?")} ${linked("ISPSETTINGS", html`<a>${t("Enter them here")}</a>`)}</p>`,
    main: ["TRYAGAIN", t("Or, try again")],
    footnote: linked("HELP", markup("We'd love to help you. <span>Give us a call</span>")),
  })),
};
