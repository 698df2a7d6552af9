import type { WidgetDefinition, WidgetModules } from "../runtime/widgets";
import login from "../widgets/vantrel_login/main";

type Module = { default: WidgetDefinition };

// `withTools`, written out: behind an imported constant the bundler would still ship these widgets' files.
const tools: WidgetModules =
  import.meta.env.DEV || import.meta.env.VITE_WITH_TOOLS === "true"
    ? import.meta.glob<Module>(["../widgets/vantrel_parts/main.ts", "../widgets/vantrel_debug/main.ts"])
    : {};

export const widgets: WidgetModules = {
  // Everybody begins with its first screen: that one comes with the app.
  "../widgets/vantrel_login/main.ts": async () => ({ default: login }),
  ...import.meta.glob<Module>([
    "../widgets/*/main.ts",
    "!../widgets/vantrel_parts/main.ts",
    "!../widgets/vantrel_debug/main.ts",
    "!../widgets/vantrel_router/main.ts",
    "!../widgets/vantrel_login/main.ts",
  ]),
  ...tools,
};
