import type { Extension } from "../../runtime/application";

/**
 * The app's shared models, one group for each model module. Screens import the modules directly; the registry is
 * for code that knows a model only by its action, or a group by its name.
 * `declare module "../registry" { interface SharedModels { core: typeof core } }`
 */
export interface SharedModels {}

declare module "../../runtime/sandbox" {
  interface Sandbox {
    sharedModels: Readonly<Partial<SharedModels>>;
  }
}

const groups: Partial<SharedModels> = {};

/** A model module registers its group when it loads. */
export function shareModels<Name extends keyof SharedModels>(name: Name, group: SharedModels[Name]): void {
  groups[name] = group;
}

/** Looks up a group without importing its module; undefined if it is not loaded. */
export const findGroup = (name: string): Readonly<Record<string, unknown>> | undefined =>
  (groups as Record<string, Record<string, unknown>>)[name];

/** The read actions that match a write action, among the models that are loaded. */
export function readActionsOf(writeAction: string): string[] {
  const members = Object.values<object>(groups).flatMap((group) => Object.values(group) as unknown[]);
  const reads = members.filter(hasActions).flatMap((model) => {
    const isWritten = (model.setCommand ?? model.setUrl) === writeAction;
    const read = model.getCommand ?? model.getUrl;
    return isWritten && typeof read === "string" ? [read] : [];
  });
  return [...new Set(reads)];
}

type WithActions = Partial<Record<"setCommand" | "setUrl" | "getCommand" | "getUrl", unknown>>;

/** Classes and factories carry no actions of their own. */
const hasActions = (member: unknown): member is WithActions => typeof member === "object" && member !== null;

export const sharedModels: Extension = {
  initialize(app) {
    app.sandbox.sharedModels = groups;
  },
};
