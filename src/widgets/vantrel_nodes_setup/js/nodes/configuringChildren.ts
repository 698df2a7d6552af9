/*
 * Covers the wait while child nodes are looked for and then added. The estimate field is the only
 * state: while it is missing, the title and progress text speak of a search, and once it is set
 * both switch to adding. Opening with children already in the context and hearing FOUNDCHILD lead
 * to the same setter, which works out the time, starts the bar and redraws.
 */
import mesh from "../../../../assets/setup/mesh.svg?no-inline";
import { vrex } from "../../../../corvex-lib/corvex-vrex";
import { globalEvent } from "../../../../runtime/globalEvent";
import { t } from "../../../../runtime/text/translate";
import type { SetupContext } from "../../../../shared/machines/setup/context";
import type { Step } from "../../../../shared/stepLayout";
import { WaitingPage } from "../waitingPage";

interface Estimate {
  seconds: number;
  text: string;
}

/** A parent that onboards its children itself takes them all at once. */
function estimate({ parent, children, forceNoAutoOnboarding }: SetupContext): Estimate {
  // A service list on the parent settles the question even when the entry is not in it, because
  // false does not pass the ??. The general check runs only when the parent or its list is
  // missing.
  const canOnboard =
    parent?.services?.some((service) => service.includes("AutoOnboarding2")) ??
    vrex.isServiceSupported("/nodes/autoonboarding/AutoOnboarding2");
  // One child with isCompanyMorvane is enough for the estimate per child. Two children then give
  // 380 * 2 + 120 = 880 seconds, and an empty list counts as one child, giving 500.
  return canOnboard && !forceNoAutoOnboarding && !children.some((child) => child.isCompanyMorvane)
    ? { seconds: 360, text: t("This could take from 4 to 6 minutes") }
    : {
        seconds: 380 * Math.max(children.length, 1) + 120,
        text: t("This could take from 4 to 6 minutes per child node"),
      };
}

/** Stays from the search for children until one of them has joined. */
export class ConfiguringChildren extends WaitingPage {
  /** Missing while the search goes on */
  #estimate: Estimate | undefined;

  override beforeRender(): void {
    this.#estimate = undefined;
  }

  step(): Step {
    return {
      title: this.#estimate ? t("Adding your child nodes") : t("Looking for your child nodes"),
      lines: [t("Keep your phone in the setup area.")],
      picture: mesh,
      progress: this.#estimate?.text ?? t("This could take up to a minute."),
    };
  }

  override afterOpen(): void {
    super.afterOpen();
    if (this.context.children.length > 0) this.#setEstimate();
  }

  override listen(): void {
    this.listenTo(globalEvent, "FOUNDCHILD", () => this.#setEstimate());
  }

  #setEstimate(): void {
    // Later FOUNDCHILD events end here, so the bar is not started again for each further child.
    if (this.#estimate) return;
    this.#estimate = estimate(this.context);
    this.startBar(this.#estimate.seconds);
    this.update();
  }
}
