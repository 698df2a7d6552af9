import * as v from "valibot";
import type { Infer } from "../../runtime/schema";
import { settings } from "../../runtime/settings";

/** How the user signed in. `true` comes from a setup, which knows no better. */
export type LoggedIn = "local" | "cloud" | boolean;

/** What the cloud gives for a password, a refresh token or a code. */
export const TokenAnswer = v.object({
  access_token: v.string(),
  refresh_token: v.optional(v.string()),
  /** Seconds, as a number or a text. Nobody relies on it: the cloud refuses a token that has run out. */
  expires_in: v.optional(v.unknown()),
  /** With the next one: the phone is remembered, and signs its next sign-ins with the secret. */
  user_agent_id: v.optional(v.string()),
  secret: v.optional(v.string()),
});
export type TokenAnswer = Infer<typeof TokenAnswer>;

type CodeGrant = `http://${string}/grant/mfa-validate`;
/** The `grantType` that goes with a one-time code. The cloud wants it letter for letter. */
export const codeGrant: CodeGrant = `http://${settings.cloudDomain}/grant/mfa-validate`;

/** What is exchanged for tokens */
export type Grant =
  | { grantType: "password"; username: string; password: string }
  | { grantType: "refresh_token"; refresh_token: string }
  | { grantType: "authorization_code"; code: string }
  | { grantType: CodeGrant; verification_token: string; otp: string; remember_user_agent: boolean };
