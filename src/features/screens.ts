import { declaredPaths } from "../runtime/screenPaths";

// These files import only types from their widgets, so no widget's code loads with them.
const tables = import.meta.glob<object>("../widgets/*/screens.ts", { eager: true, import: "default" });

/** Gathers the view paths that the widgets declare. */
export const screens = {
  initialize() {
    for (const path of Object.values(tables).flatMap(Object.keys)) declaredPaths.add(path);
  },
};
