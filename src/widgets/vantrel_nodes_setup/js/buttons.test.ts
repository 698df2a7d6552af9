import { expect, test } from "vitest";
import { startApp } from "../../../../testing/startApp";
import type { MachineTable } from "../../../runtime/machine";
import type { Views } from "../../../shared/machines/machineViewManager";

type Table = MachineTable<object, string, string, string, string, string>;

const tables = import.meta.glob<Table>(
  ["../../../shared/machines/*/table.ts", "!**/iceMachine/*", "!**/safeBrowsingMachine/*"],
  { import: "table" },
);
const allViews = import.meta.glob<Views<unknown, string>>("../../../shared/machines/*/views.ts", {
  import: "views",
});

const controls = ".machinePage :is([data-event], [data-link] > [role=button])";

test.each(Object.keys(tables).map((path) => [path.split("/").at(-2), path] as const))(
  "%s: every screen opens, and a state at rest takes each button that it shows",
  async (_, path) => {
    const app = await startApp({ scene: "newHomePluggedIn" });
    const { Emitter } = await import("../../../runtime/emitter");
    const { freshSetupContext } = await import("../../../shared/machines/setup/context");
    const { id, states, on: everywhere } = await (tables[path] as () => Promise<Table>)();
    const views = (await allViews[path.replace("table", "views")]?.()) ?? {};
    const dropped: string[] = [];

    for (const [currentState, { on, after, request }] of Object.entries(states)) {
      const context = freshSetupContext();
      const { screen, options } = views[currentState] ?? {};
      const name = typeof screen === "function" ? screen(context) : screen;
      if (!name || name.startsWith("vantrel_")) continue;

      const can = (event: string) => event in { ...everywhere, ...on };
      const movesOn = Boolean(after || request);
      const send = (event: string) => can(event) || movesOn || dropped.push(`${currentState}: ${event}`);
      const service = { can, send, currentState, follow: () => () => {} };
      const machine = { id, currentState, context, service, event: new Emitter() };
      const open = async () => {
        await app.open("vantrel_login");
        await app.open(`vantrel_nodes_setup/${name}`, { ...options, machine });
        await app.until(() => app.path.includes(name.split("/")[0] as string), 5);
      };

      await open();
      for (const index of app.all(controls).keys()) {
        if (index > 0) await open();
        app.all(controls)[index]?.click();
        await app.wait(1);
        if (app.all("[role=alertdialog]").length > 0) await app.back();
      }
    }
    expect(dropped).toEqual([]);
    expect(app.errors).toEqual([]);
  },
);
