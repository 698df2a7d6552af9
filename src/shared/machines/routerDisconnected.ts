import { html, nothing } from "lit-html";
import { Alert } from "../../extensions/ui/dialogs/alert";
import { card } from "../../extensions/ui/dialogs/template";
import { globalEvent } from "../../runtime/globalEvent";
import { markup, t } from "../../runtime/text/translate";

interface Loss {
  context: { device: { serialNumber?: string | undefined; ssid?: string | undefined } };
  service: { send(event: "CHECKLOCALROUTER" | "QUITSETUP"): void };
}

declare module "../../runtime/globalEvent" {
  interface GlobalEvents {
    /** The phone has left the Wi-Fi of the router that is being set up. */
    RECONNECTTOSETUPROUTER: [Loss];
    CONNECTEDTOSETUPROUTER: [];
  }
}

/** Stays open until the phone is back or is meant to change its Wi-Fi, whatever the user chooses. */
class RouterDisconnected extends Alert {
  #isChecking = false;
  readonly #service: Loss["service"];

  constructor({ context: { device }, service }: Loss) {
    const { ssid: SSID, serialNumber = "" } = device;
    super({
      title: t("Router Disconnected"),
      message: SSID
        ? markup(
            "You aren't connected to the router you were setting up. Please reconnect to <b>{SSID}</b> to continue setup.",
            { SSID },
          )
        : markup(
            "You aren't connected to the router you were setting up. Please reconnect to the WiFi of the router with serial number <b>{serialNumber}</b> to continue setup.",
            { serialNumber },
          ),
      baseTemplate: (areas) => card({ ...areas, buttons: this.#buttons() }),
    });
    this.#service = service;
  }

  override confirm(): void {
    if (this.#isChecking) return;
    this.#isChecking = true;
    this.draw();
    this.#service.send("CHECKLOCALROUTER");
  }

  override cancel(): void {
    this.#service.send("QUITSETUP");
  }

  protected override back(): () => void {
    return () => this.cancel();
  }

  #buttons() {
    const spinner = html`<span class="spinner spinnerInline" role="img" aria-label=${t("Please wait")}></span>`;
    return html`
      <div class="buttons stacked">
        <button class="button primary confirm" aria-busy=${this.#isChecking ? "true" : nothing}>
          ${this.#isChecking ? spinner : t("Okay, try it now")}
        </button>
        <button class="button plain cancel">${t("Quit Setup")}</button>
      </div>
    `;
  }
}

let isIgnored = false;
let popup: RouterDisconnected | undefined;

/** For the steps in which the phone is meant to change its Wi-Fi. */
export function ignoreConnectionErrors(ignores: boolean): void {
  isIgnored = ignores;
  // An open popup would cover that step, and its check would never be answered.
  if (ignores) popup?.clear();
}

globalEvent.on("RECONNECTTOSETUPROUTER", (loss) => {
  if (!isIgnored) popup = new RouterDisconnected(loss).open();
});
globalEvent.on("CONNECTEDTOSETUPROUTER", () => popup?.clear());
