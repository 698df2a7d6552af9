import { html, nothing, type TemplateResult } from "lit-html";
import extraCable from "../../../../assets/setup/extra-cable.svg?no-inline";
import wiring from "../../../../assets/setup/wiring.svg?no-inline";
import { Alert } from "../../../../extensions/ui/dialogs/alert";
import { card, closeButton } from "../../../../extensions/ui/dialogs/template";
import type { MachineTransition } from "../../../../runtime/machine";
import { navigate } from "../../../../runtime/navigate";
import { settings } from "../../../../runtime/settings";
import { markup, t } from "../../../../runtime/text/translate";
import type { Step } from "../../../../shared/stepLayout";
import { StepPage } from "../../../../shared/stepPage";
import { productVars } from "../product";
import { checkLine, goOnToWifi, openIspForm } from "./line";
import { setupInit, sharedFunctions } from "./setupInit";

interface Question {
  title: string;
  text: string;
  contact?: TemplateResult;
  confirm: [label: string, answer: () => void];
  /** For the words "Call us", where they are no telephone link */
  onCall?(): void;
}

/** Explains a fault in the new parent's cables. Without a machine it chooses the next screen itself. */
abstract class CablingPage<Event extends string> extends StepPage<Event, { machine?: MachineTransition }> {
  #reiteration = false;

  /** From the second display on */
  protected reiterate?(): void;

  override afterOpen(): void {
    if (!this.options.machine) {
      setupInit(this.sandbox);
      sharedFunctions.setView(this);
    }
    if (this.#reiteration) this.reiterate?.();
    this.#reiteration = true;
  }

  protected send(event: string, otherwise: () => unknown): void {
    const { machine } = this.options;
    if (machine) machine.service.send(event);
    else otherwise();
  }

  protected ask({ title, text, contact, confirm: [confirm, confirmCallback], onCall }: Question): void {
    // A web page must not take the app's place in the web view.
    const openOutside = (event: MouseEvent) => {
      const link = (event.target as Element).closest<HTMLAnchorElement>("a[href^=http]");
      if (!link) return;
      event.preventDefault();
      this.sandbox.util.inAppBrowser.open(link.href);
    };
    const popup = new Alert({
      title,
      message: html`<p>${text}</p>${contact ? html`<p @click=${openOutside}>${contact}</p>` : nothing}`,
      nodesPopup: true,
      buttonLabels: { confirm, cancel: t("Back") },
      confirmCallback,
      baseTemplate: (areas) => html`${closeButton()}${card(areas)}`,
      // The translated text has a bare element, which no keyboard could reach.
      render: (element) => element.querySelector(".callUs")?.setAttribute("href", "#"),
      customEvents: [
        {
          el: ".callUs",
          cb: (event) => {
            event.preventDefault();
            popup.clear();
            onCall?.();
          },
        },
      ],
    });
    popup.open();
  }
}

export class ExtraCable extends CablingPage<"TRYAGAIN"> {
  readonly answers = { TRYAGAIN: () => this.send("TRYAGAIN", checkLine) };

  step(): Step<"TRYAGAIN"> {
    const { txtBody, imgProduct } = productVars("SET_343");
    return {
      leave: undefined,
      title: t("Looks like you plugged in something extra."),
      lines: [txtBody],
      body: html`<div class="cableChain pair"><img src=${imgProduct ?? ""} alt="" /><img src=${extraCable} alt="" /></div>`,
      main: ["TRYAGAIN", t("Try again")],
    };
  }
}

export class WanNotDetected extends CablingPage<"NEXT" | "skip"> {
  readonly #goOffline = () => this.send("WITHOUTINTERNET", goOnToWifi);

  readonly answers = {
    NEXT: () => this.send("NEXT", checkLine),
    skip: () =>
      this.ask({
        title: t("Continue without internet?"),
        text: t("You will not have internet until a connection to your modem can be detected."),
        confirm: [t("Continue without internet"), this.#goOffline],
      }),
  };

  step(): Step<"NEXT" | "skip"> {
    const { txtHeader, txtBody, imageLabels } = productVars("SET_150");
    return {
      leave: undefined,
      title: txtHeader,
      lines: [txtBody],
      picture: wiring,
      labels: [imageLabels?.txtComms, imageLabels?.txtProvider, imageLabels?.txtDevice],
      main: ["NEXT", t("Next")],
      others: [["skip", t("Continue without internet")]],
    };
  }

  protected override reiterate(): void {
    this.ask({
      title: t("Still can't detect a connection to your modem"),
      text: t(
        "You will not have internet until your Vantrel device is connected to your modem and both are connected to power.",
      ),
      contact: markup("Want to talk? <a class='callUs'>Call us</a> or <a href='{url}'>Chat With Us</a>", {
        url: settings.supportPage,
      }),
      confirm: [t("Continue without internet"), this.#goOffline],
      onCall: () => this.send("HELP", () => navigate("vantrel_router_admin/chooseRegion")),
    });
  }
}

export class WanBehindRouter extends CablingPage<"again" | "goOn"> {
  readonly answers = {
    again: () => {
      const entered = this.sandbox.customInternetSettings;
      if (entered === "static") return openIspForm("staticIP", true);
      return entered === "pppoe" ? openIspForm("pppoeDetected") : checkLine();
    },
    goOn: () =>
      navigate("vantrel_nodes_setup/connectToNetworkInitial", {
        navigateTowards: "vantrel_nodes_setup/routerPassword",
      }),
  };

  step(): Step<"again" | "goOn"> {
    const { txtHeader, txtBody, imgModem, imgRouter, imgProduct, imgGreenCircle, imgYellowCircle } =
      productVars("SET_160");
    const chain = [imgModem, imgGreenCircle, imgRouter, imgYellowCircle, imgProduct];
    return {
      leave: undefined,
      title: txtHeader,
      lines: [txtBody],
      body: html`<div class="cableChain">${chain.map((picture) => html`<img src=${picture ?? ""} alt="" />`)}</div>`,
      main: ["again", t("Try again")],
      others: [["goOn", t("That's okay, let's continue")]],
    };
  }

  protected override reiterate(): void {
    this.ask({
      title: t("We're still detecting that your Vantrel device is connected to a router, but that's okay"),
      text: t(
        "This might be because your ISP assigns IP addresses that make your modem look like a router. Or, you could be using a modem-router. That's fine, but advanced gamers could experience performance issues.",
      ),
      contact: markup(
        "Want to talk? <a href='{phoneNumber}'>Call us</a> or <a href='{chatLink}'>Chat With Us</a>",
        { phoneNumber: `tel:${settings.supportPhone}`, chatLink: settings.supportPage },
      ),
      confirm: [t("Continue Anyway"), goOnToWifi],
    });
  }
}
