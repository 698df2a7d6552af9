import * as v from "valibot";
import { create } from "../../../runtime/create";
import { lenientArray, type Schema } from "../../../runtime/schema";
import { VantrelCollection } from "../vantrelCollection";
import { VantrelModel } from "../vantrelModel";
import { cloudLogin } from "./signIn";

/** Only mails and text messages go somewhere. */
const MaskedMethod = v.object({ method: v.string(), target: v.optional(v.string()) });
/** An account without methods may be answered with nothing. */
const listOf = <Method extends Schema>(method: Method) => v.union([lenientArray(method), v.strictObject({})]);

interface MaskedMethods {
  /** `target`: a masked e-mail address, or the end of a phone number */
  methods: { method: string; target?: string }[];
  hasEmailAndSmsMethods: boolean;
}

/** How the account that is signing in can get its code. Anybody may ask, so the targets are masked. */
class MaskedMFAMethods extends VantrelModel<MaskedMethods> {
  override isCloud = true;
  override getUrl = () => {
    const username = encodeURIComponent(cloudLogin.get("session.account.username") ?? "");
    return `/user-service/rest/accounts/${username}/masked-mfa-methods`;
  };
  override schema = listOf(MaskedMethod);
  override defaults = (): MaskedMethods => ({ methods: [], hasEmailAndSmsMethods: false });

  override parse(answer: unknown): MaskedMethods {
    const list = Array.isArray(answer) ? (answer as MaskedMethods["methods"]) : [];
    const methods = list.map(({ method, target }) => ({ method: method.toLowerCase(), target }));
    const has = (name: string) => methods.some(({ method }) => method === name);
    return { methods, hasEmailAndSmsMethods: has("email") && has("sms") };
  }
}

interface Method {
  id: string;
  method: string;
  target: string;
}

class MFAMethod extends VantrelModel<Method> {
  override defaults = (): Method => ({ id: "", method: "", target: "" });
}

/** How the signed-in account gets its codes */
class MFAMethodsCollection extends VantrelCollection<MFAMethod> {
  override model = MFAMethod;
  override isCloud = true;
  override readonly getUrl = "/user-service/rest/accounts/self/mfa-methods";
  override schema = listOf(v.object({ ...MaskedMethod.entries, id: v.string() }));

  override parse(answer: unknown): readonly object[] {
    return Array.isArray(answer) ? answer : [];
  }
}

export const maskedMFAMethods = create(MaskedMFAMethods);
export const mfaMethodsCollection = create(MFAMethodsCollection);
