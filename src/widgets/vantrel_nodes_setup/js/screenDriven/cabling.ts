import { html } from "lit-html";
import wiring from "../../../../assets/setup/wiring.svg?no-inline";
import type { MachineTransition } from "../../../../runtime/machine";
import { navigate } from "../../../../runtime/navigate";
import { settings } from "../../../../runtime/settings";
import { t } from "../../../../runtime/text/translate";
import type { Step } from "../../../../shared/stepLayout";
import { StepPage } from "../../../../shared/stepPage";
import { productVars } from "../product";
import { checkLine, goOnToWifi, openIspForm } from "./line";
import { setupInit, sharedFunctions } from "./setupInit";

/** Explains a fault in the new parent's cables. Without a machine it chooses the next screen itself. */
abstract class CablingPage<Event extends string> extends StepPage<Event, { machine?: MachineTransition }> {
  #reiteration = false;

  /** From the second display on */
  protected reiterate?(): void;

  override afterOpen(): void {
    setupInit(this.sandbox);
    sharedFunctions.setView(this);
    if (this.#reiteration) this.reiterate?.();
    this.#reiteration = true;
  }

  protected send(event: string, otherwise: () => unknown): void {
    const { machine } = this.options;
    if (machine) machine.service.send(event);
    else otherwise();
  }

  protected ask(
    title: string,
    message: unknown,
    confirm: string,
    confirmCallback: () => void,
    onCall?: () => void,
  ): void {
    void this.sandbox.dialog.alert({
      title,
      message: html`${message}`,
      nodesPopup: true,
      buttonLabels: { confirm, cancel: t("Back") },
      confirmCallback,
      customEvents: onCall ? [{ el: ".callUs", cb: onCall }] : [],
    });
  }
}

const contactLine = (call: unknown) => html`
  <p>${t("Want to talk?")} ${call} · <a href=${settings.supportPage} target="_blank" rel="noopener">${t("Chat With Us")}</a></p>
`;

export class ExtraCable extends CablingPage<"TRYAGAIN"> {
  readonly answers = { TRYAGAIN: () => this.send("TRYAGAIN", checkLine) };

  step(): Step<"TRYAGAIN"> {
    const { txtBody, imgProduct } = productVars("SET_343");
    return {
      leave: undefined,
      title: t("Looks like you plugged in something extra."),
      lines: [txtBody],
      picture: imgProduct,
      main: ["TRYAGAIN", t("Try again")],
    };
  }
}

export class WanNotDetected extends CablingPage<"NEXT" | "skip"> {
  readonly #goOffline = () => this.send("WITHOUTINTERNET", goOnToWifi);

  readonly answers = {
    NEXT: () => this.send("NEXT", checkLine),
    skip: () =>
      this.ask(
        t("Continue without internet?"),
        t("You will not have internet until a connection to your modem can be detected."),
        t("Continue without internet"),
        this.#goOffline,
      ),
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
    this.ask(
      t("Still can't detect a connection to your modem"),
      [
        html`<p>${t("You will not have internet until your Vantrel device is connected to your modem and both are connected to power.")}</p>`,
        contactLine(html`<button class="link callUs cancel">${t("Call us")}</button>`),
      ],
      t("Continue without internet"),
      this.#goOffline,
      () => this.send("HELP", () => navigate("vantrel_router_admin/chooseRegion")),
    );
  }
}

export class WanBehindRouter extends CablingPage<"again" | "goOn"> {
  readonly answers = {
    again: () => {
      const { sandbox } = this;
      sandbox.showStaticIPError = sandbox.customInternetSettings === "static";
      if (!sandbox.customInternetSettings) return checkLine();
      return openIspForm(sandbox, sandbox.showStaticIPError ? "staticIP" : "pppoeDetected");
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
    this.ask(
      t("We're still detecting that your Vantrel device is connected to a router, but that's okay"),
      [
        html`<p>${t("This might be because your ISP assigns IP addresses that make your modem look like a router. Or, you could be using a modem-router. That's fine, but advanced gamers could experience performance issues.")}</p>`,
        contactLine(html`<a href="tel:${settings.supportPhone}">${t("Call us")}</a>`),
      ],
      t("Continue Anyway"),
      goOnToWifi,
    );
  }
}
