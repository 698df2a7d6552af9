import { vrex } from "../../../corvex-lib/corvex-vrex";
import { adminPasswordModel, checkAdminPasswordModel } from "../../../extensions/models/coreModel";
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
    // The sign-in has found the old one right, but has not kept it.
    const auth = vrex.getAuth(checkAdminPasswordModel.get("adminPassword"));
    await adminPasswordModel.save([...names], { isQuiet: true, vrex: { auth } });
    this.#isSaved = true;
  }
}
