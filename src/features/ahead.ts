import { local } from "../runtime/store";
import { widgets } from "./widgets";

// What the user will most likely see first is on its way before the rest of the app has even been read.
const lastWidget = local.get("currentPath")?.split("/")[0] ?? "vantrel_login";
const isSignedIn = lastWidget !== "vantrel_login";
const first = [
  widgets[`../widgets/${isSignedIn ? "vantrel_homescreen" : "vantrel_login"}/main.ts`],
  isSignedIn ? () => import("../extensions/authentication/automatic") : undefined,
];
for (const load of first) load?.().catch(() => {});
