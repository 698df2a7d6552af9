import { installPhone } from "./page";
import type { PageSetup } from "./wire";

/** The in-page script as text, to be run before the app's own. */
export const pageScript = (setup: PageSetup): string => `(${installPhone})(${JSON.stringify(setup)});`;
