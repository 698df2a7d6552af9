import { opensRouter } from "../../../extensions/discoveredRouters/opensRouter";
import { requestTo } from "../../../extensions/discoveredRouters/requestTo";
import { adminPasswordModel, checkAdminPasswordModel } from "../../../extensions/models/coreModel";
import { NewPasswordView } from "./newPassword";
import { recovery } from "./recovery";

/** A stronger password in place of one that was set under older rules. */
export class ResetRouterPasswordView extends NewPasswordView {
  override viewName = "resetRouterPassword";
  override model = adminPasswordModel.draft();
  /** The password of an earlier attempt, which the router may have taken without saying so */
  #inDoubt: string | undefined;

  override beforeRender(): void {
    this.model.set({ adminPassword: "", passwordHint: "" });
    this.#inDoubt = undefined;
    super.beforeRender();
  }

  protected hasHint(): boolean {
    return recovery.router?.info.services.join().includes("/core/Core3") ?? false;
  }

  protected async save(): Promise<void> {
    const names = this.hasHint()
      ? (["adminPassword", "passwordHint"] as const)
      : (["adminPassword"] as const);
    if (this.#inDoubt && (await opensRouter(recovery.router, this.#inDoubt))) {
      checkAdminPasswordModel.set("adminPassword", this.#inDoubt);
    }
    this.#inDoubt = this.password;
    // The sign-in has found the old one right, but has not kept it. A repeated write would be refused with it.
    const vrex = {
      ...requestTo(recovery.router, checkAdminPasswordModel.get("adminPassword")),
      noRetries: true,
    };
    await this.model.save([...names], { isQuiet: true, vrex });
  }
}
