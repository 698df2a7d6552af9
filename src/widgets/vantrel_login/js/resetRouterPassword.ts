import { adminPasswordModel } from "../../../extensions/models/coreModel";
import { NewPasswordView } from "./newPassword";

/** A stronger password in place of one that was set under older rules. */
export class ResetRouterPasswordView extends NewPasswordView {
  override viewName = "resetRouterPassword";
  override model = adminPasswordModel;
  #isSaved = false;

  override beforeRender(): void {
    this.#isSaved = false;
    adminPasswordModel.preserveState();
    adminPasswordModel.set("passwordHint", "");
    super.beforeRender();
  }

  override afterClose(): void {
    if (!this.#isSaved) adminPasswordModel.undo();
  }

  protected hasHint(): boolean {
    return adminPasswordModel.isServiceSupported("/core/Core3");
  }

  protected async save(): Promise<void> {
    const names = this.hasHint()
      ? (["adminPassword", "passwordHint"] as const)
      : (["adminPassword"] as const);
    try {
      await adminPasswordModel.save([...names], { isQuiet: true });
      this.#isSaved = true;
      this.noteSetByUser();
      await this.signIn();
    } catch {
      adminPasswordModel.errorHandler.receive({ result: "ErrorInvalidAdminPassword" });
    }
  }
}
