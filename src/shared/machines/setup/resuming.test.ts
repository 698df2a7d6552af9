import { describe, expect, test } from "vitest";
import { orders } from "../../../../simulator/orders";
import { type SetupUser, startSetup, typed } from "../../../../testing/setupUser";

async function closeIn(user: SetupUser, step: string): Promise<void> {
  await user.start("START");
  await user.goTo(() =>
    user.app.log.some((line) => line === `loading view:${step}` || line === `no view for ${step}`),
  );
  await user.reopen();
  await user.app.wait(5);
}

const afterWifi = [
  "setupMachine:enterWifiSettings",
  "setupWifiMachine:saveAllSettings",
  "setupMachine:setupWifiComplete",
  "setupLocationMachine:setLocation",
  "setupMachine:setupChildren",
  "setupChildMachine:monitorSetupStatus",
  "setupMachine:success",
  "setupMachine:setupComplete",
];

describe.each([
  {
    road: "with an account",
    answers: {},
    steps: ["provisionMachine:monitorProvision", "provisionMachine:routerReached", ...afterWifi],
  },
  { road: "without an account", answers: { login: "ADMINLOGIN" }, steps: afterWifi },
])("$road", ({ answers, steps }) => {
  test.each(steps)("an app that is closed in %s offers to resume, and the home is finished", async (step) => {
    const user = await startSetup({ answers });
    await closeIn(user, step);
    expect(user.screen).toBe("resumeSetup");
    const password = [...user.world.cloud.accounts.values()][0]?.password;
    for (const secret of [typed.passphrase, typed.adminPassword, password, user.world.newNodes[1]?.pin]) {
      expect(JSON.stringify({ ...localStorage })).not.toContain(secret);
    }

    orders.tokensExpire(user.world);
    await user.app.wait(60);
    await user.finish();
    expect(user.parent.networkName).toBe(typed.ssid);
    expect(user.parent.devices.nodes).toHaveLength(2);
    expect(user.app.errors).toEqual([]);
  });
});

test.each(["setupMachine:doneBooting", "setupMachine:login"])(
  "an app that is closed in %s starts cleanly",
  async (step) => {
    const user = await startSetup();
    await closeIn(user, step);
    expect([user.screens, user.app.path]).toEqual([[], "vantrel_login"]);
    await user.start("START");
    await user.finish();
  },
);

test("who does not want to resume is not asked again, and nothing of the setup stays", async () => {
  const user = await startSetup();
  await closeIn(user, "setupLocationMachine:setLocation");
  await user.send("NO");
  await user.app.until(() => user.app.restarts === 2);
  await user.app.until("Log in");
  expect(user.app.stored()).not.toMatch(new RegExp(`resumeAt|${typed.passphrase}`));
});

test("a saved setup of the wrong shape is dropped", async () => {
  const user = await startSetup();
  localStorage.setItem("setup", '{"resumeAt":7}');
  await user.reopen();
  await user.goTo(() => user.app.restarts === 2);
  await user.app.until("Log in");
  expect(localStorage.getItem("setup")).toBeNull();
});

test("a key store that does not answer loses no setup", async () => {
  const user = await startSetup();
  await closeIn(user, "setupLocationMachine:setLocation");
  orders.plugin(user.world, { service: "SecureStorePlugin", fault: "silent" });
  await user.send("YES");
  await user.app.until(() => user.screens.length === 2);
  orders.plugin(user.world, { service: "SecureStorePlugin" });
  await user.finish();
});

test("an iPhone's host starts the setup, and hears that it is resumed and complete", async () => {
  const user = await startSetup({ platform: "iPhone", atOnce: true });
  const { app, world } = user;
  const launch = async () => {
    await app.wait(5);
    orders.hostSends(world, { event: "Setup" });
  };
  await launch();
  await user.goTo("nodeLocation");
  await user.reopen();
  await launch();
  await user.goTo(() => app.restarts === 2);

  expect(user.parent.devices.nodes).toHaveLength(2);
  for (const message of ["hideSetupSpinner", "setupResumed", "setupCompleted"]) {
    expect(JSON.stringify(world.log.entries)).toContain(message);
  }
});
