import { requestTo } from "../../../extensions/discoveredRouters/requestTo";
import { adminPasswordModel, checkAdminPasswordModel } from "../../../extensions/models/coreModel";
import { NewPasswordView } from "./newPassword";
import { recovery } from "./recovery";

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
    return recovery.router?.info.services.join().includes("/core/Core3") ?? false;
  }

  protected async save(): Promise<void> {
    const names = this.hasHint()
      ? (["adminPassword", "passwordHint"] as const)
      : (["adminPassword"] as const);
    // The sign-in has found the old one right, but has not kept it.
    const vrex = requestTo(recovery.router, checkAdminPasswordModel.get("adminPassword"));
    await adminPasswordModel.save([...names], { isQuiet: true, vrex });
    this.#isSaved = true;
  }
}
