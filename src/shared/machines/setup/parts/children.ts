import { childModels } from "../../../../corvex-lib/corvex-util/nodes";
import { whenStarted } from "../../../../corvex-lib/corvex-vrex/tries";
import { bluetoothLe } from "../../../../plugins/bluetooth-le";
import type { Parts } from "../../../../runtime/machine";
import { isParentOnly } from "../../../bluetooth/foundNodes";
import { closeBluetoothConnection, send } from "../../bluetoothSendMachine";
import { scanMachine } from "../../scanMachine";
import { setupChildMachine } from "../../setupChildMachine";
import { hasParentRadio, isKnownToParent } from "../../vrexBluetoothHelper";
import { vrexScanMachine } from "../../vrexScanMachine";
import type { SetupContext, SetupDevice } from "../context";
import type { SetupEvent } from "../events";
import { waitForRouter } from "../reach";
import { run, type SetupHandle } from "../run";

/** An iPhone knows a node by an id of its own until it has asked for the MAC address. */
const isSame = (one: SetupDevice, other: SetupDevice | undefined): boolean =>
  (["address", "macAddress"] as const).some((id) => one[id] !== undefined && one[id] === other?.[id]);

const isUnknownToParent = ({ device, isEnabled }: SetupContext): boolean =>
  !isEnabled && !isKnownToParent(device);

const without = (nodes: readonly SetupDevice[], node: SetupDevice) =>
  nodes.filter((one) => !isSame(one, node));

/** The scans overwrite the parent and empty these lists. */
const keptFields = ({ parent, erroredChildren, unsupportedChildren }: SetupContext) => ({
  parent,
  erroredChildren,
  unsupportedChildren,
});

/** A node with a cable in its internet port comes back as `device` only. It is a child like the others. */
function foundNodes({ device, children }: SetupContext, parent: SetupDevice | undefined): SetupDevice[] {
  const nodes = device.macAddress ? [device, ...without(children, device)] : children;
  return nodes.filter((node) => !isSame(node, parent)).map((node) => Object.assign(node, { isChild: true }));
}

/** Runs the join machine. Afterwards `device` is the node that it was about, and `hasJoined` says how that ended. */
function join(machine: SetupHandle, fields: Partial<SetupContext>, afterwards?: () => void): void {
  const { context } = machine;
  const kept = keptFields(context);
  const before = fields.device ?? context.device;
  run(machine, setupChildMachine, {
    fields: {
      isChild: true,
      erroredChildren: [],
      unsupportedChildren: [],
      ...fields,
    },
    afterwards: () => {
      const { device, erroredChildren } = context;
      Object.assign(context, kept, {
        hasJoined: Boolean(device.macAddress) && erroredChildren.length === 0,
        device: erroredChildren[0] ?? (device.macAddress ? device : before),
        resumePoint: undefined,
      });
      afterwards?.();
    },
  });
  // The join has its copy. The setup is saved meanwhile, and must not lose the earlier failures.
  Object.assign(context, kept);
}

function endTurn(context: SetupContext): SetupDevice {
  context.pendingChildren = without(context.pendingChildren ?? [], context.device);
  return context.device;
}

async function askModel(device: SetupDevice): Promise<void> {
  const patiently = { auth: "admin", maxRetries: 2 } as const;
  await send(device, "/nodes/setup/GetMACAddress", patiently);
  await send(device, "/nodes/setup/GetVersionInfo", patiently);
}

/** Only a join that is resumed may begin at its resume point. */
const forbidResuming = () => setupChildMachine.event.emit("isInsideSetup");

export const children = {
  actions: {
    runChildScan: (context, _, machine) => {
      const kept = keptFields(context);
      run(machine, context.isEnabled ? scanMachine : vrexScanMachine, {
        fields: {
          isChild: true,
          simpleSetup: true,
          device: {},
          children: [],
          erroredChildren: [],
          hasFailedOnboarding: false,
        },
        afterwards: () => {
          const found = foundNodes(context, kept.parent);
          Object.assign(context, kept, {
            children: found,
            childCount: found.length,
            pendingChildren: [...found],
          });
        },
      });
      Object.assign(context, kept);
    },

    /** The node stays in the list until its turn has ended, so that a resumed setup looks for it again. */
    takeNextChild: (context) => {
      context.device = Object.assign(context.pendingChildren?.[0] ?? {}, { isChild: true });
    },

    /** By tip, plug-in and scan. The other nodes of that scan wait for their turn. */
    runGuidedJoin: (context, _, machine) => {
      forbidResuming();
      join(machine, { device: {}, children: [], simpleSetup: false }, () => {
        context.pendingChildren = without(foundNodes(context, context.parent), context.device);
      });
    },

    /** The phone's link to the node is gone, so the parent is asked. */
    runResumedJoin: (context, _, machine) => {
      const { isEnabled } = context;
      join(machine, { isEnabled: false, simpleSetup: true, resumePoint: "MONITOR" }, () => {
        context.isEnabled = isEnabled;
      });
    },

    noteJoined: (context) => {
      const device = endTurn(context);
      context.validChildren = [...without(context.validChildren, device), device];
      context.erroredChildren = without(context.erroredChildren, device);
      context.hasFailedChildren &&= context.erroredChildren.length > 0;
    },
    noteFailed: (context) => {
      const device = endTurn(context);
      const { erroredChildren } = context;
      if (!device.macAddress) context.hasFailedOnboarding = true;
      else if (erroredChildren.some((node) => isSame(node, device))) context.hasFailedChildren = true;
      else context.erroredChildren = [...erroredChildren, device];
    },
    noteUnsupported: (context) => {
      const device = endTurn(context);
      context.unsupportedChildren = [...without(context.unsupportedChildren, device), device];
    },
    listCompatibleNodes: (context) => {
      context.compatibleNodes = childModels.map((modelNumber) => ({ modelNumber }));
    },
  },

  guards: {
    isUnknownToParent,
    hasParentRadio,
    hasPendingChildren: ({ pendingChildren = [] }) => pendingChildren.length > 0,
    /** For states that are passed through: the present node leaves the list only when the machine rests. */
    hasNextChild: ({ pendingChildren = [], device }) => without(pendingChildren, device).length > 0,
    hasChildJoined: ({ validChildren }) => validChildren.length > 0,
  },

  requests: {
    waitForRestart: () => waitForRouter(180_000),

    /** False for a node that can only be a parent, or that the parent must find first. */
    joinChildIfItFits: async (context, _, machine) => {
      const { device } = context;
      if (isParentOnly(device)) return false;
      // Since the scan, the phone's Bluetooth may have gone off, or the phone have been carried away. The parent's
      // radio can go on with a known node.
      const hasOtherWay = device.macAddress && hasParentRadio();
      if (hasOtherWay) context.isEnabled &&= await bluetoothLe.isEnabled().catch(() => true);
      // A scan that chose by the advertisement has not asked the node.
      if (context.isEnabled && !device.modelNumber) {
        await whenStarted(() => askModel(device)).catch(async (failure) => {
          if (!hasOtherWay) throw failure;
          await closeBluetoothConnection();
          context.isEnabled = false;
        });
      }
      if (isUnknownToParent(context)) return false;
      forbidResuming();
      // The parent's radio asks a node for its model only outside simple setup.
      join(machine, { simpleSetup: Boolean(device.modelNumber) });
      return true;
    },
  },
} satisfies Parts<SetupContext, SetupEvent>;
