/*
 * Sets what the phone's sharing and the router's sysinfo will do; a shake has no effect until
 * `onShake` is set.
 */
import { sharingOf } from "../phone/plugins/sharing";
import { sysinfoOf } from "../router/actions/diagnostics";
import type { World } from "../world";

export const supportOrders = {
  phoneIsShaken: ({ phone }: World) => sharingOf(phone).onShake?.(),
  phoneHasEmailAccount({ phone }: World, { has }: { has: boolean }) {
    sharingOf(phone).hasEmailAccount = has;
  },
  sysinfoNeverCompletes({ router }: World) {
    sysinfoOf(router).neverCompletes = true;
  },
};
