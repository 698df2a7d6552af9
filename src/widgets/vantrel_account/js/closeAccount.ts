import { accountDeletionModel as deletion } from "../../../extensions/models/account/management";
import { isUnanswered } from "../../../extensions/models/requests";
import type { Sandbox } from "../../../runtime/sandbox";
import { failureOf } from "../../../vrex-js/failure";
import { signInWith } from "./signIn";

/** Deletes the account. The error handler has told the user of a refusal, but not of the other failures. */
export async function closeAccount(sandbox: Sandbox): Promise<"closed" | "refused" | "notSent" | "unknown"> {
  const { username = "", password = "" } = sandbox.connectivity.getCredentials();
  try {
    await deletion.save({ account: { username, password } }, { isQuiet: true });
    return "closed";
  } catch (error) {
    if (!isUnanswered(error)) {
      deletion.errorHandler.receive(failureOf(error), deletion, {
        url: deletion.writeAction,
        method: "POST",
      });
      return "refused";
    }
    // After a lost answer only a sign-in can tell whether the account still exists.
    const signIn = await signInWith(sandbox, password);
    return signIn === "refused" ? "closed" : signIn === "unknown" ? "unknown" : "notSent";
  } finally {
    deletion.clearAttributes();
  }
}
