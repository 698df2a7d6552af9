const secretName =
  /passw|passphrase|token|secret|sharedkey|resetcode|recoverykey|^otp$|^key\d$|^(serverPIN|pin|setupAP|setupPayload)$/i;
const mask = "•••";

/** A copy in which passwords, keys and tokens are masked, to be logged or shown. */
export function masked(value: unknown, name = ""): unknown {
  if (typeof value === "string" || typeof value === "number") {
    return value !== "" && secretName.test(name) && !/hint/i.test(name) ? mask : value;
  }
  if (Array.isArray(value)) return value.map((entry) => masked(entry, name));
  if (value === null || typeof value !== "object") return value;
  return Object.fromEntries(Object.entries(value).map(([key, entry]) => [key, masked(entry, key)]));
}
