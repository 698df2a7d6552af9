// The dashboard's few styles come with the app's own: its code would have to wait for a file of them.
import "../widgets/vantrel_homescreen/css/homescreen.css";
import "../widgets/vantrel_monitoring/css/tile.css";
import { local } from "../runtime/store";
import { widgets } from "./widgets";

// Whoever was signed in will most likely see the dashboard: it is on its way before the rest of the app has even been
// read. The sign-in screen comes with the app.
const lastWidget = local.get("currentPath")?.split("/")[0] ?? "vantrel_login";
if (lastWidget !== "vantrel_login") {
  widgets["../widgets/vantrel_homescreen/main.ts"]?.().catch(() => {});
}
