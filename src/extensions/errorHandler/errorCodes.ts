/** The cloud's newer services have their own names for what the app's messages know by the older ones. */
export const errorCodes: Readonly<Record<string, string>> = {
  account_disabled: "ACCOUNT_DISABLED",
  account_pending: "ACCOUNT_PENDING",
  invalid_credentials: "INVALID_ACCOUNT_CREDENTIALS",
  account_locked_out: "ACCOUNT_LOCKED_OUT",
  account_security_lock: "ACCOUNT_SECURITY_LOCK",
};
