import { CloudClient } from "./client";

/** The app's client for the maker's cloud. */
export const cloud = new CloudClient();
