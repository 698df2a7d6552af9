import { describe, expect, test } from "vitest";
import type { MachineTable, Row } from "../../runtime/machine";
import { screens } from "../viewManagers/iceMachineViewManager";
import type { View, Views } from "./machineViewManager";

type Table = MachineTable<object, string, string, string, string, string>;
type State = Table["states"][string];

const tables = import.meta.glob<Table>(["./*/table.ts", "!./safeBrowsingMachine/*"], {
  eager: true,
  import: "table",
});
const allViews = import.meta.glob<Views<unknown, string>>("./*/views.ts", { eager: true, import: "views" });
allViews["./iceMachine/views.ts"] = Object.fromEntries(
  Object.entries(screens).map(([state, screen]) => [state, { screen } as View<unknown>]),
);

const rowsOf = (rows: unknown) => [rows ?? []].flat() as Row<object, string, string, string>[];
const hasDefault = (rows: unknown) => rowsOf(rows).some(({ guard, when }) => !guard && !when);

const targetsOf = ({ on = {}, after = {}, always, done, failed }: State): string[] =>
  [...Object.values(on), ...Object.values(after), always, done, failed]
    .flatMap(rowsOf)
    .flatMap(({ target }) => target ?? []);

function reachable(table: Table, from: string): Set<string> {
  const found = new Set([from, ...targetsOf({ on: table.on ?? {} })]);
  for (const name of found) for (const target of targetsOf(table.states[name] as State)) found.add(target);
  return found;
}

const ofMonitor = (state: string) => `internetConnectionMachine:${state}`;

/** States that are answered by their own action, by the setup machine or in a dialog, and requests that cannot fail */
const exceptions = {
  atRest: [
    "scanMachine:selectParent",
    "scanMachine:selectChildren",
    "vrexScanMachine:confirmDevice",
    ...["decideIfOffline", "continueUsingApp", "upgradeRouter", "logout"].map(ofMonitor),
  ],
  withoutFailure: [
    ...["provisionError", "setLocationError", "waitForRestart"].map((state) => `setupMachine:${state}`),
    ofMonitor("waitForTurn"),
  ],
};

describe.each(Object.entries(tables).map(([path, table]) => ({ path, table, id: table.id })))(
  "$id",
  ({ path, table, id }) => {
    const views = allViews[path.replace("table", "views")] ?? {};
    const statesWhere = (isFaulty: (state: State, name: string) => unknown, excepted: string[] = []) =>
      Object.entries(table.states)
        .filter(([name, state]) => isFaulty(state, name) && !excepted.includes(`${id}:${name}`))
        .map(([name]) => name);

    test("every state can be reached, and has a way back to idle", () => {
      const fromIdle = reachable(table, "idle");
      expect(statesWhere((_, name) => !fromIdle.has(name))).toEqual([]);
      expect(statesWhere((_, name) => !reachable(table, name).has("idle"))).toEqual([]);
    });

    test("a state at rest has a screen, a time limit, a request or a sub-machine", () => {
      const waitsUnseen = ({ after, always, request, on }: State, name: string) =>
        name !== "idle" &&
        !views[name]?.screen &&
        !after &&
        !request &&
        !hasDefault(always) &&
        !on?.["FINISHED"];
      expect(statesWhere(waitsUnseen, exceptions.atRest)).toEqual([]);
    });

    test("every request leads on, whether it fails or not", () => {
      const mayStay = ({ request, done, after, on }: State) =>
        request && !hasDefault(done) && !after && !on?.["FINISHED"];
      expect(statesWhere(mayStay)).toEqual([]);
      expect(
        statesWhere(
          ({ request, failed, after }) => request && !hasDefault(failed) && !after,
          exceptions.withoutFailure,
        ),
      ).toEqual([]);
    });

    test("a state that is left at once has no view, which would never be shown", () => {
      expect(statesWhere(({ always }, name) => hasDefault(always) && views[name])).toEqual([]);
    });
  },
);
