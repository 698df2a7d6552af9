/*
 * Draws the parent with its children and, above them, a button for each kind of trouble met while
 * adding nodes. beforeRender settles what this visit has to report, and afterOpen loads the device
 * list if there is none yet. #takeNetwork then merges it with this setup's own nodes and redraws.
 * Until then the screen stands without the network. The context carries the results on to the
 * screens that follow.
 */
import info from "icon:info";
import { html } from "lit-html";
import { deviceManager } from "../../../../corvex-lib/device-manager";
import { getPictureByModelNumber } from "../../../../extensions/productConfig/pictures";
import { icon } from "../../../../partials/icon";
import { markup, t } from "../../../../runtime/text/translate";
import type { SetupContext } from "../../../../shared/machines/setup/context";
import type { SetupEvent } from "../../../../shared/machines/setup/events";
import type { Step } from "../../../../shared/stepLayout";
import { pleaseWait } from "../dialogs";
import { SetupPage } from "../setupPage";
import { childrenOfNetwork, type ShownNode } from "./childrenOfNetwork";

const problem = (event: SetupEvent, text: unknown) =>
  html`<button class="problem" data-event=${event}>${text}</button>`;

const node = ({ name, modelNumber }: ShownNode) => html`
  <li><img src=${getPictureByModelNumber(modelNumber)} alt="" /><bdi>${name}</bdi></li>
`;

/**
 * True after a failed onboarding, or when the user was adding nodes and none turned up. Errored
 * children count as found: 0 valid and 1 errored give 1, so the message about errors appears
 * instead of this one.
 */
function foundNoNodes(context: SetupContext): boolean {
  const { fromDashboard, isChild, isAddingMore, finishedParentSetup, validChildren, erroredChildren } =
    context;
  const wasAdding = fromDashboard || (isChild && isAddingMore);
  // A finished parent setup is a result in itself, so an empty list is then no failure.
  const hasNone = !finishedParentSetup && validChildren.length + erroredChildren.length === 0;
  return Boolean(context.hasFailedOnboarding || (wasAdding && hasNone));
}

/** The network as it now stands, and the nodes that did not join it */
export class SuccessSetup extends SetupPage {
  #foundNoNodes = false;
  #network: { parent: ShownNode; children: ShownNode[] } | undefined;

  override beforeRender(): void {
    const { context } = this;
    // Marks the first arrival after setting up a parent. The mark stays in the context, so a later
    // round of adding nodes can still see it.
    if (!context.fromDashboard && !context.isAddingMore) context.finishedParentSetup = true;
    // Has to run before the next line clears the flag it reads. The field keeps the answer through
    // redraws, while the cleared flag keeps an old failure from being reported at the next visit.
    this.#foundNoNodes = foundNoNodes(context);
    context.hasFailedOnboarding = false;
    context.backFrom = undefined;
    this.#network = undefined;
  }

  override async afterOpen(): Promise<void> {
    // A known master means that the list has been loaded, so the spinner and the request are
    // spared.
    if (!deviceManager.nodes.getMaster()) {
      // Without the list the screen shows what this setup knows.
      await this.sandbox.uiInterface.during(pleaseWait(), () =>
        deviceManager.getDevices(true).catch(() => {}),
      );
      // The user may have left during the request, and the context and the page must then be left
      // alone.
      if (!this.isOpen) return;
    }
    this.#takeNetwork();
  }

  step(): Step<SetupEvent> {
    const { erroredChildren, unsupportedChildren, hasFailedChildren } = this.context;
    const hasErrored = erroredChildren.length > 0;
    const keepsFailing = hasErrored && hasFailedChildren;
    const network = this.#network;
    // Several problems can be listed at once. Conditions that do not hold leave false or undefined
    // in the body, which the filter removes.
    return {
      headerAction: html`
        <button data-event="TROUBLESHOOTADDINGNODES" aria-label=${t("Trouble adding nodes?")}>${icon(info)}</button>
      `,
      title: t("Your network"),
      body: [
        this.#foundNoNodes &&
          problem(
            "TROUBLESHOOTADDINGNODES",
            markup("We didn't find any nodes. Try again or <a>troubleshoot</a>"),
          ),
        unsupportedChildren.length > 0 &&
          problem(
            "UNSUPPORTEDCHILDREN",
            html`${t("We found incompatible nodes.")}<br /><a>${t("Learn more")}</a>`,
          ),
        hasErrored &&
          (keepsFailing
            ? problem(
                "FAILEDCHILDREN",
                markup("Some nodes are having trouble joining, do you want to keep trying? <a>See tips</a>"),
              )
            : problem(
                "ERROREDCHILDREN",
                markup(
                  "There was a problem adding child nodes. Restart them and try again. <a>Show me how</a>",
                ),
              )),
        network &&
          html`
            <div class="network">
              <ul class="parent">${node(network.parent)}</ul>
              ${network.children.length > 0 ? html`<ul class="children">${network.children.map(node)}</ul>` : ""}
            </div>
          `,
      ].filter(Boolean),
      main: ["NEXT", keepsFailing ? t("I'll add later") : t("Next")],
      others: [["ADDMORENODES", keepsFailing ? t("Keep trying") : t("Add more nodes")]],
    };
  }

  /** Also notes what the dashboard needs while the new children come online. */
  #takeNetwork(): void {
    const { context } = this;
    const { productConfig, nativeCommunicationsManager } = this.sandbox;
    const parent = deviceManager.nodes.getMaster();
    // The listed master's model wins over what setup noted about the parent. With neither, both
    // values are undefined.
    const { modelNumber, hardwareVersion } = parent?.model ?? context.parent ?? {};
    productConfig.init(modelNumber, hardwareVersion);

    const { all, waiting } = childrenOfNetwork(deviceManager.nodes.getSlaves(), context.validChildren);
    // The one extra is the parent: two listed children and one waiting make 3 + 1 = 4.
    const expectedRouterCount = all.length + 1;
    Object.assign(context, { waitingChildren: waiting, expectedRouterCount });
    // The host app is told only if some child is still missing from the router's list.
    if (waiting.length > 0) {
      const type = "postSetupDashboardData";
      nativeCommunicationsManager.sendInfoToNative({
        type,
        expectedRouterCount,
        hasGracePeriodExpired: false,
      });
    }
    // An empty device name also falls back to the generic word, which is why this is not a check
    // for undefined alone.
    this.#network = { parent: { name: parent?.deviceName || t("Router"), modelNumber }, children: all };
    this.update();
  }
}
