import { ruleSet } from "../../../corvex-lib/validation";
import type { FieldConfig } from "../../../corvex-lib/vrex-field-config/field";
import { create } from "../../../runtime/create";
import { VantrelModel } from "../vantrelModel";
import { cloudLoginErrorConfig } from "./errors";

interface CloudSignIn {
  session: { account: { username: string; password: string } };
  token?: string;
  /** The cloud's ticket to the second step of a sign-in */
  verificationToken?: string;
}

/** The form of the cloud sign-in, and the sign-in that came of it. It is never sent itself. */
class CloudLogin extends VantrelModel<CloudSignIn> {
  override isCloud = true;
  override defaults = (): CloudSignIn => ({ session: { account: { username: "", password: "" } } });
  override formBuilder: FieldConfig = {
    "session.account.username": { label: "", infoMessage: "", kind: "email", autocomplete: "username" },
    "session.account.password": {
      label: "",
      infoMessage: "",
      kind: "password",
      autocomplete: "current-password",
    },
  };
  override validation = {
    "session.account.username": ruleSet.cloudAccountName,
    "session.account.password": ruleSet.cloudAccountPassword,
  };
  override errorHandlerConfig = cloudLoginErrorConfig;
}

export const cloudLogin = create(CloudLogin);
