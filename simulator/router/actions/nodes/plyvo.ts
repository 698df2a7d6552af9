/*
 * Simulates how a new node joins a parent. The parent gives out its setup access point and admits
 * a PIN; the new node tells its PIN and, given the access point, starts a `Join`, whose status
 * both sides can then ask for. Each action first checks the role of the router that it reaches.
 * The Bluetooth actions relay the same questions to the new node through the parent's radio.
 */
import { Join } from "../../../nodes/join";
import type { NewNode } from "../../../nodes/newNode";
import { newNodeOf } from "../../../nodes/newNodeOf";
import { type Family, Refusal } from "../../call";
import type { Router } from "../../router";

/**
 * Serves the actions that only the new node itself may answer: a router that is no new node, or
 * one already in master mode, is refused.
 */
function ownNode(router: Router): NewNode {
  const node = newNodeOf(router);
  if (!node || router.settings.deviceMode === "Master") throw new Refusal("ErrorDeviceNotUnconfigured");
  return node;
}

/**
 * The counterpart of `ownNode`, for actions that only a parent may answer.
 */
function requireParent({ settings }: Router): void {
  if (settings.deviceMode !== "Master") throw new Refusal("ErrorDeviceNotInMasterMode");
}

/** The node about which a parent is asked: one that it admits, or has admitted not long ago. */
function childOf(router: Router, deviceID: string): NewNode {
  const node = router.world.newNodes.find((candidate) => candidate.deviceID === deviceID);
  // A node that has a join belongs to the parent of that join until it is forgotten; before any
  // join, only the node on this parent's radio is known.
  const isKnown = node?.join
    ? node.join.parent === router && !node.join.isForgotten
    : router.radio.node === node;
  // `!node` is needed as well: with no such device and nothing on the radio, the comparison above
  // would be between two undefined values and hold.
  if (!node || !isKnown) throw new Refusal("ErrorUnknownDevice");
  return node;
}

/** The join of a child: the parent runs the server, the new node the client. */
export const plyvo: Family = {
  "/nodes/plyvo/GetSetupAP": (router) => {
    requireParent(router);
    return { setupAP: router.plyvo.setupAP };
  },
  "/nodes/plyvo/StartPlyvoServer": (router, { pin, deviceID }) => {
    requireParent(router);
    // Exactly eight digits, kept as a string so that leading zeros count: "01234567" passes,
    // "1234567" does not.
    if (!/^\d{8}$/.test(pin)) throw new Refusal("ErrorInvalidPIN");
    if (!deviceID && router.services.offers("/nodes/plyvo/Plyvo3")) throw new Refusal("_ErrorInvalidInput");
    router.plyvo.pins.add(pin);
  },

  "/nodes/plyvo/GetPlyvoPIN": (router) => ({ pin: ownNode(router).pin }),
  "/nodes/plyvo/StartPlyvoClient": (router, { setupAP }) => {
    const node = ownNode(router);
    if (!setupAP) throw new Refusal("_ErrorInvalidInput");
    // A node with limitation 8, or one that is already configured, cannot become a child.
    if (node.modeLimitation === 8 || !node.isUnconfigured) throw new Refusal("ErrorUnsupportedMode");
    // A repeated request, whose first answer was lost, starts nothing anew.
    if (!node.join?.isRunning) node.join = new Join(node, setupAP);
  },
  "/nodes/plyvo/GetSlaveSetupStatus": (router, { deviceID }) => {
    // Without an ID the new node speaks about itself; with one, a parent is asked about its child.
    const { join } = deviceID === undefined ? ownNode(router) : childOf(router, deviceID);
    return join?.status ?? { slaveSetupState: "Idle", slaveSetupProgress: "NotStarted" };
  },

  "/nodes/plyvo/BTRequestGetPlyvoPIN": ({ radio }) => radio.relay("pin", "/nodes/plyvo/GetPlyvoPIN"),
  "/nodes/plyvo/BTGetPlyvoPINResult": ({ radio }, { requestId }) => radio.result("pin", requestId),
  "/nodes/plyvo/BTRequestStartPlyvoClient": ({ radio }, { setupAP }) =>
    radio.relay("client", "/nodes/plyvo/StartPlyvoClient", { setupAP }),
  "/nodes/plyvo/BTGetStartPlyvoClientResult": ({ radio }, { requestId }) => {
    // The result is looked up but not returned, so the answer carries no fields.
    radio.result("client", requestId);
  },
};
