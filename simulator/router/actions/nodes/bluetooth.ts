/*
 * Simulates the parent's Bluetooth radio, through which it finds a new node, connects to it and
 * asks it things. Each request hands a named operation to `radio`, and a matching get action
 * fetches its result under the same name. `connect` and `disconnect` change the link only when
 * their operation runs, not when they are requested. The self disconnect is the exception: a new
 * node answers it about its own peripheral.
 */
import { newNodeOf } from "../../../nodes/newNodeOf";
import { type Family, Refusal } from "../../call";
import type { Router } from "../../router";

/** With this service the radio knows by itself which operation and which node are meant. */
const hasBluetooth2 = ({ services }: Router) => services.offers("/nodes/bluetooth/Bluetooth2");

/** The parent's radio, and the one thing that a new node can be asked about its own. */
export const bluetooth: Family = {
  "/nodes/bluetooth/BTSelfDisconnect": (router) => {
    const { peripheral } = newNodeOf(router) ?? {};
    // Remembered so that the timer ends only the link that existed at the request. If another
    // central has connected in the meantime, that newer link stays.
    const central = peripheral?.central;
    router.world.clock.after(
      router.timing.notice,
      () => peripheral?.central === central && peripheral?.dropLink(),
    );
  },

  "/nodes/bluetooth/BTRequestScanUnconfigured": ({ radio, world }, { duration }) =>
    radio.start("scan", duration * 1000, () => ({
      discovery: world.newNodes
        .filter(({ isOnAir, isUnconfigured, peripheral }) => isOnAir && isUnconfigured && !peripheral.central)
        .map(({ macAddress, rssi, modeLimitation, isOlder }) => ({
          macAddress,
          rssi,
          ...(modeLimitation === 8 && (isOlder ? { modeLimit: "MasterOnly" } : { modeLimitation })),
        })),
    })),
  "/nodes/bluetooth/BTGetScanResult": (router, { requestId }) =>
    router.radio.result("scan", requestId, hasBluetooth2(router)),

  "/nodes/bluetooth/BTRequestConnect": ({ radio, world }, { macAddress }) =>
    radio.start("connect", 2000, () => {
      // The radio gives up its present node before it connects to another one, even if the address
      // then turns out to match no node.
      radio.node?.peripheral.dropLink();
      const node = world.newNodes.find((candidate) => candidate.macAddress === macAddress);
      // Without a matching node, or if the connection fails, the spread adds nothing and the
      // answer is just `{ isRunning: false }`, with no status.
      return { isRunning: false, ...(node?.peripheral.connect(radio) && { status: "Connected" }) };
    }),
  "/nodes/bluetooth/BTGetConnectResult": (router, { requestId }) =>
    router.radio.result("connect", requestId, hasBluetooth2(router)),

  "/nodes/bluetooth/BTRequestDisconnect": (router, { macAddress }) => {
    // Only the second version of the service may leave out the address; the older one is refused
    // at once, before any operation starts.
    if (macAddress === undefined && !hasBluetooth2(router)) throw new Refusal("_ErrorInvalidInput");
    return router.radio.start("disconnect", 1000, () => {
      // Looked up when the operation runs, so the address is compared with the node connected
      // then, not with the one at the time of the request.
      const node = router.radio.connectedNode;
      if (macAddress !== undefined && macAddress !== node.macAddress)
        throw new Refusal("ErrorBTNotConnected");
      node.peripheral.dropLink();
      return { status: "Disconnected" };
    });
  },
  "/nodes/bluetooth/BTGetDisconnectResult": (router, { requestId }) =>
    router.radio.result("disconnect", requestId, hasBluetooth2(router)),

  "/nodes/btplyvo/BTRequestGetVersionInfo": ({ radio }) => {
    // The new node answers its own version action; the parent's radio only passes the question on
    // and keeps the result under "version".
    radio.relay("version", "/nodes/setup/GetVersionInfo");
  },
  "/nodes/btplyvo/BTGetVersionInfoResult": ({ radio }) =>
    radio.isRunning("version")
      ? { isRunning: true }
      : { isRunning: false, ...radio.result<object>("version", undefined, true) },
};
