import { expect, test } from "vitest";
import { goThroughSetup, newcomer } from "../testing/throughSetup";
import { person } from "./person";

test("a newcomer sets up a mesh of two with a new account", { timeout: 240_000 }, async () => {
  const user = await person({ scene: "newHome" });
  await goThroughSetup(user, { onEach: () => user.checkAccess() });
  await user.until(`${newcomer.ssid} is Online`);

  const { cloud, newNodes } = user.world;
  const { settings, devices, networkId } = (newNodes[0] as (typeof newNodes)[number]).router;
  for (const radio of settings.radios.radios) {
    expect(radio.settings).toMatchObject({
      ssid: newcomer.ssid,
      wpaPersonalSettings: { passphrase: newcomer.passphrase },
    });
  }
  const names = devices.nodes.map(
    ({ properties }) => properties.find(({ name }) => name === "userDeviceName")?.value,
  );
  expect(names).toEqual(["Living Room", "Office"]);
  expect(settings.userConsent).toBe(true);
  expect(cloud.networks).toMatchObject([{ networkId, friendlyName: newcomer.ssid }]);
  expect(cloud.accounts.get(newcomer.username)?.password).toBe(newcomer.password);
  expect(user.errors).toEqual([]);
});
