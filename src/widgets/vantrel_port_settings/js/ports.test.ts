import { expect, test } from "vitest";
import { type App, startApp } from "../../../../testing/startApp";

const list = "vantrel_port_settings/singlePortForwardingView";
const write = "/firewall/SetSinglePortForwardingRules";
const notSaved = "Your data has not been saved.";
const rule = (description: string, externalPort: number, internalServerIPAddress = "192.168.1.20") => ({
  ...{ isEnabled: true, description, protocol: "Both" as const },
  ...{ internalServerIPAddress, externalPort, internalPort: 80 },
});
const held = (app: App) => app.world.router.settings.singlePorts.rules;
const names = (app: App) => held(app).map(({ description }) => description);

const withRules = (rules = [rule("Web", 8080), rule("Camera", 8081), rule("Games", 8082)]) =>
  startApp({
    signedIn: "local",
    screen: list,
    arrange: ({ router }) => Object.assign(router.settings.singlePorts, { rules }),
  });

async function fill(app: App, fields: Record<string, string>) {
  for (const [label, text] of Object.entries(fields)) await app.type(label, text);
}

async function deleteInEditor(app: App) {
  await app.tap("Delete");
  await app.tap("Delete");
}

test("a rule is added with both pickers, changed and deleted", async () => {
  const app = await startApp({ signedIn: "local" });
  for (const name of ["Menu", "Advanced Settings", "Port Settings", "Port Range Forwarding", "Add a rule"]) {
    await app.tap(name);
  }
  expect(await app.valueIn("Device IP address")).toBe("192.168.");
  await app.seesNo("Cancel");
  await fill(app, { "Application name": "Chat", "Start port": "5000", "End port": "4000" });
  await app.tap("Select a device");
  await app.sees("Game console");
  for (const hidden of ["Old phone", "Office"]) await app.seesNo(hidden);
  await app.tap("Game console");
  await app.tap("Protocol");
  await app.tap("TCP");
  await app.tap("Save");
  await app.sees("The last port must not be lower than the first.");
  for (const typed of ["6000", "4000"]) await app.type("Start port", typed);
  await app.seesNo("The last port must not be lower than the first.");
  await app.type("Start port", "5000");
  await app.type("End port", "5010");
  await app.tap("Save");
  await app.until("Rule saved.");
  const { portRanges } = app.world.router.settings;
  expect(portRanges.rules).toEqual([
    {
      ...{
        isEnabled: true,
        description: "Chat",
        protocol: "TCP",
        firstExternalPort: 5000,
        lastExternalPort: 5010,
      },
      internalServerIPAddress: app.world.router.devices.find("Game console")?.connections[0]?.ipAddress,
    },
  ]);

  await app.tap("Chat");
  await app.toggle("Rule");
  await app.tap("Save");
  await app.until("Changes saved.");
  await app.sees("DISABLED RULES");
  await app.back();
  expect(app.texts(".row .value")).toEqual(["1"]);
  await app.tap("Port Range Forwarding");
  await app.seesNo("Changes saved.");

  await app.tap("Chat");
  await deleteInEditor(app);
  await app.until("Add a rule if you would like");
  expect(app.world.router.settings.portRanges.rules).toEqual([]);
  expect(app.errors).toEqual([]);
});

test("a rule gets the address that its device has by now", async () => {
  const app = await withRules();
  await app.tap("Add a rule");
  const { devices, settings } = app.world.router;
  const macAddress = devices.find("Printer")?.knownInterfaces[0]?.macAddress ?? "";
  settings.lan.dhcpSettings.reservations = [{ macAddress, ipAddress: "192.168.1.99", description: "" }];
  devices.reconnect();
  await app.tap("Select a device");
  await app.until("192.168.1.99", 5);
  await app.tap("Printer");
  expect(await app.valueIn("Device IP address")).toBe("192.168.1.99");
});

test("a rule is not sent without its device", async () => {
  const app = await withRules();
  await app.tap("Camera");
  await app.type("Device IP address", "");
  await app.tap("Save");
  await app.wait(3);
  expect(app.asked()).not.toContain(write);
  expect(app.texts(".field .error").join("")).not.toBe("");
});

test("a rule that overlaps is refused with its reason, and can be corrected", async () => {
  const app = await withRules();
  await app.tap("Add a rule");
  const fields = { "Internal port": "21", "Device IP address": "192.168.1.30" };
  await fill(app, { ...fields, "Application name": " ", "External port": "8081" });
  await app.tap("Save");
  await app.sees("This field can't be empty.");
  await app.type("Application name", "Files");
  await app.tap("Save");
  await app.until("this port/protocol combination is in use");
  await app.sees(notSaved);
  await app.type("External port", "2121");
  await app.tap("Save");
  await app.until("Rule saved.");
  expect(names(app)).toEqual(["Web", "Camera", "Games", "Files"]);
});

