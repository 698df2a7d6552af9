/*
 * Holds the screens that lead the user through cabling the new parent, from the first connection
 * to the errors found later. Most are fixed steps made by lineStep, with NEXT as the way on.
 * CheckWiring is a class because it has state: the ticked cables decide the picture and whether
 * its button works. In connectModem the way back is left out when the machine's device is marked
 * isNodes.
 */
import { html } from "lit-html";
import { live } from "lit-html/directives/live.js";
import internetPort from "../../../../assets/setup/internet-port.svg?no-inline";
import oneRouter from "../../../../assets/setup/one-router.svg?no-inline";
import swapPorts from "../../../../assets/setup/swap-ports.svg?no-inline";
import wiring from "../../../../assets/setup/wiring.svg?no-inline";
import wiringBoth from "../../../../assets/setup/wiring-both.svg?no-inline";
import wiringCord from "../../../../assets/setup/wiring-cord.svg?no-inline";
import wiringEthernet from "../../../../assets/setup/wiring-ethernet.svg?no-inline";
import { row } from "../../../../partials/row";
import { markup, t } from "../../../../runtime/text/translate";
import { linked, numbered } from "../../../../shared/stepLayout";
import { productVars } from "../product";
import { view } from "../setupPage";
import { LinePage, lineStep, nextButton } from "./linePage";

/**
 * A function, so that the labels are translated each time a step is built. Its result is spread
 * into the step.
 */
const connectedToModem = () => ({ picture: wiring, labels: [t("Internet"), t("Modem"), t("Router")] });

/** Under a picture of the wall socket, the modem and the product */
export function wiringLabels(screenId: "SET_276" | "SET_278"): unknown[] {
  const { txtComms, txtProvider, txtDevice } = productVars(screenId).imageLabels ?? {};
  return [txtComms, txtProvider, txtDevice];
}

type Wire = "internetCord" | "ethernetCable" | "allWires";

/** A checklist. The picture marks the cables that are ticked. */
class CheckWiring extends LinePage {
  /**
   * The set is changed in place, so nothing is redrawn until update is called.
   */
  readonly #ticked = new Set<Wire>();

  override beforeRender(): void {
    // Ticks do not outlast a visit, so the user checks the cables again at each opening.
    this.#ticked.clear();
  }

  get #isComplete(): boolean {
    // Three is the number of members in Wire. A further cable needs this number raised, or the
    // button would unlock too early.
    return this.#ticked.size === 3;
  }

  /**
   * Ticking from top to bottom shows wiringCord, then wiringBoth and, once complete, wiring. The
   * plain wiring picture is also the start, and the third box alone does not change it.
   */
  get #picture(): string {
    const [hasCord, hasEthernet] = [this.#ticked.has("internetCord"), this.#ticked.has("ethernetCable")];
    if (hasCord && hasEthernet) return this.#isComplete ? wiring : wiringBoth;
    return hasCord ? wiringCord : hasEthernet ? wiringEthernet : wiring;
  }

  #row(wire: Wire, question: string) {
    const toggle = () => {
      // Set.delete tells whether the wire was ticked: true means it has just been unticked, and
      // false that it must be added.
      if (!this.#ticked.delete(wire)) this.#ticked.add(wire);
      this.update();
    };
    // A click changes the checkbox before lit-html knows of it. With live the value is compared
    // with the real state of the box and not with the last one drawn, so box and set cannot drift
    // apart.
    return row({
      title: question,
      control: html`<input type="checkbox" .checked=${live(this.#ticked.has(wire))} @change=${toggle} />`,
    });
  }

  /**
   * The button is passed as a note and not as main, so that it can be disabled until all boxes are
   * ticked. With no return type given, "as const" keeps leave from widening to any string.
   */
  step() {
    return {
      leave: "back" as const,
      title: t("Check your wiring"),
      lines: [t("Tap the boxes as you complete these steps.")],
      picture: this.#picture,
      labels: wiringLabels("SET_278"),
      body: html`
        <div class="card wires">
          ${this.#row("internetCord", t("Is the internet cord from your wall connected to your modem?"))}
          ${this.#row(
            "ethernetCable",
            t(
              "Is the ethernet cable between your router and modem connected? Any open port on the modem should work. If your router has a port labeled Internet, use that one.",
            ),
          )}
          ${this.#row("allWires", t("Are all your wires snapped into place?"))}
        </div>
      `,
      note: nextButton({ isDisabled: !this.#isComplete }),
    };
  }
}

/** The cables between the wall, the modem and the new parent */
export const cableViews = {
  connectModem: lineStep(
    ({ machine, options }) => ({
      leave: machine && options.machine.context.device.isNodes ? undefined : "back",
      title: t("Connect the router to your modem or source of internet"),
      lines: [
        markup(
          "If your router has a port labeled <b>Internet</b>, use that one. If not, any port will work.",
        ),
      ],
      ...connectedToModem(),
      main: ["NEXT", t("It's connected")],
    }),
    { screenId: "SET_129" },
  ),
  checkWiring: view(CheckWiring, "SET_278"),
  errorNoCables: lineStep(() => ({
    title: t("Let's check your wiring"),
    lines: [
      t("Make sure your node is connected to your modem or source of internet"),
      markup("If your node has a port labeled <b>Internet</b> use that one. If not, any port will work."),
    ],
    ...connectedToModem(),
    main: ["NEXT", t("It's connected")],
  })),
  errorTooManyCables: lineStep(() => ({
    title: t("We found more than one router ready to be set up."),
    lines: [
      linked(
        "HELP",
        markup(
          "Only one router should be connected to your modem or source of internet. Disconnect any <a>child nodes</a>.",
        ),
      ),
    ],
    picture: oneRouter,
    main: ["NEXT", t("Only 1 router is connected")],
  })),
  errorNotInternetPort: lineStep(() => ({
    leave: "back",
    title: t("It looks like you're not using the internet port"),
    picture: internetPort,
    body: numbered(
      t("Make sure your router is connected to your modem or source of internet"),
      t("Use the port labeled Internet"),
    ),
    main: ["NEXT", t("Try again")],
    others: [["NOTLABELED", t("My ports aren't labeled")]],
  })),
  errorSwapPorts: lineStep(() => ({
    leave: "back",
    title: t("Use the other port on your router"),
    lines: [t("Connect your router to your modem or source of internet using the other port")],
    picture: swapPorts,
    main: ["NEXT", t("Try again")],
  })),
};
