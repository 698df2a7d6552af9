import * as v from "valibot";
import { type MotionEngine, updateEngineConfigModel } from "../../../extensions/motion/engine";
import { MotionEngineConfig, MotionRealtimeSample } from "../../../extensions/motion/records";
import { Emitter } from "../../../runtime/emitter";
import { globalEvent } from "../../../runtime/globalEvent";
import { Lazy } from "../../../runtime/lazy";
import { conform } from "../../../runtime/schema";
import { isInBackground } from "./background";

declare module "../../../runtime/globalEvent" {
  interface GlobalEvents {
    /** A configuration was pushed. It may be partial or outdated: read the engine record instead. */
    motionUpdateConfig: [config: MotionEngineConfig];
  }
}

const SampleEvent = v.object({ data: MotionRealtimeSample });
const ConfigEvent = v.object({ engineconfig: MotionEngineConfig });

/** The engine's push channel, open while a motion screen is shown. It keeps the engine record current. */
class EngineChannel extends Emitter<{ sample: [MotionRealtimeSample] }> {
  readonly #client = new Lazy(() => import("./pushClient"));
  /** Set while a connection is wanted */
  #engine: MotionEngine | undefined;
  #unsubscribe: (() => void) | undefined;

  /** Does nothing while connected, or while the app is put away. */
  connect(engine: MotionEngine): void {
    if (isInBackground()) return;
    this.#engine = engine;
    this.#client.run(({ subscribe }) => {
      if (!this.#engine) return;
      this.#unsubscribe ??= subscribe(engine.attributes.id, {
        onSubscribed: () => void catchUp(engine),
        onEvent: (name, data) => this.#receive(engine, name, data),
      });
    });
  }

  disconnect(): void {
    this.#unsubscribe?.();
    this.#unsubscribe = undefined;
    this.#engine = undefined;
  }

  #receive(engine: MotionEngine, name: string, event: unknown): void {
    if (name === "md-realtime") {
      const sample = conform(SampleEvent, event)?.data;
      if (sample) this.emit("sample", sample);
    } else if (name === "md-engineconfig") {
      console.log("MOTION: md-engineconfig", JSON.stringify(event));
      const config = conform(ConfigEvent, event)?.engineconfig;
      if (!config) return;
      updateEngineConfigModel(engine, config);
      globalEvent.emit("motionUpdateConfig", config);
    }
  }
}

/** Pushes from before the subscription are lost, so the configuration is read once. The client logs a failure. */
async function catchUp(engine: MotionEngine): Promise<void> {
  const config = await engine.readConfig().catch(() => undefined);
  if (config) updateEngineConfigModel(engine, config);
}

export const engineChannel = new EngineChannel();