test("an edit finds its rule in a list that another phone has changed, also when the answer is lost", async () => {
  const app = await withRules();
  await app.tap("Camera");
  await app.type("Application name", "Porch");
  app.world.router.settings.singlePorts.rules = [...held(app).slice(1), rule("Music", 9000)];
  app.world.staging.add(write, { cut: "answer" });
  await app.tap("Save");
  await app.until("Changes saved.");
  expect(names(app)).toEqual(["Porch", "Games", "Music"]);
});

test("a short address stays, and a rule whose delete failed is not lost with the next save", async () => {
  const app = await withRules([rule("Old", 8080, "10.0.0.5"), rule("Web", 8081)]);
  await app.tap("Old");
  expect(await app.valueIn("Device IP address")).toBe("10.0.0.5");
  await app.type("External port", "");
  app.world.staging.add(write, { result: "_ErrorUnexpected" });
  await deleteInEditor(app);
  await app.until(notSaved);
  await app.tap("Cancel");
  await app.back();
  await app.tap("Web");
  await app.type("Internal port", "443");
  await app.tap("Save");
  await app.until("Changes saved.");
  expect(names(app)).toEqual(["Old", "Web"]);
});

test("the back key first leaves the edit mode, also after a screen that covered the list", async () => {
  const app = await withRules();
  await app.tap("Edit");
  await app.toggle("Web");
  await app.open("vantrel_advanced_settings/helpInfo");
  await app.back();
  expect(app.texts('.rule[aria-checked="true"]')).toEqual(["Web"]);
  await app.back();
  await app.sees("Add a rule");
  expect(app.texts('.rule[role="checkbox"]')).toEqual([]);
  await app.back();
  expect(app.path).not.toBe(list);
});

test("marked rules are deleted together, and stay marked after a failure", async () => {
  const app = await withRules();
  await app.tap("Edit");
  for (const name of ["Web", "Games"]) await app.toggle(name);
  app.world.staging.add(write, { result: "_ErrorUnexpected" });
  await deleteInEditor(app);
  await app.until(notSaved);
  expect(app.texts('.rule[aria-checked="true"]')).toEqual(["Web", "Games"]);
  await deleteInEditor(app);
  await app.until("Add a rule");
  expect(names(app)).toEqual(["Camera"]);
  expect(app.texts(".rule")).toEqual(["Camera"]);
});

test.each([
  { signedIn: "local", platform: "iPhone" },
  { signedIn: "cloud", away: true },
] as const)("a rule is changed with %j", async (options) => {
  const app = await startApp({ ...options, scene: "fiftyPortRules", screen: list });
  await app.tap("Server 2");
  await app.tap("Protocol");
  await app.tap("UDP");
  await app.tap("Save");
  await app.until("Changes saved.");
  expect(held(app)).toHaveLength(50);
  expect(held(app)[1]?.protocol).toBe("UDP");
});

test("a full list shows every rule and takes no more", async () => {
  const app = await startApp({ signedIn: "local", scene: "fiftyPortRules", screen: list });
  await app.until(() => app.all(".rule").length === 50, 2);
  await app.sees("You cannot add more than 50 rules.");
  expect(app.all(".addRule:disabled")).toHaveLength(1);
});

test("the reason for a refusal does not follow into the next rule", async () => {
  const app = await withRules();
  await app.tap("Web");
  await app.type("External port", "8081");
  await app.tap("Save");
  await app.until("is in use");
  await app.type("External port", "8080");
  await app.back();
  await app.tap("Games");
  for (const message of ["is in use", notSaved]) await app.seesNo(message);
});

test("a rule is deleted although its last save has an unknown outcome", async () => {
  const app = await withRules();
  await app.tap("Web");
  await app.type("Internal port", "443");
  app.world.staging.add(write, { cut: "answer", delay: 2000, times: "always" });
  await app.tap("Save");
  app.world.staging.add("/firewall/GetSinglePortForwardingRules", { silent: true, times: "always" });
  await app.until("We can't tell", 400);
  app.world.staging.clear();
  await app.wait(60);
  await deleteInEditor(app);
  await app.until("Add a rule");
  expect(names(app)).toEqual(["Camera", "Games"]);
});

test.each([
  [20, "Games of the whole f"],
  // Some routers do not say.
  [undefined, "Games of the whole family and of"],
])("a name is as long as the router takes it: %s", async (maxDescriptionLength, name) => {
  const app = await startApp({
    signedIn: "local",
    screen: "vantrel_port_settings/portRangeForwardingView",
    arrange: ({ router: { settings } }) => {
      for (const rules of [settings.singlePorts, settings.portRanges])
        Object.assign(rules, { maxDescriptionLength });
    },
  });
  await app.tap("Add a rule");
  await app.type("Application name", "Games of the whole family and of all guests");
  expect(await app.valueIn("Application name")).toBe(name);
});
