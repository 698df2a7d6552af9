import { html, nothing } from "lit-html";
import { isArdentMesh, isPlugNPlayModel } from "../../../../corvex-lib/corvex-util/nodes";
import { vrex } from "../../../../corvex-lib/corvex-vrex";
import { PageBaseView } from "../../../../extensions/views/pageBaseView";
import { t } from "../../../../runtime/text/translate";
import { isMixedNetworkEnvironment } from "../../../../shared/sharedFunctions/nodes";

/** What the colours of a node's light mean, for the product lines that stand in this home. */
export class LightGuide extends PageBaseView {
  override viewName = "lightGuide";
  override headerText = "Node light guide";
  override restart = true;

  override content() {
    const parentModel = vrex.cache.deviceInfo?.modelNumber;
    const ardent = ardentLists(isPlugNPlayModel(parentModel));
    if (!isMixedNetworkEnvironment())
      return isArdentMesh(parentModel) ? ardent : lumoraLists(t("No Internet"));
    return html`
      <p class="explanation">${t("Your network has different types of nodes. The light behavior will be different depending on the model.")}</p>
      <h2 class="productLine">${t("Ardent Mesh")}</h2>
      ${ardent}
      <h2 class="productLine">${t("Lumora Mesh")}</h2>
      ${lumoraLists(t("No internet"))}
    `;
  }
}

const light = (classes: string, title: string, meaning: string) => html`
  <li>
    <div class="row">
      <span class="light ${classes}"></span>
      <span class="text"><span class="title">${title}</span> <span class="subtitle">${meaning}</span></span>
    </div>
  </li>
`;

const lists = (normal: unknown[], duringSetup: unknown[]) => html`
  <ul class="card">${normal}</ul>
  <h2 class="sectionTitle">${t("During setup")}</h2>
  <ul class="card">${light("blue blinking", t("Blue (blinking)"), t("Powering on"))} ${duringSetup}</ul>
`;

const ardentLists = (isPlugIn: boolean) =>
  lists(
    [
      light("white", t("White"), t("Online, everything is good")),
      light("red", t("Red"), t("No Internet")),
      isPlugIn
        ? light("red blinking", t("Red (blinking)"), t("Out of range. Move closer to another node."))
        : nothing,
    ],
    [
      light("blue", t("Blue"), t("Ready for setup")),
      light("white blinking", t("White (blinking)"), t("Setup in progress")),
    ],
  );

const lumoraLists = (noInternet: string) =>
  lists(
    [
      light("blue", t("Blue"), t("Online, everything is good")),
      light("yellow", t("Yellow"), t("Weak signal.")),
      light("red", t("Red"), noInternet),
      light(
        "red blinking",
        t("Red (blinking)"),
        t(
          "Out of range. Move closer to another node. If it's your parent node, make sure it's connected to your modem.",
        ),
      ),
    ],
    [
      light("purple", t("Purple"), t("Ready for setup")),
      light("purple blinking", t("Purple (blinking)"), t("Setup in progress")),
    ],
  );
