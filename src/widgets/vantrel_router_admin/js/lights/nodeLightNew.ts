import { html } from "lit-html";
import { nodeLightSettings } from "../../../../extensions/models/routerAdminModel";
import { choice } from "../../../../partials/choice";
import { t } from "../../../../runtime/text/translate";
import { AlwaysSaveablePage } from "../alwaysSaveablePage";
import { lightModeOf, lightModes } from "./lightModes";
import { lightTemplate } from "./lightTemplate";

/** The nodes' lights: on, off, or off at night. */
export class NodeLightNew extends AlwaysSaveablePage<typeof nodeLightSettings> {
  override viewName = "nodeLightNew";
  override headerText = "Node light";
  override outSideHelpInfo = "vantrel_router_admin/lightGuide" as const;
  override confirmationMessage = "Node light setting changed";
  override model = this.draftOf(nodeLightSettings);

  override content() {
    const title = t("The lights on my nodes are");
    const choices = Object.values(lightModes).map((mode) =>
      choice({
        title: t(mode.label),
        isSelected: mode === this.#mode,
        select: () => this.model.set(mode.values),
      }),
    );
    return lightTemplate(html`
      <h2 class="sectionTitle">${title}</h2>
      <div class="card" role="radiogroup" aria-label=${title}>${choices}</div>
    `);
  }

  /** Hours that were set elsewhere show as "Always off", and are saved as that. */
  protected override write(): Promise<void> {
    this.model.set(this.#mode.values);
    return super.write();
  }

  get #mode() {
    return lightModes[lightModeOf(this.model.attributes)];
  }
}
