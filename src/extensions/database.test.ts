/*
 * Checks how databases keep values under keys in localStorage, what reads give when the database
 * or the key is absent, and which databases outlast a restart.
 */
import * as v from "valibot";
import { beforeEach, expect, it } from "vitest";
import { DatabaseInterface, Databases } from "./database";

beforeEach(() => localStorage.clear());

it("a database that was never written says so, an unknown key does not", async () => {
  const rules = new DatabaseInterface({ dbName: "pcSchedules" });
  await expect(rules.get(v.unknown(), "rules")).rejects.toMatchObject({ status: 404 });
  expect(rules.getSync(v.object({}), "rules")).toEqual({});
  await rules.put("rules", { scheduleRules: [] });
  // The entry's name is the database's name after "db.", and all its keys share one JSON object.
  expect(localStorage.getItem("db.pcSchedules")).toBe('{"rules":{"scheduleRules":[]}}');
  expect(await rules.get(v.unknown(), "others")).toBeUndefined();
});

it("data without a key goes under the default one, else each member under its name", async () => {
  const members = new DatabaseInterface({ dbName: "a" });
  await members.put({ one: 1, two: 2 });
  expect(await members.get(v.unknown(), "two")).toBe(2);
  const whole = new DatabaseInterface({ dbName: "b", key: "all" });
  // Stored as {"all":{"one":1}}, since the default key takes the whole object.
  await whole.put({ one: 1 });
  expect(await whole.get(v.unknown())).toEqual({ one: 1 });
});

it("a restart forgets what is read anew, and keeps what the user made", async () => {
  const databases = new Databases();
  await databases.cache.put("id", 1);
  await databases.pcSchedules.put("rules", 1);
  // Needs no await: the entries are removed before the call returns.
  databases.restart();
  // The 404 means the whole entry is gone; a missing key alone would give undefined.
  await expect(databases.cache.get(v.unknown(), "id")).rejects.toMatchObject({ status: 404 });
  expect(await databases.pcSchedules.get(v.unknown(), "rules")).toBe(1);
});
