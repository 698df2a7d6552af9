import { lvvpSettingsModel, qosSettingsModel, saveTogether } from "../../../extensions/models/qos";
import { refuseSave } from "../../../extensions/models/requests";
import { runSave, type SaveResult, type SaveSettings } from "../../../extensions/saving/runSave";
import { hasPriorityByDevice, hasVideoCalls } from "./support";

export type QosDraft = typeof qosSettingsModel;
export type LvvpDraft = typeof lvvpSettingsModel;

export interface PriorityResult extends SaveResult {
  /** The save has switched the other kind of priority off. */
  hasEndedOther: boolean;
}

let lastWrite: Promise<unknown> = Promise.resolve();

/** Each write carries the whole record, and a speed check writes at any moment: one waits for the other. */
export function inTurn<T>(write: () => Promise<T>): Promise<T> {
  const result = lastWrite.then(write);
  lastWrite = result.catch(() => {});
  return result;
}

/** A write replaces the router's whole record, so the edits are laid over what it holds now. */
export async function catchUp(draft: QosDraft | LvvpDraft): Promise<void> {
  await draft.source?.reread().catch(refuseSave);
  draft.rebase();
}

/** Saves a draft, and `other` if `adjust` has edited it: only one kind of priority can be on. */
async function saveExclusive(
  draft: QosDraft | LvvpDraft,
  other: QosDraft | LvvpDraft | undefined,
  adjust: () => void,
  settings: SaveSettings,
): Promise<PriorityResult> {
  let written = [draft];
  const save = async () => {
    await Promise.all([catchUp(draft), other && catchUp(other)]);
    adjust();
    if (other?.hasEdits) written = [draft, other];
    await saveTogether(written);
  };
  const readBack = async () => (await Promise.all(written.map((model) => model.readBack()))).every(Boolean);
  const result = await runSave({ save: () => inTurn(save), readBack }, settings);
  return { ...result, hasEndedOther: result.outcome === "saved" && written.length > 1 };
}

/** `edit` runs just before the write, once the router's present rules are known. */
export function saveByDevice(
  qos: QosDraft,
  settings: SaveSettings,
  edit?: () => void,
): Promise<PriorityResult> {
  const lvvp = hasVideoCalls() ? lvvpSettingsModel.draft() : undefined;
  const adjust = () => {
    edit?.();
    if (qos.get("isQoSEnabled")) lvvp?.set("isEnabled", false);
  };
  return saveExclusive(qos, lvvp, adjust, settings);
}

export function saveVideoCalls(lvvp: LvvpDraft, settings: SaveSettings): Promise<PriorityResult> {
  const qos = hasPriorityByDevice() ? qosSettingsModel.draft() : undefined;
  return saveExclusive(lvvp, qos, () => lvvp.get("isEnabled") && qos?.set("isQoSEnabled", false), settings);
}
