import * as v from "valibot";
import type { Sandbox } from "../../runtime/sandbox";
import type { Infer } from "../../runtime/schema";
import { local } from "../../runtime/store";
import { REGISTRATION_INFO } from "./notificationStrings";

const RegistrationInfo = v.object({
  /** The newest token of the push client */
  candidate: v.string(),
  /** What the cloud holds; the texts are empty until the phone is registered. */
  current: v.object({
    smartDeviceId: v.string(),
    registrationId: v.string(),
    deviceSecret: v.string(),
    hasVerifiedToken: v.boolean(),
  }),
});
export type RegistrationInfo = Infer<typeof RegistrationInfo>;

/** For writes during which the user may be typing. Whoever wants to tell of a failure does so. */
export const inBackground = { isQuiet: true };

/** Rejects when the push client has never reported a token. */
export const getRegistrationInfo = ({ storage }: Sandbox): Promise<RegistrationInfo> =>
  storage.get(REGISTRATION_INFO, RegistrationInfo);

/** The secure store answers late, so a copy without the secret stays in web storage. */
export function setRegistrationInfo({ storage }: Sandbox, info: RegistrationInfo): void {
  const { deviceSecret: _secret, ...current } = info.current;
  local.set(REGISTRATION_INFO, { ...info, current });
  storage.set(REGISTRATION_INFO, info);
}

/** Changes fields of the record as it is stored now: a verification may have come in during a request. */
export async function updateRegistration(sandbox: Sandbox, fields: Partial<RegistrationInfo["current"]>) {
  const info = await getRegistrationInfo(sandbox);
  setRegistrationInfo(sandbox, { ...info, current: { ...info.current, ...fields } });
}
