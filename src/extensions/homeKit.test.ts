/*
 * Checks when the pairing question reaches the router and when the remembered answer stands in for
 * it. Each test signs in to a simulated home, gives the phone a system and version before it asks,
 * as compatibility is read at each question, and then looks at the answers, the flags or the count
 * of requests.
 */
import { expect, it } from "vitest";
import { type SignedInModels, signedInModels } from "../../testing/signedInModels";

let home: SignedInModels;

const getSettings = "/homekit/GetHomeKitSettings";

// "13.1.4" is read as the number 13.1, which is below the limit of 13.2; "android" fails whatever
// its version.
it.each([
  ["ios", "14.0", true, 1],
  ["ios", "13.1.4", false, 0],
  ["android", "14", false, 0],
])("a phone with %s %s finds a paired router: %s", async (os, version, isPaired, requests) => {
  home = await signedInModels("everyService");
  home.settings().homekit.isPaired = true;
  const { device } = await import("../runtime/device");
  Object.assign(device, { os, version });
  const { homeKit } = await import("./homeKit");
  homeKit.initialize({ sandbox: home.sandbox });
  const ask = () => home.sandbox.homeKit.checkIsHomeKitPaired();
  expect([await ask(), await ask()]).toEqual([isPaired, isPaired]);
  // Two questions cost one request at most, because the second is answered from the flag.
  expect(home.world.log.count(getSettings)).toBe(requests);
});

it("a question that fails is asked again, and each arrival on the dashboard asks anew", async () => {
  home = await signedInModels("everyService");
  home.settings().homekit.isPaired = true;
  const { device } = await import("../runtime/device");
  Object.assign(device, { os: "ios", version: "17.0" });
  const { homeKit } = await import("./homeKit");
  homeKit.initialize({ sandbox: home.sandbox });
  const { homeKit: service, globalEvent } = home.sandbox;
  // The staged refusal is used up by the first question, so the second one gets the home's real
  // answer.
  home.world.staging.add(getSettings, { result: "_ErrorUnexpected" });
  expect([await service.checkIsHomeKitPaired(), service.hasCheckHomeKitPaired]).toEqual([false, false]);
  expect(await service.checkIsHomeKitPaired()).toBe(true);
  globalEvent.emit("navigate:dashboard");
  expect([service.isHomekitPaired, service.hasCheckHomeKitPaired]).toEqual([false, false]);
});
