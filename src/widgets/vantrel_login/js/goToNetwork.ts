import { navigate } from "../../../runtime/navigate";
import type { Sandbox } from "../../../runtime/sandbox";
import { tellAtSignIn } from "./lastFailure";

/** Leads a signed-in account on to its network. A failure is shown on the sign-in screen. */
export async function goToNetwork({
  authentication,
  discoveredRouters,
  uiInterface,
}: Sandbox): Promise<void> {
  await discoveredRouters.search({ useCache: false });
  try {
    await authentication.checkNetworks();
  } catch (failure) {
    uiInterface.hideSpinner();
    tellAtSignIn(failure);
    navigate("vantrel_login/login2", {
      backButtonPath: "vantrel_login",
      loginType: "cloud",
      errorResponse: failure,
    });
  }
}
