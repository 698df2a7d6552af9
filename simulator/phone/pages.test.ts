/*
 * Pages are opened on the phone of a real World, given plugin calls through `take`, and judged by
 * the messages pushed to their send callbacks. Both tests share one World and one Pages, so the
 * page left open by the first still listens during the second.
 */
import { afterEach, expect, test, vi } from "vitest";
import { orders } from "../orders";
import { World } from "../world";
import { Pages } from "./pages";
import type { PhoneMessage } from "./wire";

const world = new World();
const pages = new Pages(world.phone);
afterEach(() => world.end());

const call = (id: number, service: string, action: string, ...args: unknown[]) => ({
  id,
  service,
  action,
  args,
});
/**
 * A zero-delay timer lets the pending promise callbacks of `exec` run first, so their answers are
 * in before the checks.
 */
const turn = () => new Promise((resolve) => setTimeout(resolve));

test("a page hears its own answers and what happens to the phone, until it is gone", async () => {
  const heard: Record<string, PhoneMessage[]> = { one: [], two: [] };
  const page = pages.open("one", (message) => heard.one?.push(message));
  pages.open("two", (message) => heard.two?.push(message));
  page.take(call(1, "TwentyFourHourSetting", "is24Hour"));
  page.take(call(2, "NetworkManagerPlugin", "listenToWiFiChanges"));
  page.take(call(3, "NoSuchPlugin", "act"));
  await turn();
  // The subscription's first record may land anywhere among the answers, so it is looked up by
  // call number.
  const whereItIs = expect.objectContaining({ call: 2, more: true });
  expect(heard.one).toHaveLength(3);
  expect(heard.one).toContainEqual(whereItIs);
  expect(heard.one?.filter((message) => !("more" in message))).toEqual([
    { call: 1, answer: false },
    { call: 3, error: "the phone has no NoSuchPlugin.act" },
  ]);

  // Leaving Wi-Fi makes the phone emit a network record, which reaches page one as its fourth
  // message.
  orders.phoneLeavesWifi(world);
  expect(heard.one?.at(-1)).toMatchObject({ call: 2, more: true, answer: { ssid: '""' } });
  page.close();
  orders.phoneJoinsWifi(world);
  orders.phonePauses(world);
  expect(heard.one).toHaveLength(4);
  // Page two follows no network changes, and an Android phone tells no host, so only the pause
  // arrives.
  expect(heard.two).toEqual([{ event: "pause", fields: {}, from: "shell" }]);
});

test("a plugin can be taken away, and a notch given, by order", async () => {
  vi.spyOn(console, "warn").mockReturnValue();
  orders.plugin(world, { service: "SecureStorePlugin", fault: "missing" });
  orders.phoneBecomes(world, { platform: "iPhone" });
  orders.phoneHas(world, { cutout: 44 });
  expect(pages.setup()).toMatchObject({ hasHost: true, device: { platform: "iOS" } });
  expect(pages.setup().services).not.toContain("SecureStorePlugin");
  expect(await world.phone.exec("DisplayCutoutPlugin", "getCutoutInfo", [])).toEqual({ top: 44 });
});
