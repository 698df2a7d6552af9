import type { DeviceRecord } from "./device";
import { Emitter } from "./emitter";
import { globalEvent } from "./globalEvent";

/**
 * What every screen is given: its widget's own events and every application-wide service. A service declares itself
 * in its own file:
 * `declare module "../runtime/sandbox" { interface Sandbox { history: History } }`
 */
export interface Sandbox {
  /** The widget's name; empty on the application's own sandbox. */
  name: string;
  device: DeviceRecord;
  globalEvent: typeof globalEvent;
  /** Events among the views of one widget */
  events: Emitter;
}

export function applicationSandbox(device: DeviceRecord): Sandbox {
  return { name: "", device, globalEvent, events: new Emitter() } as Sandbox;
}

/** A widget's sandbox sees every service, also those that are added later. */
export function widgetSandbox(parent: Sandbox, name: string): Sandbox {
  return Object.assign(Object.create(parent) as Sandbox, { name, events: new Emitter() });
}
