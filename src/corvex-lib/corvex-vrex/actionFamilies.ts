import type { Declaration } from "./family";

export type Family = Record<string, Declaration>;

/** Loads a service family by its file. Its schemas come with the first request that needs them. */
export const families = import.meta.glob<Family>("./actions/**/*.ts", { import: "actions" });
