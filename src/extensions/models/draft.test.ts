/*
 * Tests how edits survive a newer state of the router: first the bare merge, then drafts and
 * direct saves of models in a started app. Changing app.world.router.settings plays another phone,
 * and staging.add spoils a chosen write. Models are imported after startApp, and their requests
 * run through app.finish. Most results are read from the router's settings, since a model could
 * show an edit that never arrived.
 */
import { describe, expect, test } from "vitest";
import { startApp } from "../../../testing/startApp";
import { withEdits } from "./draft";

// Columns: title, base, edited, latest, expected merge. In the first row x went from 1 to 2 in the
// edit and y from 1 to 3 on the router, so both changes stay.
test.each<[string, object, object, object, object]>([
  [
    "both sides' changes",
    { a: { x: 1, y: 1 } },
    { a: { x: 2, y: 1 } },
    { a: { x: 1, y: 3 } },
    { a: { x: 2, y: 3 } },
  ],
  ["the edit where both changed one value", { x: 1 }, { x: 2 }, { x: 3 }, { x: 2 }],
  ["both sides' removals", { x: 1, y: 1, z: 1 }, { y: 1, z: 1 }, { x: 1, z: 1 }, { z: 1 }],
  ["an edited list whole", { x: [1, 2] }, { x: [2] }, { x: [1, 2, 3] }, { x: [2] }],
])("a merge keeps %s", (_, base, edited, latest, merged) => {
  // Strict, so a removed key must be gone: one left behind as undefined would fail.
  expect(withEdits(base, edited, latest)).toStrictEqual(merged);
});

describe("a draft of a list without ids", () => {
  const rule = (description: string, port: number) => ({
    isEnabled: true,
    description,
    protocol: "TCP" as const,
    internalServerIPAddress: "192.168.1.20",
    externalPort: port,
    internalPort: port,
  });
  const write = "/firewall/SetSinglePortForwardingRules";

  // The router starts with Old, Web and Mail. The draft drops Web, renames Mail to Post and adds
  // Games, which leaves Old, Post, Games.
  async function edited() {
    const app = await startApp({ signedIn: "local" });
    const { singlePortForwardingRules: rules } = await import("./firewall");
    const { runSave } = await import("../saving/runSave");
    const { settings } = app.world.router;
    settings.singlePorts.rules = [rule("Old", 21), rule("Web", 80), rule("Mail", 25)];
    await app.finish(rules.reread());
    const draft = rules.draft();
    draft.remove(draft.at(1)!);
    // Mail has moved up to index 1 through the removal.
    draft.at(1)?.set("description", "Post");
    draft.add({ ...rule("Games", 0), externalPort: "3074", internalPort: "3074" });
    return {
      app,
      rules,
      draft,
      settings,
      save: async () => (await app.finish(runSave(draft))).outcome,
      onRouter: () => settings.singlePorts.rules.map(({ description }) => description),
      names: (list: typeof rules) => list.map((member) => member.get("description")),
    };
  }

  test("finds its rules again in a list that another phone has changed", async () => {
    const { app, rules, draft, settings, save, onRouter, names } = await edited();
    // Old is gone and Other is new, so positions no longer help: Web and Mail must be matched by
    // their values. Members of the new list come first, then the added one, hence Post, Other,
    // Games.
    settings.singlePorts.rules = [rule("Web", 80), rule("Mail", 25), rule("Other", 22)];
    await app.finish(rules.reread());
    expect(await save()).toBe("saved");
    expect(onRouter()).toEqual(["Post", "Other", "Games"]);
    expect([names(rules), names(draft), draft.hasEdits]).toEqual([onRouter(), onRouter(), false]);
  });

  // With the answer cut, the router has already taken the rules, so the save must end as saved. In
  // the other two rows it keeps its old rules, and the draft still holds the edits for another
  // try.
  test.each([
    [{ result: "_ErrorUnexpected" }, "refused", ["Old", "Web", "Mail"]],
    [{ cut: "request", times: 9 }, "refused", ["Old", "Web", "Mail"]],
    [{ cut: "answer", times: 9 }, "saved", ["Old", "Post", "Games"]],
  ] as const)(
    "after %j the shared list is the router's, and the draft stays",
    async (fault, outcome, held) => {
      const { app, rules, draft, save, onRouter, names } = await edited();
      app.world.staging.add(write, fault);
      expect(await save()).toBe(outcome);
      expect([onRouter(), names(rules)]).toEqual([held, held]);
      expect(names(draft)).toEqual(["Old", "Post", "Games"]);
    },
  );
});

test("a repair writes what was read, not what a failed save has left in the model", async () => {
  const app = await startApp({ signedIn: "local" });
  const { lanSettingsModel: lan } = await import("./lanSettingsModel");
  const { hostName } = app.world.router.settings.lan;
  await app.finish(lan.reread());
  // Set on the shared model itself, without a draft or a save, so the repair finds an edit that it
  // must not send.
  lan.set("hostName", "Unsaved");
  await app.finish(lan.repair());
  expect(app.world.router.settings.lan.hostName).toBe(hostName);
});

test("a direct save of a model that must be read again leaves out what was undone", async () => {
  const app = await startApp({ signedIn: "local" });
  const { timeZoneModel: model } = await import("./routerAdminModel");
  const { clock } = app.world.router.settings;
  app.world.staging.add("/locale/SetTimeSettings", { cut: "request", times: 4 });
  await expect(app.finish(model.save("timeZoneID", "PST8", { isQuiet: true }))).rejects.toBeDefined();
  model.undo();
  // The zone changes elsewhere after the failed save. The next save changes only the daylight
  // setting, so it must send neither the undone PST8 nor the zone read earlier.
  clock.timeZoneID = "CST6";
  await app.finish(model.save("autoAdjustForDST", !clock.autoAdjustForDST));
  expect(app.world.router.settings.clock.timeZoneID).toBe("CST6");
});

test("a node may take its own name in another case, but not another node's", async () => {
  const app = await startApp({ signedIn: "local" });
  const { nodesCollection } = await import("./devicelist/nodes");
  await app.finish(nodesCollection.fetch());
  // This needs two nodes: with one, the second name would be empty, and the rule for used names
  // passes over an empty name.
  const [own = "", other = ""] = nodesCollection.map((node) => node.get("deviceName").toLowerCase());
  const draft = nodesCollection.at(0)?.draft();
  expect([own, other].map((name) => draft?.preValidate("deviceName", name))).toEqual([
    "",
    "The name has already been used, try another one!",
  ]);
});
