import { type MotionEngine, updateEngineConfigModel } from "../../../extensions/motion/engine";
import { engineManager } from "../../../extensions/motion/engineManager";
import { sleep } from "../../../runtime/sleep";

// The tile shows no failure: the client has logged it, and the next visit to the dashboard reads again.

const rereadPause = 40_000;
const restartPauses = [10_000, 10_000, 10_000];

let retrieval: Promise<MotionEngine | null | undefined> | undefined;
let reread: ReturnType<typeof setTimeout> | undefined;

/** Finds the engine, but never creates one; once it is known, refreshes it. Null if the network has none. */
export async function fetchEngineOrGetConfig(): Promise<MotionEngine | null | undefined> {
  const { engine } = engineManager;
  if (!engine) {
    retrieval ??= engineManager.getExistingEngine().catch(() => undefined);
    const found = await retrieval;
    retrieval = undefined;
    return found;
  }
  if (await fetchEngineConfig(engine)) {
    void engineManager.fetchMotionSensingActiveBots();
    clearTimeout(reread);
    if (engine.config.run && !engine.config.running)
      reread = setTimeout(() => void fetchEngineConfig(engine), rereadPause);
  }
  return engine;
}

async function fetchEngineConfig(engine: MotionEngine): Promise<boolean> {
  const config = await engine.readConfig().catch(() => undefined);
  if (config) updateEngineConfigModel(engine, config);
  return config !== undefined;
}

/** A new time zone restarts the engine: its configuration is taken once it runs again. */
export async function fetchMotionRunningStatus(engine: MotionEngine): Promise<void> {
  for (const pause of restartPauses) {
    await sleep(pause);
    const config = await engine.readConfig().catch(() => undefined);
    if (config?.running) updateEngineConfigModel(engine, config);
    if (!config || config.running) return;
  }
}
