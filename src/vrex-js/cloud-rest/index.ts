import { CloudClient } from "./client";

export type { CloudAuth } from "./auth";
export type { CloudSettings } from "./client";
export type { UploadItem } from "./content";

/** The app's client for the maker's cloud. */
export const cloud = new CloudClient();
