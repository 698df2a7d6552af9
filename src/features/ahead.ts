import { local } from "../runtime/store";
import { widgets } from "./widgets";

// Whoever was signed in will most likely see the dashboard: it is on its way before the rest of the app has even been
// read. The sign-in screen comes with the app.
const lastWidget = local.get("currentPath")?.split("/")[0] ?? "vantrel_login";
if (lastWidget !== "vantrel_login") {
  const ahead = [
    widgets["../widgets/vantrel_homescreen/main.ts"],
    () => import("../extensions/authentication/automatic"),
    // The cached answers are checked before they are shown.
    () => import("../corvex-lib/corvex-vrex/actions/router"),
  ];
  for (const load of ahead) load?.().catch(() => {});
}
