/*
 * Edits the router's admin password and, where the router supports it, a hint. Before each render
 * the current password is copied from the credentials into the shared model and the draft is
 * rebased on it; the form then edits the draft. Saving goes through passwordChange, which pauses
 * the client while it is unclear which password holds, and this page resumes it afterwards. After
 * a cloud sign-in the page also asks whether the password was made up during setup.
 */
import { html, nothing } from "lit-html";
import { vrex } from "../../../../corvex-lib/corvex-vrex";
import type { FieldConfig } from "../../../../corvex-lib/vrex-field-config/field";
import { adminPasswordModel } from "../../../../extensions/models/adminPasswordModels";
import { runSave, type SaveResult } from "../../../../extensions/saving/runSave";
import { SettingsPage } from "../../../../extensions/views/settingsPage";
import { t, text } from "../../../../runtime/text/translate";
import { passwordChange } from "./passwordChange";

const fields = (): FieldConfig => ({
  adminPassword: {
    label: text("Router Password"),
    kind: "password",
    autocomplete: "new-password",
    isGuarded: true,
    maxlength: 64,
    display: { mask: "●", defaultValue: "●".repeat(8) },
  },
  passwordHint: {
    label: text("Router Password Hint"),
    kind: "lines",
    display: { defaultValue: t("(optional)") },
  },
});

/** The router's admin password, and its hint. Under a cloud sign-in the app does not know the password. */
export class RouterPassword extends SettingsPage<typeof adminPasswordModel> {
  override viewName = "routerPassword";
  override headerText = "Router Password";
  override holdsPolling = true;
  override model = this.draftOf(adminPasswordModel);
  protected override readsOnEveryOpen = false;
  /** The password is the one that the setup has made up. */
  #isGenerated = false;

  override beforeRender(): void {
    const { loginType, adminPassword = "" } = this.sandbox.connectivity.getCredentials();
    // passwordChange later compares the draft with this value to tell a new password from a
    // changed hint, so it has to be in place before editing starts.
    adminPasswordModel.set("adminPassword", loginType === "local" ? adminPassword : "");
    if (!this.#hasHint) {
      for (const model of [adminPasswordModel, this.model]) model.deleteUnsupportedAttribute("passwordHint");
      adminPasswordModel.preserveState();
    }
    // Comes after the changes to adminPasswordModel, so that the draft starts from them and they
    // do not count as edits.
    this.model.rebase();
    this.#isGenerated = false;
  }

  override afterOpen(): void {
    const { connectivity } = this.sandbox;
    if (connectivity.isNodesRouter && connectivity.getCredentials().loginType === "cloud")
      void this.#askWhoChoseIt();
  }

  override content() {
    return html`
      ${this.#isGenerated ? html`<p class="explanation">${t("A router password lets you access settings when you are not online. We created a secure password during setup. Should you need it later, we'll show you how to reset it, or you can change it here.")}</p>` : nothing}
      <div class="card form">${this.form.build(["adminPassword"], fields())} ${this.#hint()}</div>
      ${this.#hasHint && !this.model.get("adminPassword") ? html`<p class="explanation">${t("To add a hint, enter your current password or create a new one.")}</p>` : nothing}
    `;
  }

  protected override async read(): Promise<void> {
    // Without hints there is nothing to request, as the password itself comes from the
    // credentials.
    if (this.#hasHint) await super.read();
  }

  protected override send(): Promise<SaveResult> {
    this.model.setConfirmationMessage();
    const spinner = { title: text("Saving...") };
    // The resume belongs in finally: if a failed save left the client paused, later requests would
    // be held back.
    return runSave(passwordChange(this.sandbox, this.model), { spinner }).finally(() => vrex.resume());
  }

  protected override afterSave({ outcome }: SaveResult): void {
    if (outcome === "saved") this.#isGenerated = false;
  }

  get #hasHint(): boolean {
    return adminPasswordModel.isServiceSupported("/core/Core3");
  }

  /** The router takes a hint only together with a password. */
  #hint(): unknown {
    const { adminPassword, passwordHint } = this.model.attributes;
    // The hint appears once a password is entered or a hint exists. A stored hint with a blank
    // password is shown but locked, and typing a password unlocks it.
    if (!this.#hasHint || !(adminPassword || passwordHint)) return nothing;
    const { form } = this;
    if (adminPassword) form.enableTap("passwordHint");
    else {
      form.display("passwordHint");
      form.disableTap("passwordHint");
    }
    return form.build(["passwordHint"], fields());
  }

  async #askWhoChoseIt(): Promise<void> {
    const answer = await vrex
      .send("/nodes/setup/IsAdminPasswordSetByUser", {}, { noCaching: true })
      .catch(() => undefined);
    // Only an explicit false counts. A failed request gives undefined, so the page then makes no
    // claim about a generated password.
    this.#isGenerated = answer?.output.isAdminPasswordSetByUser === false;
    this.update();
  }
}
