import { requestTo } from "../../../extensions/discoveredRouters/requestTo";
import { nodeAdminPasswordModel, resetCodeModel } from "../../../extensions/models/coreModel";
import { navigate } from "../../../runtime/navigate";
import { sleep } from "../../../runtime/sleep";
import { NewPasswordView } from "./newPassword";
import { recovery } from "./recovery";

/** The router takes a new password a moment before it opens with it. */
const settling = 2000;

/** A new password in place of one that nobody knows any more. The recovery key vouches for it. */
export class CreateNodePasswordView extends NewPasswordView {
  override viewName = "createNodePassword";
  override model = nodeAdminPasswordModel;

  override beforeRender(): void {
    nodeAdminPasswordModel.clearAttributes();
    nodeAdminPasswordModel.set("resetCode", resetCodeModel.get("resetCode"));
    super.beforeRender();
  }

  protected hasHint(): boolean {
    return true;
  }

  protected async save(): Promise<void> {
    await nodeAdminPasswordModel.save(null, { isQuiet: true, vrex: requestTo(recovery.router) });
    await sleep(settling);
  }

  protected override async readBack(): Promise<boolean> {
    await sleep(settling);
    return super.readBack();
  }

  protected override async goOn(): Promise<void> {
    if (!recovery.isForAssociation) return super.goOn();
    // The way back must not lead here again: without the association a new password signs in to the router alone.
    const { history } = this.sandbox;
    for (const view of ["routerAssociation", "enterNodePin", "notifyAccountHolder"]) {
      history.remove(`vantrel_login/${view}`);
    }
    navigate("vantrel_login/routerAssociation", { replace: true });
  }
}
