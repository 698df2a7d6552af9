/*
 * Builds one tree from the phone, each router and the cloud, and passes it through masked as the
 * last step, so whatever is added to the tree goes through the masking too.
 */
import { featureStatesOf } from "./featureState";
import type { Router } from "./router/router";
import { accessOf } from "./router/rules";
import { masked } from "./secrets";
import type { World } from "./world";

/** Everything that the home holds, as plain data with its secrets masked. */
export function stateOf({ internet, phone, routers, cloud }: World): unknown {
  return masked({
    internet,
    phone: { ...phone.device, wifi: phone.wifi ?? null, isOnline: phone.isOnline, ...featureStatesOf(phone) },
    routers: routers.map(routerState),
    cloud: {
      isUp: cloud.isUp,
      accounts: [...cloud.accounts.values()].map(({ record, status }) => ({ ...record, status })),
      networks: cloud.networks.map(({ owner, ...network }) => ({ ...network, owner: owner.username })),
      ...featureStatesOf(cloud),
    },
  });
}

function routerState(router: Router) {
  const { node, address, state, line, networkId, services, account, settings, devices } = router;
  // Later keys win: address or state replaces one of the same name from node, and featureStatesOf,
  // spread last, replaces any above it. Of the account only its status is shown.
  return {
    ...node,
    address,
    state,
    line,
    networkId,
    services: [...services],
    account: account.status,
    settings,
    devices: devices.entries.map((entry) => ({ ...entry, access: accessOf(router, entry.deviceID) })),
    ...featureStatesOf(router),
  };
}
