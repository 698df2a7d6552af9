import { html } from "lit-html";
import { PageBaseView } from "../../../extensions/views/pageBaseView";
import { create } from "../../../runtime/create";
import { FormParts } from "./forms";

/** The form parts as a page of their own. */
export class FormPage extends PageBaseView {
  override viewName = "formParts";
  protected readonly editOnly: boolean = false;
  #parts!: FormParts;

  override beforeRender(): void {
    this.#parts = create(FormParts, { sandbox: this.sandbox, editOnly: this.editOnly });
  }

  override template(): unknown {
    return html`${this.#parts.el}`;
  }
}

/** With all inputs open. */
export class OpenFormPage extends FormPage {
  protected override readonly editOnly = true;
}
