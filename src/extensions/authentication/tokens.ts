import type { DeviceRecord } from "../../runtime/device";
import type { Sandbox } from "../../runtime/sandbox";
import { conform } from "../../runtime/schema";
import { settings } from "../../runtime/settings";
import { cloud } from "../../vrex-js/cloud-rest";
import type { CloudSettings } from "../../vrex-js/cloud-rest/client";
import { malformed } from "../../vrex-js/failure";
import type { RememberedDevice } from "../twoStepVerification/devices";
import { type Grant, TokenAnswer } from "./contract";
import { isPasswordRequirementError, outdatedPassword } from "./passwordRequirement";

const form: CloudSettings = {
  headers: { Accept: "application/json" },
  contentType: "application/x-www-form-urlencoded",
  omitNetworkId: true,
};

export const tokenPath = "/authorization-service/oauth/v2/token";

const platformOf = ({ os }: DeviceRecord) => (os === "android" ? "android" : "ios");

export const clientIdOf = ({ device }: Sandbox): string => settings.cloudClientId[platformOf(device)];

/** The app's own credentials, which go with every request for tokens */
export function getBasicCloudAuthentication(sandbox: Sandbox): string {
  const secret = settings.cloudClientSecret[platformOf(sandbox.device)];
  return `Basic ${btoa(`${clientIdOf(sandbox)}:${secret}`)}`;
}

/** Longer than the user waits: what comes too late for this sign-in is still good for the next one. */
const longestRequest = 60_000;

type Fields = Readonly<Record<string, string | number | boolean | undefined>>;

/** The fields as a form, in their order. */
export const parseJsonToRawData = (fields: Fields): string =>
  Object.entries(fields)
    .map(([name, value = ""]) => `${name}=${typeof value === "string" ? encodeURIComponent(value) : value}`)
    .join("&");

/** iPhones have always sent JSON under the content type of a form, and the cloud takes it. */
export const getRequestDataByPlatform = ({ device }: Sandbox, fields: Fields): string =>
  device.os === "android" ? parseJsonToRawData(fields) : JSON.stringify(fields);

/** In the order in which they travel, and are signed */
const fieldNames = [
  ...["username", "password", "code", "refresh_token"],
  ...["verification_token", "otp", "remember_user_agent"],
];

function fieldsOf(grant: Grant): Fields {
  const fields: Record<string, unknown> = { ...grant };
  return Object.fromEntries(
    fieldNames.filter((name) => name in fields).map((name) => [name, String(fields[name])]),
  );
}

/** Proves that the sign-in comes from a phone that the cloud remembers. */
export async function signatureOf(fields: Fields, { user_agent_id, secret }: RememberedDevice, now: number) {
  const { hmacSha256 } = await import("./hmac");
  const message = `grant_type=password\n${parseJsonToRawData(fields)}\n${now}`;
  return {
    "X-Vantrel-Signature": hmacSha256(secret, message),
    "X-Vantrel-User-Agent-Id": user_agent_id,
    "X-Vantrel-Timestamp": String(now),
  };
}

export async function oauthToken(sandbox: Sandbox, grant: Grant): Promise<TokenAnswer> {
  const fields = fieldsOf(grant);
  const { user_agent_id, secret } =
    grant.grantType === "password"
      ? await sandbox.twoStepVerification.getTwoSVOauthUserSettings(grant.username)
      : {};
  const signature =
    user_agent_id && secret ? await signatureOf(fields, { user_agent_id, secret }, Date.now()) : {};
  const headers = { ...form.headers, Authorization: getBasicCloudAuthentication(sandbox), ...signature };
  const answer = await cloud.send(
    `${tokenPath}?grant_type=${grant.grantType}`,
    "POST",
    getRequestDataByPlatform(sandbox, fields),
    { ...form, headers, timeout: longestRequest },
  );
  const tokens = conform(TokenAnswer, answer);
  if (tokens) return tokens;
  // The password was right, but there are no tokens until it is replaced.
  throw isPasswordRequirementError(answer as object) ? outdatedPassword() : malformed();
}

/** Revokes the sign-in's tokens. A failure is ignored: the user could do nothing about it. */
export async function revokeTokens(sandbox: Sandbox): Promise<void> {
  const { loginType, refresh_token, token } = sandbox.connectivity.getCredentials();
  if (loginType !== "cloud") return;
  const fields = refresh_token ? { refresh_token } : { access_token: token };
  const body = getRequestDataByPlatform(sandbox, fields);
  // A change of network pauses the client for longer than a log-out waits.
  const options = { ...form, disablePause: true };
  await cloud.send("/authorization-service/oauth/revoke", "POST", body, options).catch(() => {});
}
