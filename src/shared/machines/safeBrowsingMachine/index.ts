import { lanSettingsModel } from "../../../extensions/models/lanSettingsModel";
import type { SaveResult } from "../../../extensions/saving/runSave";
import { globalEvent } from "../../../runtime/globalEvent";
import { type MachineTransition, machineHandle } from "../../../runtime/machine";
import { parts, type SafeBrowsingContext, type SafeBrowsingEvent, type Service } from "./parts";
import { table } from "./table";

declare module "../../../runtime/globalEvent" {
  interface GlobalEvents {
    safeBrowsingTransition: [MachineTransition<SafeBrowsingContext, SafeBrowsingEvent>];
  }
}

const context: SafeBrowsingContext = {
  model: lanSettingsModel.draft(),
  hasFortinet: false,
  current: "off",
  original: "off",
};

export const safeBrowsingMachine = machineHandle(table, { ...parts, context });

safeBrowsingMachine.follow((transition) => {
  console.log(`safeBrowsingMachine:${transition.currentState}:${context.current}`);
  globalEvent.emit("safeBrowsingTransition", { ...transition, id: "safeBrowsing" });
});

/** OpenDNS Home is recognised on a router that has it, but not offered. */
export const isOffered = (service: Service): boolean =>
  service === "openDNS" || (service === "fortinet" && context.hasFortinet);

export const chooseService = (service: Service): void =>
  safeBrowsingMachine.send(service.toUpperCase() as Uppercase<Service>);

/** Saves the choice, and resolves when the machine is ready again. Nothing when the router holds it already. */
export async function saveService(): Promise<SaveResult | undefined> {
  if (!safeBrowsingMachine.can("SAVE")) return undefined;
  safeBrowsingMachine.send("SAVE");
  await new Promise<void>((resolve) => {
    const stop = globalEvent.on("safeBrowsingTransition", ({ currentState }) => {
      if (currentState !== "ready") return;
      stop();
      resolve();
    });
  });
  return context.saving;
}
