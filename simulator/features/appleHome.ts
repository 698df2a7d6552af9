import { appleHomeOf } from "../phone/plugins/appleHome";
import { pairingOf } from "../router/actions/homekit";
import type { World } from "../world";

const failures = {
  cancelled: "cancelError: the user closed the overlay",
  needsRestart: "restartError: the accessory does not respond",
  fails: "the accessory could not be added",
};

export const appleHomeOrders = {
  /** The Homes of the phone's user, those of them without a hub, and whether the app may use them */
  appleHomeHas({ phone }: World, given: { homes?: string[]; withoutHub?: string[]; isAllowed?: boolean }) {
    Object.assign(appleHomeOf(phone), given);
  },
  pairingGoes(
    { phone, router }: World,
    { ending }: { ending: keyof typeof failures | "noToken" | "succeeds" },
  ) {
    pairingOf(router).makesTokens = ending !== "noToken";
    appleHomeOf(phone).failure = ending === "noToken" || ending === "succeeds" ? undefined : failures[ending];
  },
  /** The setup payload is empty until the router's next restart. */
  homeKitNeedsRestart({ router }: World) {
    pairingOf(router).restartsNeeded = router.restartCount + 1;
  },
  nodeLacksHomeKit({ router: { devices } }: World, { name }: { name: string }) {
    const node = devices.find(name);
    if (node?.nodeType !== "Slave") throw new Error(`no child node "${name}" in this home`);
    node.isHomeKitSupported = false;
    devices.touch(node);
  },
};
