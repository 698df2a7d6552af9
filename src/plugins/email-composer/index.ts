import { callPlugin, hasPlugin } from "../shell";
import type { EmailComposerPlugin } from "./definitions";

export type * from "./definitions";

const service = "EmailComposerPlugin";

/** A browser writes no e-mails: look at `isPresent` first. */
export const emailComposer: EmailComposerPlugin = {
  get isPresent() {
    return hasPlugin(service);
  },
  hasAccount: () => callPlugin<boolean>(service, "hasAccount"),
  open: (email) => callPlugin(service, "open", { ...email, isHtml: false }),
};
