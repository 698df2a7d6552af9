import { device } from "../runtime/device";
import { applicationSandbox, type Sandbox } from "../runtime/sandbox";
import { History } from "./history";
import type { UiInterface } from "./uiInterface";
import { blurActiveInput } from "./utils/keyboard";

/** `uiInterface.during` for a fake: it only runs the work. */
export const withoutSpinner: UiInterface["during"] = (_, work) => work({ update() {}, finish() {} });

/** For unit tests: the services that every screen calls, without what they draw. */
export function quietSandbox(services: object = {}): Sandbox {
  const nothing = () => {};
  const sandbox = applicationSandbox(device);
  return Object.assign(sandbox, {
    history: new History(sandbox),
    uiInterface: {
      during: withoutSpinner,
      showSpinner: nothing,
      hideSpinner: nothing,
    },
    util: {
      keyboard: { forceHide: nothing, hide: nothing },
      appNavigator: { exitApp: nothing },
      blurActiveInput,
    },
    nativeCommunicationsManager: { getVersion: () => false, sendStatusToNative: nothing },
    mintReport: { leaveBreadcrumb: nothing, logView: nothing, sendReport: nothing },
    authentication: { loggedIn: false },
    connectivity: { getCredentials: () => ({ loginType: "local" }) },
    ...services,
  }) as unknown as Sandbox;
}
