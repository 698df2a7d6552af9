import { afterEach, beforeEach, expect, test, vi } from "vitest";
import { ended } from "../../../testing/ended";
import { type SignedInModels, signedInModels } from "../../../testing/signedInModels";

let home: SignedInModels;

beforeEach(async () => {
  home = await signedInModels();
  const { dialogs } = await import("../../extensions/ui/dialogs/dialogs");
  const { uiInterface } = await import("../../extensions/uiInterface");
  dialogs.initialize(home);
  uiInterface.initialize(home);
});
afterEach(() => {
  document.body.replaceChildren();
});

async function nodes() {
  const { deviceManager } = await import("../../corvex-lib/device-manager");
  await ended(deviceManager.getDevices());
  const [parent, child] = deviceManager.nodes.getAll();
  if (!parent || !child) throw new Error("the home has two nodes");
  return { ...(await import("./nodes")), deviceManager, parent, child };
}

test("a node is known by what a screen, the device list or a notification says", async () => {
  const { getNodeModelNumber, getNodeHardwareVersion, child } = await nodes();
  const cases = [
    [undefined, "qx300", "1"],
    [{ modelNumber: "QX100", hardwareVersion: "2" }, "qx100", "2"],
    [{ uuid: child.deviceID.toUpperCase() }, "qx300", child.model.hardwareVersion],
    [{ model: "TR40s", hwVers: "3" }, "tr410", "3"],
    [{ model: "RK5500" }, "rk5500", undefined],
  ] as const;
  for (const [device, model, version] of cases) {
    expect([getNodeModelNumber(device), getNodeHardwareVersion(device)]).toEqual([model, version]);
  }
});

test("a mesh is mixed when its nodes are of two lines", async () => {
  const { isMixedNetworkEnvironment, deviceManager } = await nodes();
  expect(isMixedNetworkEnvironment()).toBe(false);
  const node = home.world.router.devices.find("Office");
  Object.assign(node?.model as object, { modelNumber: "TR410" });
  deviceManager.reset();
  await ended(deviceManager.getDevices(true));
  expect(isMixedNetworkEnvironment()).toBe(true);
});

test("what the app notes of phones is taken off a node", async () => {
  const { isNodePropertiesCorrupted, fixNodeCustomProperties, deviceManager, child } = await nodes();
  expect([isNodePropertiesCorrupted(child.deviceID), isNodePropertiesCorrupted("?")]).toEqual([false, false]);
  await ended(child.setUserDefinedModelAndUnitData("P1", "Phones Inc.", "Android"));
  expect(isNodePropertiesCorrupted(child.deviceID)).toBe(true);
  await ended(fixNodeCustomProperties(child.deviceID));
  deviceManager.reset();
  await ended(deviceManager.getDevices(true));
  expect(isNodePropertiesCorrupted(child.deviceID)).toBe(false);
});

test.each([
  [["SpeedTest", "SpeedTestSamKnows"], "samknows"],
  [["SpeedTest"], "ookla"],
  [["SpeedTestSamKnows"], "external"],
])("with the modules %j the speed is measured by %s", async (supportedHealthCheckModules, kind) => {
  const { checkSpeedCheckSupported, servicesAreSupported } = await import("./nodes");
  const { healthCheckModulesModel } = await import("../../extensions/models/coreModel");
  healthCheckModulesModel.set({ supportedHealthCheckModules });
  expect(checkSpeedCheckSupported()).toBe(kind);
  expect([servicesAreSupported([]), servicesAreSupported(["/core/Core7", "/no/such"])]).toEqual([
    true,
    false,
  ]);
});

