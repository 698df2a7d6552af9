import * as v from "valibot";
import { host } from "../../runtime/device";
import type { Sandbox } from "../../runtime/sandbox";
import type { Infer } from "../../runtime/schema";
import { Failure } from "../../vrex-js/failure";

/** A phone that the cloud remembers signs its sign-ins, and is asked for no code. */
const RememberedDevice = v.object({
  user_agent_id: v.string(),
  /** The key of the signature. It goes nowhere but into it. */
  secret: v.string(),
});
export type RememberedDevice = Infer<typeof RememberedDevice>;

/** By user name. The storage service adds the time of writing. */
const Devices = v.record(v.string(), v.union([RememberedDevice, v.number()]));

const key = "twoSVOauthSettings";

const read = ({ storage }: Sandbox): Promise<Infer<typeof Devices>> =>
  storage.get(key, Devices).catch(() => ({}));

export async function find(sandbox: Sandbox, username = ""): Promise<Partial<RememberedDevice>> {
  const devices = await read(sandbox);
  const device = Object.hasOwn(devices, username) ? devices[username] : undefined;
  return typeof device === "object" ? device : {};
}

export async function add(
  sandbox: Sandbox,
  { username, user_agent_id, secret }: Partial<RememberedDevice & { username: string }>,
): Promise<void> {
  if (!username || !user_agent_id || !secret) throw new Failure("refused", { error: "invalid_settings" });
  sandbox.storage.set(key, { ...(await read(sandbox)), [username]: { user_agent_id, secret } });
}

export async function remove(
  sandbox: Sandbox,
  username = sandbox.connectivity.getCredentials().username ?? "",
): Promise<void> {
  // The iPhone's host has a copy.
  host()?.clearWebViewData("clearTwoSVOauthSettings");
  const { [username]: _removed, ...others } = await read(sandbox);
  sandbox.storage.set(key, others);
}
