import { cloudOrders } from "./cloud/orders";
import { appleHomeOrders } from "./features/appleHome";
import { contentOrders } from "./features/content";
import { contentFilterOrders } from "./features/contentFilter";
import { driveOrders } from "./features/drives";
import { firmwareOrders } from "./features/firmware";
import { meshOrders } from "./features/mesh";
import { motionOrders } from "./features/motion";
import { notificationOrders } from "./features/notifications";
import { wizardOrders } from "./features/olderRouter";
import { parentalOrders } from "./features/parentalControls";
import { radioOrders } from "./features/radios";
import { supportOrders } from "./features/support";
import { trafficOrders } from "./features/traffic";
import { yearOrders } from "./features/years";
import type { HomeDevice } from "./home";
import { setupOrders } from "./nodes/orders";
import { phoneOrders } from "./phone/orders";
import { type SceneName, scenes } from "./scenes";
import type { Staged } from "./staging";
import type { World } from "./world";

/**
 * What can be ordered while the home runs, from a test as `orders.deviceLeaves(world, { name })` and over HTTP as
 * `POST /__home/orders/deviceLeaves` with the same arguments as JSON.
 */
export const orders = {
  ...contentOrders,
  ...firmwareOrders,
  ...meshOrders,
  ...motionOrders,
  ...notificationOrders,
  ...parentalOrders,
  ...wizardOrders,
  ...phoneOrders,
  ...cloudOrders,
  ...contentFilterOrders,
  ...setupOrders,
  ...supportOrders,
  ...appleHomeOrders,
  ...driveOrders,
  ...trafficOrders,
  ...radioOrders,
  ...yearOrders,

  /** The line is dead. `wan: true`: the router still has its address, but nothing answers behind it. */
  internetDown({ internet, router }: World, { wan = false }: { wan?: boolean } = {}) {
    internet.up = false;
    router.isLineUp = wan;
  },
  internetUp({ internet, router }: World) {
    internet.up = true;
    router.isLineUp = true;
    router.isCablePlugged = true;
  },

  routerRestarts({ router }: World, { seconds }: { seconds?: number } = {}) {
    router.restart(seconds === undefined ? undefined : seconds * 1000);
  },
  /** Its Wi-Fi stays, its answers stop. */
  routerFallsSilent({ router }: World) {
    router.state = "silent";
  },
  routerComesBack({ router }: World) {
    router.comeBack();
  },
  /** Seconds that the router takes: for every answer, its Wi-Fi, its internet line, a restart, and after one. */
  routerTakes({ router }: World, seconds: Partial<typeof router.timing>) {
    for (const [what, value] of Object.entries(seconds)) {
      router.timing[what as keyof typeof seconds] = value * 1000;
    }
  },
  /** Switches one of the router's services, such as "/core/Core7". */
  service({ router }: World, { service, on }: { service: string; on: boolean }) {
    router.services.switch(service, on);
  },

  phoneLeavesWifi({ phone }: World) {
    phone.leave();
  },
  /** The user picks a network and types its password. Without a name it is the home's. */
  phoneJoinsWifi({ phone, router }: World, { name = router.networkName }: { name?: string } = {}) {
    if (!phone.joinAsUser(name)) throw new Error(`the phone cannot join "${name}"`);
  },
  /** The modem has a Wi-Fi of its own: the phone hops to it when it loses the router's, and stays there. */
  phoneKnowsModem({ phone, otherNetworks }: World) {
    const network = { ssid: "Harbour Modem", gateway: "192.168.100.1", phoneAddress: "192.168.100.20" };
    otherNetworks.push(network);
    phone.learn(network);
  },

  /** A device comes home, perhaps by another way than before, or a new one is bought. */
  deviceJoins({ router: { devices } }: World, device: Partial<HomeDevice> & { name: string }) {
    if (!device.name) throw new Error("the device needs a name");
    if (devices.find(device.name)) devices.setPresent(device.name, true, device.wired);
    else devices.add({ kind: "generic-device-set", ...device });
  },
  deviceLeaves({ router: { devices } }: World, { name }: { name: string }) {
    devices.setPresent(name, false);
  },
  /** A device tells another name from now on. */
  deviceRenames({ router: { devices } }: World, { name, to }: { name: string; to: string }) {
    const entry = devices.find(name);
    if (!entry) throw new Error(`no device "${name}" in this home`);
    entry.friendlyName = to;
    devices.touch(entry);
  },

  /** The next answers of an action come late, are refused or get lost. */
  answer({ staging }: World, { action, ...staged }: Staged & { action: string }) {
    staging.add(action, staged);
  },
  /** `always`: a scene in which answers fail goes on failing. */
  scene(world: World, { name, always = false }: { name: SceneName; always?: boolean }) {
    const play = scenes[name];
    if (!play) throw new Error(`no scene "${name}"; there are ${Object.keys(scenes).join(", ")}`);
    play(world, always ? "always" : 1);
  },
};

export type OrderName = keyof typeof orders;
