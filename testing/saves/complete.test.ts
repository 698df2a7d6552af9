/*
 * Guards the tables of saves against gaps. It loads the widgets, picks out the views built on one
 * of the form classes, and compares their paths with the screens named in the rows. A new form
 * without a row therefore fails here.
 */
import { expect, test } from "vitest";
import { SettingsPage } from "../../src/extensions/views/settingsPage";
import { viewPath } from "../../src/runtime/screens";
import type { WidgetDefinition } from "../../src/runtime/widgets";
import { FormPage } from "../../src/widgets/vantrel_login/js/formPage";
import { IspForm } from "../../src/widgets/vantrel_nodes_setup/js/line/ispForm";
import { SetupForm } from "../../src/widgets/vantrel_nodes_setup/js/setupForm";
import { administrationSaves } from "./administration";
import { cloudSaves } from "./cloud";
import { deviceSaves } from "./devices";
import { networkSaves } from "./network";
import { setupSaves } from "./setup";
import { signInSaves } from "./signIn";
import { wifiSaves } from "./wifi";

/**
 * The glob yields a loader for each file, keyed by its path, and leaves out the router widget.
 */
const widgets = import.meta.glob<WidgetDefinition>(
  ["../../src/widgets/*/main.ts", "!../../src/widgets/vantrel_router/main.ts"],
  { import: "default" },
);

const formClasses = [SettingsPage, FormPage, SetupForm, IspForm];

/** The first one's Save sends nothing, and the second only signs in. */
const withoutWrite = ["vantrel_external_storage/networkFileSharing", "vantrel_nodes_setup/login"];

/**
 * Views come from three places: those in the list, a later batch, and single ones behind loaders.
 * They are merged under their keys before filtering, and a later source replaces an earlier one
 * with the same key.
 */
async function formsOf(file: string, load: () => Promise<WidgetDefinition>): Promise<string[]> {
  const { viewList, laterViews, lazyViews = {} } = await load();
  const views = { ...viewList.views, ...(await laterViews?.())?.default };
  for (const [key, loadView] of Object.entries(lazyViews)) views[key] = await loadView();
  // Testing the prototype finds subclasses without creating a view. The second-last part of the
  // file's path, the folder, names the widget.
  return Object.entries(views)
    .filter(([, { View }]) => formClasses.some((Form) => View.prototype instanceof Form))
    .map(([key]) => viewPath(file.split("/").at(-2) ?? "", key, viewList.defaultView));
}

test("every settings screen and form has a row in the table of saves", async () => {
  const rows = [
    administrationSaves,
    cloudSaves,
    deviceSaves,
    networkSaves,
    setupSaves,
    signInSaves,
    wifiSaves,
  ].flatMap(Object.values);
  const covered = new Set(rows.flatMap(({ screens }) => screens));
  const pages = await Promise.all(Object.entries(widgets).map((widget) => formsOf(...widget)));

  // Equality works both ways: an exception that gains a row has to leave the list too.
  expect(pages.flat().filter((path) => !covered.has(path))).toEqual(withoutWrite);
});
