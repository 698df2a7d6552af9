import { Emitter } from "../../runtime/emitter";
import { reportFailure } from "../../runtime/failures";
import { globalEvent } from "../../runtime/globalEvent";
import { afterFirstScreen } from "../../runtime/idle";
import { Lazy } from "../../runtime/lazy";
import type { MachineHandle } from "../../runtime/machine";
import { navigate } from "../../runtime/navigate";
import type { Sandbox } from "../../runtime/sandbox";
import { local } from "../../runtime/store";
import { freshSetupContext, type SetupContext } from "./setup/context";
import type { SetupAnnouncements, SetupEvent } from "./setup/events";
import { setupKeys } from "./setup/keys";

type Handle = MachineHandle<SetupContext, SetupEvent>;

/** The face of the setup machine. Its tables, in `setup/`, load when a setup is entered or resumed. */
class SetupMachine {
  readonly event = new Emitter<SetupAnnouncements>();
  /** The live record: a caller may set fields before it sends the event that starts a setup. */
  readonly context = freshSetupContext();
  #machine: Lazy<Handle> | undefined;
  #sandbox: Sandbox | undefined;

  /** `load` comes from outside, since the tables import this face. */
  start(sandbox: Sandbox, load: () => Promise<Handle>): void {
    this.#sandbox = sandbox;
    this.#machine = new Lazy(load);
    globalEvent.on("logout", () => {
      this.dropSavedSetup();
      local.remove(setupKeys.postSetup);
    });
  }

  /** The services, for the machines of setup */
  get sandbox(): Sandbox {
    if (!this.#sandbox) throw new Error("the setup machine has not been started");
    return this.#sandbox;
  }

  get currentState(): string {
    return this.#machine?.loaded?.currentState ?? "idle";
  }

  guard(name: "isBehindConfiguredDevice" | "shouldResume"): boolean {
    if (name === "shouldResume") return local.get(setupKeys.progress) !== null;
    return this.#sandbox?.discoveredRouters.isBehindConfiguredDevice() === true;
  }

  send(event: SetupEvent): void {
    if (event === "DISCOVER") this.#discover();
    else this.#machine?.run((machine) => machine.send(event));
  }

  /** For a choice that stays on the screen for a moment: a second one must not change the setup that has begun. */
  begin(event: SetupEvent, fields: Partial<SetupContext> = {}): void {
    this.#machine?.run((machine) => {
      if (machine.currentState !== "idle") return;
      Object.assign(this.context, fields);
      machine.send(event);
    });
  }

  dropSavedSetup(): void {
    local.remove(setupKeys.progress);
    this.#sandbox?.storage.remove(setupKeys.secrets);
  }

  /** The first screen waits for this answer, so it comes at once; the search for routers goes on behind it. */
  #discover(): void {
    if (this.currentState !== "idle") this.event.emit("READY");
    else if (this.guard("shouldResume")) {
      this.event.emit("READY");
      this.#machine
        ?.use((machine) => machine.send("RESUME"))
        .catch((error) => {
          reportFailure("the saved setup could not be opened", error);
          navigate("vantrel_login");
        });
    } else {
      this.event.emit("DEFAULT");
      afterFirstScreen(() => void this.#sandbox?.discoveredRouters.search());
    }
  }
}

export const setupMachine = new SetupMachine();
