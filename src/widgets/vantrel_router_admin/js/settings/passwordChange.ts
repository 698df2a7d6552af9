import { vrex } from "../../../../corvex-lib/corvex-vrex";
import { requestTo } from "../../../../extensions/discoveredRouters/requestTo";
import { adminPasswordModel, countsAttempts } from "../../../../extensions/models/adminPasswordModels";
import type { Saveable } from "../../../../extensions/saving/runSave";
import type { Sandbox } from "../../../../runtime/sandbox";
import { failureOf } from "../../../../vrex-js/failure";

/** A repeated write would carry the old password, and a repeated check costs another attempt. */
const once = { noRetries: true, disablePause: true };

/**
 * One save of the admin password. A request that the router refuses for the old password ends a local sign-in, so
 * the client is paused from the write until it is known which password holds. The caller resumes it.
 */
export function passwordChange({ connectivity }: Sandbox, draft: typeof adminPasswordModel): Saveable {
  const { adminPassword, passwordHint } = draft.attributes;
  const { loginType, serialNumber } = connectivity.getCredentials();
  const isNewPassword = adminPassword !== adminPasswordModel.get("adminPassword");
  let verdict: Promise<boolean> | undefined;

  async function usePassword(): Promise<void> {
    adminPasswordModel.deleteCache();
    if (loginType !== "local") return;
    vrex.setAuth(adminPassword, serialNumber);
    await connectivity.setCredentials({ adminPassword });
  }

  /** Newer routers take the password in the request, the others as its credentials. */
  async function isTaken(): Promise<boolean> {
    const ownRouter = connectivity.isBehindRouter ? connectivity.local : undefined;
    const way = countsAttempts() ? once : { ...requestTo(ownRouter, adminPassword), ...once };
    try {
      await vrex.send("/core/CheckAdminPassword", countsAttempts() ? { adminPassword } : {}, way);
      return true;
    } catch (error) {
      if (/ErrorInvalidAdminPassword|ErrorUnauthorized/.test(failureOf(error).result ?? "")) return false;
      throw error;
    }
  }

  async function holdsHint(): Promise<boolean> {
    const { output } = await vrex.send("/core/GetAdminPasswordHint", {}, { ...once, noCaching: true });
    return (output.passwordHint ?? "") === passwordHint;
  }

  return {
    async save() {
      vrex.pause();
      await draft.save(null, { vrex: once });
      await usePassword();
    },

    async readBack() {
      vrex.pause();
      // The one check is not spent before the router can be reached.
      await vrex.send("/core/GetDeviceInfo", {}, { ...once, noCaching: true });
      verdict ??= isNewPassword ? isTaken() : undefined;
      if (!(await (verdict ?? holdsHint()))) return false;
      draft.commit();
      await usePassword();
      return true;
    },
  };
}
