import type { Account } from "../simulator/cloud/accounts";
import type { World } from "../simulator/world";
import type { UserCredentials } from "../src/extensions/connectivity/credentials";

/** Harbour Home's stored sign-in with the account */
export const owner: UserCredentials = {
  loginType: "cloud",
  serialNumber: "47A1C0003001",
  networkId: "harbour-home-1",
  username: "owner@example.com",
  password: "Harbour-2026!",
};

/** The same with the router's password */
export const admin: UserCredentials = {
  loginType: "local",
  serialNumber: "47A1C0003001",
  adminPassword: "Harbour-2026!",
};

export function ownerOf({ cloud }: World): Account {
  const [owner] = cloud.accounts.values();
  if (!owner) throw new Error("the cloud has no account");
  return owner;
}

/** The one-time code in the newest mail or text message */
export function lastCode({ log }: World): string {
  const message = log.entries.findLast(({ what }) => what === "Your verification code");
  return (message?.detail as { code?: string } | undefined)?.code ?? "";
}

/** The fields of each usage event of this name */
export const reported = ({ log }: World, name: string) =>
  log.entries.filter(({ to, what }) => to === "reports" && what === name).map(({ detail }) => detail);
