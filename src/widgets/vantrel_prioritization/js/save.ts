import { lvvpSettingsModel, qosSettingsModel, saveTogether } from "../../../extensions/models/qos";
import { refuseSave } from "../../../extensions/models/requests";
import { runSave, type SaveResult, type SaveSettings } from "../../../extensions/saving/runSave";
import { hasVideoCalls } from "./support";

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

/** Saves a draft. Only one kind of priority can be on: `end` switches the other off, if it has to go. */
async function saveExclusive(
  draft: QosDraft | LvvpDraft,
  other: QosDraft | LvvpDraft | undefined,
  end: () => void,
  settings: SaveSettings,
): Promise<PriorityResult> {
  let written = [draft];
  const save = async () => {
    for (const model of other ? [draft, other] : [draft]) {
      if (!model.isRead) await model.source?.reread().catch(refuseSave);
      model.rebase();
    }
    end();
    if (other?.hasEdits) written = [draft, other];
    await saveTogether(written);
  };
  const readBack = async () => (await Promise.all(written.map((model) => model.readBack()))).every(Boolean);
  const result = await runSave({ save: () => inTurn(save), readBack }, settings);
  return { ...result, hasEndedOther: result.outcome === "saved" && written.length > 1 };
}

export function saveByDevice(qos: QosDraft, settings: SaveSettings): Promise<PriorityResult> {
  const lvvp = hasVideoCalls() ? lvvpSettingsModel.draft() : undefined;
  return saveExclusive(qos, lvvp, () => qos.get("isQoSEnabled") && lvvp?.set("isEnabled", false), settings);
}

export function saveVideoCalls(lvvp: LvvpDraft, settings: SaveSettings): Promise<PriorityResult> {
  const qos = qosSettingsModel.draft();
  return saveExclusive(lvvp, qos, () => lvvp.get("isEnabled") && qos.set("isQoSEnabled", false), settings);
}