test.each([
  ["of a mesh with one network", { doSplitRadios: false }, ["default"]],
  ["band by band", { doSplitRadios: true }, ["default", "5 GHz", "5 GHz-2", "6 GHz"]],
])("the Wi-Fi %s is shared", async (_, settings, expected) => {
  const { showShareNetworkPopup } = await import("./shareNetwork");
  const Share = vi.fn(function (this: object) {
    Object.assign(this, { open: async () => {} });
  });
  const radio = (radioID: string, isEnabled = true) => {
    const values = { radioID, "settings.ssid": `${radioID} & <b>`, "settings.isEnabled": isEnabled };
    return { get: (path: string) => values[path as "radioID"], getPassword: () => "sail-away" };
  };
  const ids = ["RADIO_2.4GHz", "RADIO_5GHz", "RADIO_5GHz_2", "RADIO_6GHz"];
  const radios = Object.assign(
    ids.map((id) => radio(id)),
    { ...settings, leaderOf: () => undefined },
  );
  showShareNetworkPopup(
    { dialog: { Share }, nativeCommunicationsManager: {} } as never,
    radios[0] as never,
    radios as never,
  );
  const [options] = Share.mock.calls[0] as unknown as [Record<string, never>];
  const { defaultNetwork, fiveGhzNetwork, sixGhzNetwork, selectedRadio } = options as never;
  expect(selectedRadio).toBe("RADIO_2.4GHz");
  expect(defaultNetwork).toMatchObject({
    networkName: { value: "RADIO_2.4GHz & <b>" },
    password: { value: "sail-away" },
  });
  const { firstRadio, secondRadio } = fiveGhzNetwork ?? {};
  const shared = [
    defaultNetwork && "default",
    firstRadio && "5 GHz",
    secondRadio && "5 GHz-2",
    sixGhzNetwork && "6 GHz",
  ];
  expect(shared.filter(Boolean)).toEqual(expected);
});

test("the mail for a new account is sent again, for that account alone, and the message is ticked off", async () => {
  const { cloud } = await import("../../vrex-js/cloud-rest");
  const { settings } = await import("../../runtime/settings");
  const { resendValidationEmail } = await import("./accountEmails");
  cloud.setAuth(settings.cloudClientId.android);
  const message = document.createElement("p");
  const offer = document.createElement("span");
  message.append(offer);
  const sent = vi.spyOn(cloud, "send");
  for (const username of ["one@example.com", "two@example.com"]) {
    const resent = resendValidationEmail(home.sandbox, username, offer);
    expect(document.querySelector(".waitDialog")).not.toBeNull();
    await ended(resent);
  }
  expect(offer.hidden).toBe(true);
  expect(message.querySelectorAll(".emailSent svg").length).toBeGreaterThan(0);
  expect(document.querySelector(".waitDialog.showing")).toBeNull();
  expect(sent.mock.lastCall?.[2]).toEqual({
    verification: {
      type: "ACCOUNT_CREATION",
      parameters: [{ parameter: { name: "username", value: "two@example.com" } }],
    },
  });
});

test("a password mail goes to an address only", async () => {
  const { cloud } = await import("../../vrex-js/cloud-rest");
  const { settings } = await import("../../runtime/settings");
  const { sendPasswordResetEmail, showPasswordResetEmailSent } = await import("./accountEmails");
  cloud.setAuth(settings.cloudClientId.android);
  const sent = vi.spyOn(cloud, "send");
  await expect(sendPasswordResetEmail("nobody")).rejects.toMatchObject({ kind: "invalid" });
  expect(sent).not.toHaveBeenCalled();
  await ended(sendPasswordResetEmail("owner@example.com"));
  expect(sent.mock.lastCall?.[0]).toBe("/user-service/rest/accounts/owner%40example.com/passwordresets");

  const closed = vi.fn();
  showPasswordResetEmailSent(home.sandbox, closed);
  const dialog = document.querySelector(".waitDialog");
  expect(dialog?.querySelector(".spam")?.textContent).toContain("Junk or Spam");
  dialog?.querySelector<HTMLElement>(".confirm")?.click();
  expect(closed).toHaveBeenCalledOnce();
});
