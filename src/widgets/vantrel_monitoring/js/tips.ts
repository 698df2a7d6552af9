import close from "icon:close";
import { html } from "lit-html";
import { isArdentMesh } from "../../../corvex-lib/corvex-util/nodes";
import { deviceManager } from "../../../corvex-lib/device-manager";
import { helpLink } from "../../../extensions/ui/help";
import { icon } from "../../../partials/icon";
import { t, text } from "../../../runtime/text/translate";
import { MotionPage } from "./motionPage";

const blueLights = [
  text("Make sure all node lights are blue"),
  text("A yellow light means a weak signal between nodes. Move that node closer to another one."),
] as const;

/** The good light of an Ardent node is white. */
const noRedLights = [
  text("Make sure no node light is red"),
  text("A blinking red light means that a node is out of range. Move it closer to another one."),
] as const;

const hasArdentNode = () => deviceManager.nodes.getAll().some(({ model }) => isArdentMesh(model.modelNumber));

const tips = () => [
  [
    text("Connect your nodes wirelessly"),
    text(
      "Motion is sensed in the Wi-Fi between your nodes, so a cable between them hides it. Only the parent node stays wired to your modem.",
    ),
  ],
  hasArdentNode() ? noRedLights : blueLights,
  [
    text("Place nodes near waist height"),
    text("On a table or a low shelf, their signals cross the paths that people walk."),
  ],
  [text("Turn on automatic firmware updates"), text("Updates keep improving how your nodes sense motion.")],
];

/** Four ways to sense motion better. */
export class Tips extends MotionPage {
  override viewName = "tips";
  override restart = true;

  override hasBackButton(): boolean {
    return false;
  }

  override headerAction() {
    return html`<button class="backButton" aria-label=${t("Close")}>${icon(close)}</button>`;
  }

  override content() {
    return html`
      <h2 class="pageTitle">${t("Tips to Improve Motion Detection")}</h2>
      ${tips().map(
        ([title, advice], index) => html`
          <section class="card padded tip">
            <p class="number">${t("TIP #{number}", { number: index + 1 })}</p>
            <h3>${t(title)}</h3>
            <p>${t(advice)}</p>
          </section>
        `,
      )}
      ${helpLink(t("You can find more info in help."))}
    `;
  }
}
