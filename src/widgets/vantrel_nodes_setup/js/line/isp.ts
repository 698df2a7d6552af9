/*
 * Supplies the screens around a provider's own settings: the choice between a static address,
 * PPPoE and PPPoE over VLAN, two help pages, and the imported forms for typing the settings in.
 * The user comes to the choice first, and the answer given there names the kind of form that is
 * wanted. The help pages hold nothing but text, so opening one leaves what was typed in the form
 * beneath it alone.
 */
import { html } from "lit-html";
import { pressBack } from "../../../../runtime/backButton";
import { settings } from "../../../../runtime/settings";
import { markup, t } from "../../../../runtime/text/translate";
import { option, type Step } from "../../../../shared/stepLayout";
import { StepPage } from "../../../../shared/stepPage";
import { view } from "../setupPage";
import { articleLink, lineStep } from "./linePage";
import { PppoeDetected } from "./pppoeDetected";
import { StaticIP } from "./staticIP";

/** The machine stays with the PPPoE form while this covers it. */
class VlanModal extends StepPage<"BACK"> {
  override pageTransition = true;
  /**
   * Closing takes the path of the back button instead of sending an event. The machine is still at
   * the form beneath, so a BACK sent to it would count as leaving the form, not this help.
   */
  readonly answers = { BACK: pressBack };

  /**
   * The page has no state, so it reads the same whenever it is drawn. The article's address comes
   * from the settings and stays out of the translated sentences, which lets it change without
   * touching a translation.
   */
  step(): Step<"BACK"> {
    return {
      leave: "close",
      title: t("Virtual LAN (VLAN)"),
      body: html`
        <div class="card padded ispHelp">
          <p>${t("Some Internet Service Providers (ISPs) require a VLAN ID before you can connect to the internet. If you don't already have this, contact your ISP.")}</p>
          <h2>${t("Contacting your ISP")}</h2>
          <p>${t("Check your latest internet service bill for the best way to contact your service provider. When you reach them, tell them you're looking for your ISP/PPPoE settings.")}</p>
          <p>${t("Carefully take note of your PPPoE account name, password and VLAN ID number. Enter them to continue with setup.")}</p>
          <p>${t("Note: For Etisalat customers, here are instructions on how to find your settings:")}</p>
          ${articleLink(this, settings.vlanArticle)}
        </div>
      `,
    };
  }
}

/** The settings that some internet providers require */
export const ispViews = {
  cannotConnect: lineStep(() => ({
    leave: "back",
    title: t("What type of ISP settings do you have?"),
    body: [
      option(
        "STATIC",
        t("Static IP"),
        t(
          "A static Internet Protocol (IP) address (static IP address) is a permanent number assigned to a network by an internet service provider (ISP).",
        ),
      ),
      option(
        "PPPOE",
        t("PPPoE"),
        t(
          "Point-to-Point Protocol over ethernet is a specification for connecting multiple computer users on an ethernet local area network to a remote site.",
        ),
      ),
      option(
        "VLAN",
        t("PPPoE over VLAN"),
        t("Sometimes your ISP may require you to have a PPPoE over VLAN to access the internet."),
      ),
    ],
    others: [["WITHOUTINTERNET", t("Skip, and continue without internet")]],
  })),
  pppoeDetected: view(PppoeDetected),
  vlanModal: view(VlanModal),
  staticIP: view(StaticIP),
  ipAddressModal: lineStep(
    () => ({
      leave: "close",
      title: t("What is an IP Address?"),
      body: html`
        <div class="card padded ispHelp">
          <p>${t("An IP address is like a telephone number that computers use to find each other on the internet. They're usually assigned automatically to your router by your ISP, and most people get IP addresses this way.")}</p>
          <p class="stressed">${markup("Some users, however, might have a <span>static IP address</span>, which means that you must tell us what it is before we can get you online.")}</p>
          <p>${t("If you have one and you can't remember it, ask your ISP for help.")}</p>
        </div>
      `,
    }),
    { slidesUp: true },
  ),
};
