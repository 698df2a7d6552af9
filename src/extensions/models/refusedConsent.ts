import * as v from "valibot";
import { lenientArray } from "../../runtime/schema";
import { local } from "../../runtime/store";
import { userConsentModel } from "./routerAdminModel";

/** The serial numbers of routers that have not heard yet that their owner refuses diagnostic data */
const key = "refusedConsent";

const refusals = (): string[] => local.read(key, lenientArray(v.string())) ?? [];

/** Whether the router has taken it */
export const sendConsent = (userConsent: boolean): Promise<boolean> =>
  userConsentModel.save({ userConsent }, { wait: true, isQuiet: true }).then(
    () => true,
    () => false,
  );

export const keepRefusedConsent = (serialNumber: string): void =>
  local.set(key, [...refusals(), serialNumber]);

/** The router has heard the refusal, or the owner has answered anew. */
export function dropRefusedConsent(serialNumber: string | undefined): void {
  const others = refusals().filter((one) => one !== serialNumber);
  if (others.length > 0) local.set(key, others);
  else local.remove(key);
}

/** After a sign-in: tells this router a refusal that its setup could not send. */
export async function sendRefusedConsent(serialNumber = ""): Promise<void> {
  if (refusals().includes(serialNumber) && (await sendConsent(false))) dropRefusedConsent(serialNumber);
}
