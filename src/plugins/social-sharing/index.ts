import { callPlugin, hasPlugin } from "../shell";
import type { SocialSharingPlugin } from "./definitions";

export type * from "./definitions";

const service = "SocialSharingPlugin";

/** A browser has no text messages: look at `isPresent` first. */
export const socialSharing: SocialSharingPlugin = {
  get isPresent() {
    return hasPlugin(service);
  },
  shareViaSMS: (message) => callPlugin(service, "shareViaSMS", message),
};
