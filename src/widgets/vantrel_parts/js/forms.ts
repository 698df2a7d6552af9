/*
 * Shows a sample form with many kinds of field and a list of options, for looking at layout and
 * behaviour. One model holds the sample values, the rules and the descriptions of the fields; a
 * form controller draws the text fields from it and a list builder draws the options. The view
 * joins both under one header, whose buttons depend on whether something is being edited. Save
 * only validates here, so the samples are not stored.
 */
import share from "icon:ios_share";
import { html } from "lit-html";
import { ruleSetInterop } from "../../../corvex-lib/validation";
import type { FieldConfig } from "../../../corvex-lib/vrex-field-config/field";
import { FormModel } from "../../../extensions/models/formModel";
import type { ValidationOptions } from "../../../extensions/ui/forms/dynamicValidation";
import { FormBuilderController } from "../../../extensions/ui/forms/formBuilderController";
import { ListBuilder, type ListDeclaration } from "../../../extensions/ui/forms/listBuilder";
import { editingControls } from "../../../partials/editingControls";
import { header } from "../../../partials/header";
import { icon } from "../../../partials/icon";
import { passwordRequirementsTemplate } from "../../../partials/passwordRequirements";
import { create } from "../../../runtime/create";
import { View, type ViewOptions } from "../../../runtime/mvc/view";
import { markupText, t, text } from "../../../runtime/text/translate";

/**
 * These keys tie the model together: defaults, validation and the field and list descriptions all
 * refer to them. Numbers are strings too, as text inputs deliver them.
 */
interface Sample {
  ssid: string;
  passphrase: string;
  owner: string;
  address: string;
  users: string;
  password: string;
  note: string;
  mode: string;
}

/** Every kind of field, with texts and values that are hard to lay out. */
class SampleModel extends FormModel<Sample> {
  /**
   * A function, so each call gives a new object and no two forms share their values. The tags in
   * the first value are part of the name and must appear as plain characters.
   */
  override defaults = (): Sample => ({
    ssid: "<b>Grandma & Grandpa's</b> Network-With-A-Very-Long-Unbroken-Name",
    passphrase: "correct horse battery staple",
    owner: "",
    address: "192.168.1.1",
    users: "50",
    password: "",
    note: "The blue dog's name\nand the year we moved in",
    mode: "Allow",
  });
  /**
   * The sample network name has 65 characters against a maximum of 32, so the form has an error to
   * show even before anything is typed.
   */
  override validation = {
    ssid: { required: true, maxLength: 32 },
    owner: { required: true },
    address: { required: true, ipAddress: true },
    users: { required: true, integer: true },
    password: ruleSetInterop.adminPassword(),
  } as const;
  override validationOptions: ValidationOptions = {
    dynamicValidation: {
      password: ["hasUpperAndLowerCase", "hasAtLeastOneNumber", "minLength", "hasPasswordSpecialCharacter"],
    },
    validationTemplate: { password: passwordRequirementsTemplate },
  };
  override formBuilder: FieldConfig = {
    ssid: { label: text("Wi-Fi Name") },
    passphrase: {
      label: text("Wi-Fi Password"),
      kind: "password",
      display: { mask: "●" },
      // A function, so the label is translated when the icon is drawn and not when the model is
      // created.
      optionalLink: () => icon(share, { label: t("Share") }),
    },
    owner: { label: text("Name"), kind: "name", placeholder: text("Who lives here?") },
    address: { label: text("IP address"), kind: "address", optionalLink: text("Select a device") },
    users: {
      label: text("Maximum number of users"),
      kind: "number",
      infoMessage: text("Enter a number between 1 and 100"),
    },
    password: { label: text("New Password"), kind: "password", autocomplete: "new-password" },
    note: { label: text("Password Hint (optional)"), kind: "lines" },
  };
  /**
   * The keys under `values` must match the entries of `src`. A value is either a plain text or an
   * object with a label and further texts, and the sample has both forms.
   */
  override listBuilder: ListDeclaration = {
    mode: {
      options: { src: ["Disabled", "Allow", "Deny"] },
      display: {
        values: {
          Disabled: text("Off"),
          Allow: {
            label: text("Allow access"),
            description: markupText("Only the listed devices can join.<br>All others are turned away."),
          },
          Deny: { label: text("Deny access"), optionalMsg: text("Recommended") },
        },
      },
    },
  };
}

/** A form as it is read, and the same with all its inputs open. */
export class FormParts extends View<{ editOnly?: boolean }> {
  readonly model = create(SampleModel);
  /**
   * The callbacks read #forms only when a button is used, by which time the field has been set.
   */
  readonly #forms = new FormBuilderController(this, {
    save: () => this.#forms.validate(),
    cancel: () => this.#cancel(),
  });
  list!: ListBuilder<SampleModel>;
  #isEditing = false;

  override initialize(options: ViewOptions & { editOnly?: boolean }): void {
    this.sandbox = options.sandbox;
    // Done before any input, so that undo() in #cancel() has the sample values to go back to.
    this.model.preserveState();
    // Choosing an option does not save it; it only brings up the header's buttons.
    this.list = new ListBuilder(this, { attr: "mode", customSave: () => this.showHeaderButtons(true) });
    super.initialize(options);
  }

  #cancel(): void {
    // The values are restored before the inputs close, so that the fields do not go back to
    // reading with discarded text.
    this.model.undo();
    this.#forms.close();
    this.#forms.hideFormControls();
  }

  showHeaderButtons(isEditing: boolean): void {
    // Kept in a field because template() builds the header anew at each drawing.
    this.#isEditing = isEditing;
    this.update();
  }

  override template(): unknown {
    // Without `editOnly` the fields start out as text to be read; with it all inputs are open from
    // the start.
    return html`
      ${header({ title: t("Router Password"), ...editingControls(this.#isEditing) })}
      <section class="content">
        <div class="card">${this.#forms.of(this.model, this.options.editOnly ?? false).build()}</div>
        ${this.list.build()}
      </section>
    `;
  }
}
