import { expect, test } from "vitest";
import { SettingsPage } from "../../src/extensions/views/settingsPage";
import { viewPath } from "../../src/runtime/screens";
import type { WidgetDefinition } from "../../src/runtime/widgets";
import { administrationSaves } from "./administration";
import { cloudSaves } from "./cloud";
import { deviceSaves } from "./devices";
import { networkSaves } from "./network";
import { wifiSaves } from "./wifi";

const widgets = import.meta.glob<WidgetDefinition>(
  ["../../src/widgets/*/main.ts", "!../../src/widgets/vantrel_router/main.ts"],
  { import: "default" },
);

/** Its Save sends nothing. */
const withoutWrite = ["vantrel_external_storage/networkFileSharing"];

async function settingsPagesOf(file: string, load: () => Promise<WidgetDefinition>): Promise<string[]> {
  const { viewList, laterViews, lazyViews = {} } = await load();
  const views = { ...viewList.views, ...(await laterViews?.())?.default };
  for (const [key, loadView] of Object.entries(lazyViews)) views[key] = await loadView();
  return Object.entries(views)
    .filter(([, { View }]) => View.prototype instanceof SettingsPage)
    .map(([key]) => viewPath(file.split("/").at(-2) ?? "", key, viewList.defaultView));
}

test("every settings screen has a row in the table of saves", async () => {
  const rows = [administrationSaves, cloudSaves, deviceSaves, networkSaves, wifiSaves].flatMap(Object.values);
  const covered = new Set(rows.flatMap(({ screens }) => screens));
  const pages = await Promise.all(Object.entries(widgets).map((widget) => settingsPagesOf(...widget)));

  expect(pages.flat().filter((path) => !covered.has(path))).toEqual(withoutWrite);
});
