import type { WidgetDefinition, WidgetModules } from "../runtime/widgets";

type Module = { default: WidgetDefinition };

/** Widgets that only developers see are left out of the release build. */
export const withTools = import.meta.env.DEV || import.meta.env.VITE_WITH_TOOLS === "true";

const tools: WidgetModules = withTools
  ? import.meta.glob<Module>(["../widgets/vantrel_parts/main.ts", "../widgets/vantrel_home_devices/main.ts"])
  : {};

export const widgets: WidgetModules = {
  ...import.meta.glob<Module>([
    "../widgets/*/main.ts",
    "!../widgets/vantrel_parts/main.ts",
    "!../widgets/vantrel_home_devices/main.ts",
    "!../widgets/vantrel_router/main.ts",
  ]),
  ...tools,
};
