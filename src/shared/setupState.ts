import { create } from "../runtime/create";
import { globalEvent } from "../runtime/globalEvent";
import { Model } from "../runtime/mvc/model";
import { local, session } from "../runtime/store";
import { type method, mode, stage } from "./constants";
import type { Timer } from "./util";

declare module "../runtime/sandbox" {
  interface Sandbox {
    /** On the setup widget's sandbox: what one step hands to the next screen. Never stored. */
    tempVars?: { timer?: Timer; restartKestro?: true; uuid?: string; xConnectSuccess?: true } | undefined;
  }
}

type ValueOf<Group> = Group[keyof Group];

export interface SetupStateFields {
  stage?: ValueOf<typeof stage>;
  mode?: ValueOf<typeof mode>;
  /** The view of the setup widget to which a resumed setup returns */
  path?: string;
  modelNumber?: string;
  modelType?: string;
  imageSuffix?: string;
  networkID?: string | undefined;
  /** When the resume point was recorded */
  timestamp?: number;
  /** `uuid`: the device id of the child that is joining */
  opts?: { uuid: string };
  onboarding?: false | "complete";
  /** Of the node that the parent's radio is connected to */
  address?: string;
  method?: ValueOf<typeof method>;
}

/** The model that is assumed until a node names its own */
export const usualModel = "QX300";

const key = "setup:state";
/** Milliseconds within which further changes are written together */
const burst = 200;

/** Where a screen-driven setup stands. The setup machine keeps a record of its own. */
class SetupState extends Model<SetupStateFields> {
  #isRecording = false;
  #quietPeriod: ReturnType<typeof setTimeout> | undefined;
  #isWriteDue = false;

  override defaults = (): SetupStateFields => ({
    stage: stage.START,
    mode: mode.MASTER,
    path: "startSetup",
    modelNumber: usualModel,
    modelType: "nimbra",
    imageSuffix: "",
  });

  /** From now on every change is stored, and a log-out resets the record. */
  record(): void {
    if (this.#isRecording) return;
    this.#isRecording = true;
    this.on("change", () => this.save());
    globalEvent.on("logout", () => this.reset());
  }

  /** Writes the first change of a burst at once, and the rest when the burst has ended. */
  save(): void {
    if (this.#quietPeriod === undefined) this.#write();
    else this.#isWriteDue = true;
    clearTimeout(this.#quietPeriod);
    this.#quietPeriod = setTimeout(() => {
      this.#quietPeriod = undefined;
      if (this.#isWriteDue) this.#write();
    }, burst);
  }

  /** Removes what a setup has stored. `values` replace the fields, without the defaults. */
  reset(values = this.defaults()): void {
    this.#isWriteDue = false;
    for (const name of ["setup:started", "setup:noLogin", key, "setup:offline"]) local.remove(name);
    session.remove("setupResuming");
    this.attributes = { ...values };
  }

  #write(): void {
    this.#isWriteDue = false;
    const json = JSON.stringify(this.attributes);
    local.set(key, json);
    console.warn(`SAVING SETUP STATE: ${json}`);
  }
}

export const setupState = create(SetupState);
session.set("completedBasicMasterSetup", "false");
