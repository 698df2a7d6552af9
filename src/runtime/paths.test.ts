/*
 * Checks that path writes and comparisons keep unchanged parts identical, and that a model relies
 * on this to stay silent when a value is equal.
 */
import { expect, test } from "vitest";
import { create } from "./create";
import { Model } from "./mvc/model";
import { shareUnchanged, withPath } from "./paths";

test("writing a path makes the containers on the way and leaves the rest shared", () => {
  const before = { beside: { a: 1 }, radios: [{ id: 1 }] };
  // Index 1 lies just past the single radio, so a new entry is made there, with `settings` inside
  // it.
  const after = withPath(before, "radios.1.settings.ssid", "Home") as typeof before;
  expect(after).toEqual({ beside: { a: 1 }, radios: [{ id: 1 }, { settings: { ssid: "Home" } }] });
  expect(after.beside).toBe(before.beside);
  expect(before.radios).toHaveLength(1);
});

test("an equal answer is the old record itself", () => {
  const old = {
    list: [
      { id: 1, name: "a" },
      { id: 2, name: "b" },
    ],
    mode: "on",
  };
  // The clone shares no object with `old`, so `toBe` passes only if equal content yields the old
  // record.
  expect(shareUnchanged(old, structuredClone(old))).toBe(old);
  const next = shareUnchanged(old, { ...structuredClone(old), mode: "off" });
  expect(next).toEqual({ ...old, mode: "off" });
  expect(next.list).toBe(old.list);
});

test("a model announces each changed path once, and nothing for an equal value", () => {
  interface Radio {
    settings: { ssid: string; channel: number };
  }
  class RadioModel extends Model<Radio> {
    override defaults = () => ({ settings: { ssid: "Home", channel: 0 } });
  }
  const model = create(RadioModel);
  const heard: string[] = [];
  for (const name of ["change:settings.ssid", "change:settings.channel", "change:settings", "change"]) {
    model.on(name, () => heard.push(name));
  }
  model.set("settings.ssid", "Home");
  expect(heard).toEqual([]);
  model.set("settings.ssid", "Sea");
  // The parent path is announced before the nested one, `change` comes last, and the untouched
  // `channel` is not heard.
  expect(heard).toEqual(["change:settings", "change:settings.ssid", "change"]);
  expect(model.previous("settings.ssid")).toBe("Home");
});
