import { describe, expect, test } from "vitest";
import { orders } from "../../../../simulator/orders";
import type { World } from "../../../../simulator/world";
import type { StartOptions } from "../../../../testing/arrange";
import { startApp } from "../../../../testing/startApp";

const saved = "Settings successfully saved";
const notSaved = "Your data has not been saved";

async function start(options: StartOptions = {}) {
  const app = await startApp({ signedIn: "local", screen: "vantrel_node_internet_settings", ...options });
  await app.wait(1);
  const choose = async (type: string) => {
    await app.tap("Connection Type");
    await app.tap(new RegExp(`^${type}`));
  };
  const save = async (outcome = saved) => {
    await app.tap("Save");
    await app.until(outcome, 240);
  };
  const choosePppoe = async () => {
    await choose("PPPoE");
    // With the spaces of a phone's keyboard and of a copied text
    await app.type("Username", "maya ");
    await app.type("Password", "low-tide-42 ");
  };
  const cloneMac = async () => {
    await app.tap("Additional Settings");
    await app.toggle("MAC Address Clone");
    await app.type("MAC address", "02:AB:CD:00:11:22");
    await app.tap("Save");
  };
  const enableBridge = async (outcome = saved) => {
    await choose("Bridge Mode");
    await app.tap("Save");
    await app.tap("Enable Bridge Mode");
    await app.until(outcome, 240);
  };
  return { app, choose, choosePppoe, cloneMac, enableBridge, save, held: () => app.world.router.settings };
}

describe("the save", () => {
  test.each(["Android", "iPhone"] as const)(
    "writes PPPoE with its VLAN, and drops the VLAN with it, on %s",
    async (platform) => {
      const { app, choose, choosePppoe, save, held } = await start({
        platform,
        arrange: ({ router }) => Object.assign(router.settings.wan, { mtu: 1500 }),
      });
      await choosePppoe();
      await app.type("VLAN ID", "35");
      await save();
      expect(held().wan).toMatchObject({
        wanType: "PPPoE",
        mtu: 0,
        pppoeSettings: { username: "maya", password: "low-tide-42", behavior: "KeepAlive" },
        wanTaggingSettings: { isEnabled: true, vlanTaggingSettings: { vlanID: 35 } },
      });
      await choose("Automatic Configuration");
      await save();
      expect(held().wan).toEqual({ wanType: "DHCP", mtu: 0, wanTaggingSettings: { isEnabled: false } });
    },
  );

  test("keeps the VLAN of a DHCP line, which was set on the router's own pages", async () => {
    const wanTaggingSettings = { isEnabled: true, vlanTaggingSettings: { vlanID: 7 } };
    const { cloneMac, save, held } = await start({
      arrange: ({ router }) => Object.assign(router.settings.wan, { wanTaggingSettings }),
    });
    await cloneMac();
    await save();
    expect(held()).toMatchObject({
      wan: { wanType: "DHCP", wanTaggingSettings },
      macClone: { isMACAddressCloneEnabled: true },
    });
  });

  test("needs no VLANs of an older router, and leaves a second cable alone while the type stays", async () => {
    const { app, choosePppoe, save, held } = await start({
      arrange({ router: { services } }) {
        for (const service of ["/router/Router8", "/router/Router10"]) services.switch(service, false);
      },
    });
    await choosePppoe();
    await save();
    orders.cablesAre(app.world, { count: 2 });
    await app.type("Password", "high-tide-43");
    await save();
    expect(held().wan.pppoeSettings?.password).toBe("high-tide-43");
  });

  test.each([
    { count: 1, port: 2, outcome: saved, wanPort: 2 },
    { count: 0, outcome: "did not detect an internet connection", wanPort: 1 },
  ] as const)(
    "of a new password finds a modem that was moved to another port: %j",
    async ({ outcome, wanPort, ...cables }) => {
      const { app, choosePppoe, save, held } = await start();
      await choosePppoe();
      await save();
      orders.cablesAre(app.world, cables);
      await app.type("Password", "high-tide-43");
      await save(outcome);
      expect(held()).toMatchObject({ wanPort, wan: { pppoeSettings: { password: "high-tide-43" } } });
    },
  );

  test("while the modem restarts leaves the node's port to it, though a television has the only live cable", async () => {
    const { app, choosePppoe, save, held } = await start();
    await choosePppoe();
    await save();
    orders.cablesAre(app.world, { count: 2, port: 1 });
    orders.modemRestarts(app.world, { seconds: 120 });
    await app.type("Password", "high-tide-43");
    await save("did not detect an internet connection");
    expect(held().wanPort).toBe(1);
  });

  test.each(["L2TP", "PPPoE"])(
    "of a line by %s leads to the sign-in when another phone has changed the router's password",
    async (type) => {
      const { app, choose, choosePppoe, save } = await start();
      if (type === "PPPoE") await choosePppoe();
      else {
        await choose("L2TP");
        await app.type("Server IP address", "198.51.100.7");
        await app.type("Username", "maya");
        await app.type("Password", "low-tide-42");
      }
      app.world.router.account.change("Lantern-4471!", "");
      await save("Sorry that's the incorrect password.");
    },
  );

  test.each<[string, (world: World) => unknown]>([
    [
      "Make sure one end of the ethernet cable",
      ({ router }) => Object.assign(router, { isCablePlugged: false }),
    ],
    [
      "Check that your modem is the only thing",
      ({ router }) => Object.assign(router, { hasExtraCable: true }),
    ],
    [notSaved, ({ staging }) => staging.add("/router/SetIPv6Settings", { result: "_ErrorUnexpected" })],
  ])("says '%s', writes nothing and keeps the edits", async (message, trouble) => {
    const { app, choosePppoe, save, held } = await start();
    await choosePppoe();
    trouble(app.world);
    await save(message);
    expect(held().wan.wanType).toBe("DHCP");
    expect(await app.valueIn("Username")).toBe("maya");
  });

  test.each(["local", "cloud"] as const)(
    "warns of a line that stays dead, and says nothing else: %s sign-in",
    async (signedIn) => {
      const { app, choosePppoe, save } = await start({
        signedIn,
        arrange: ({ router }) => Object.assign(router.modem, { line: "DHCP" }),
      });
      // The connection check of the app's start is over by then.
      await app.wait(20);
      await choosePppoe();
      await save("did not detect an internet connection");
      await app.wait(60);
      await app.sees("did not detect an internet connection");
      await app.seesNo(saved);
    },
  );

  test.each([
    ["cloud", 50, saved],
    ["local", 150, "did not detect an internet connection"],
  ] as const)(
    "goes through where the line needs minutes, and no warning stays: %s sign-in, %i s",
    async (signedIn, wan, outcome) => {
      const { app, choosePppoe, save, held } = await start({ signedIn });
      orders.routerTakes(app.world, { wan });
      await choosePppoe();
      await save(outcome);
      expect(held().wan.wanType).toBe("PPPoE");
      await app.until(() => app.world.router.isOnline, wan);
      await app.wait(16);
      await app.seesNo("did not detect an internet connection");
    },
  );

  test("that kills the line can be undone with the router's password, since no token is accepted then", async () => {
    const { app, choose, choosePppoe, save, held } = await start({
      signedIn: "cloud",
      arrange: ({ router }) => Object.assign(router.modem, { line: "DHCP" }),
    });
    await choosePppoe();
    await save("did not detect an internet connection");
    await app.until("Or login with router password");
    await app.tap("Or login with router password");
    await app.tap(/^Log out$/);
    await app.until("Show Hint");
    await app.type("Router password", app.world.router.account.password);
    await app.tap("Log in");
    await app.until("Continue without internet");
    await app.tap("Continue without internet");
    await app.wait(10);
    await app.open("vantrel_node_internet_settings");
    await choose("Automatic Configuration");
    await save();
    expect(held().wan.wanType).toBe("DHCP");
  });

  test("has nothing to write after a look at bridge mode: the MTU stays", async () => {
    const { app, choose } = await start({
      arrange: ({ router }) => Object.assign(router.settings.wan, { mtu: 1400 }),
    });
    await choose("Bridge Mode");
    await app.sees("Save");
    await choose("Automatic Configuration");
    await app.wait(1);
    expect(app.all(".pageHeader .cancel")).toEqual([]);
    await app.tap("Additional Settings");
    await app.sees("Manual");
  });

  test("asks the router when its answer is lost, and ignores the back key meanwhile", async () => {
    const { app, choosePppoe } = await start();
    await choosePppoe();
    app.world.staging.add("/router/SetWANSettings", { cut: "answer" });
    await app.tap("Save");
    await app.back();
    await app.sees("Saving changes.");
    await app.until(saved);
  });

  test("needs none of the nodes' checks on a single router, and waits for its line", async () => {
    const { app, choosePppoe, held } = await start({ scene: "plainRouter" });
    await choosePppoe();
    await app.tap("Save");
    await app.until(() => held().wan.wanType === "PPPoE", 60);
    orders.internetDown(app.world);
    setTimeout(() => orders.internetUp(app.world), 20_000);
    await app.until(saved, 240);
    await app.seesNo("did not detect an internet connection");
  });

  test("keeps what another phone has changed since the page was opened", async () => {
    const { cloneMac, save, held } = await start();
    const staticSettings = {
      ...{ ipAddress: "198.51.100.24", subnetMask: "255.255.255.0" },
      ...{ gateway: "198.51.100.1", dnsServer1: "198.51.100.1" },
    };
    Object.assign(held().wan, { wanType: "Static", staticSettings });
    await cloneMac();
    await save();
    expect(held()).toMatchObject({
      wan: { wanType: "Static", staticSettings },
      macClone: { isMACAddressCloneEnabled: true },
    });
  });

  test("names the MTU when it does not suit the new type", async () => {
    const { app, choose } = await start({
      arrange: ({ router }) => Object.assign(router.settings.wan, { mtu: 1500 }),
    });
    await choose("L2TP");
    await app.tap("Save");
    await app.sees(/MTU: .*1460/);
  });
});

describe("bridge mode", () => {
  test("turns the filter off first, is known to the app at once, and asks on the way out", async () => {
    const { app, choose, enableBridge, held } = await start({ scene: "safeBrowsingOn" });
    await enableBridge();
    expect(held().lan.dhcpSettings.dnsServer1).toBeUndefined();
    expect(app.sandbox.connectivity.isInBridgeMode()).toBe(true);
    await app.seesNo("Additional Settings");

    await choose("Automatic Configuration");
    await app.tap("Save");
    await app.tap("Disable Bridge Mode");
    await app.until(saved);
    expect(held().wan.wanType).toBe("DHCP");
    expect(app.sandbox.connectivity.isInBridgeMode()).toBe(false);
  });

  test("leaves the owner's DNS servers alone", async () => {
    const { app, enableBridge } = await start({ scene: "ownDnsServers" });
    await enableBridge();
    expect(app.asked()).not.toContain("/router/SetLANSettings");
  });

  test.each(["/router/SetLANSettings", "/router/SetWANSettings"])(
    "changes nothing when %s is refused",
    async (action) => {
      const { app, enableBridge, held } = await start({ scene: "safeBrowsingOn" });
      app.world.staging.add(action, { result: "_ErrorUnexpected" });
      await enableBridge(notSaved);
      expect(held().wan.wanType).toBe("DHCP");
      expect(held().lan.dhcpSettings.dnsServer1).toBe("208.67.222.123");
    },
  );

  test("counts as saved when the phone does not get back to the router", async () => {
    const { app, choose } = await start();
    app.world.router.timing.wifi = 900_000;
    await choose("Bridge Mode");
    await app.tap("Save");
    await app.tap("Enable Bridge Mode");
    await app.until(() => app.texts(".confirmationMsg").includes(saved), 240);
  });

  test("sends an older router to the firmware update", async () => {
    const { app, choose } = await start({ scene: "withoutBridgeMode" });
    await choose("Bridge Mode");
    await app.tap("Save");
    await app.tap("Update Firmware");
    await app.until(() => app.path === "vantrel_router_admin");
    expect(app.asked()).not.toContain("/router/SetWANSettings");
  });

  test("is not offered beside Apple Home, until the router has been removed there", async () => {
    const { app } = await start({
      platform: "iPhone",
      arrange: ({ router }) => Object.assign(router.settings.homekit, { isPaired: true }),
    });
    const locked = () => app.texts(".listBuilder-item:disabled .title");
    await app.tap("Connection Type");
    await app.until("Bridge mode and HomeKit cannot be enabled");
    expect(locked()).toEqual(["Bridge Mode"]);
    const visitAppleHome = async () => {
      app.world.phone.pause();
      await app.wait(20);
      app.world.phone.resume();
      await app.wait(5);
    };
    app.world.staging.add("/homekit/GetHomeKitSettings", { result: "_ErrorUnexpected" });
    await visitAppleHome();
    expect(locked()).toEqual(["Bridge Mode"]);
    app.world.staging.clear();
    app.world.router.settings.homekit.isPaired = false;
    await visitAppleHome();
    expect(locked()).toEqual([]);
  });
});

describe("editing", () => {
  test("works on an older router, which tells less of its settings", async () => {
    const { app } = await start({
      arrange({ router: { services, settings } }) {
        services.switch("/router/Router5", false);
        settings.ipv6 = { isIPv6AutomaticEnabled: true };
        const tpSettings = { server: "192.0.2.9", username: "maya", password: "low-tide-42" };
        settings.wan = { wanType: "PPTP", mtu: 0, tpSettings };
      },
    });
    await app.tap("Additional Settings");
    await app.sees("Obtain IPv4 address automatically (DHCP)");
    await app.sees("Keep Alive (Redial Period: 30 seconds)");
    await app.back();
    await app.tap("Connection Type");
    await app.tap(/^Static IP/);
    await app.sees("Subnet mask");
    expect(app.errors).toEqual([]);
  });

  test("is not held up by the 0 that a router gives for the number not in force", async () => {
    const pppoeSettings = { username: "maya", password: "secret", behavior: "KeepAlive" } as const;
    const { app, save, held } = await start({
      arrange: ({ router }) =>
        Object.assign(router.settings.wan, {
          wanType: "PPPoE",
          pppoeSettings: { ...pppoeSettings, reconnectAfterSeconds: 45, maxIdleMinutes: 0 },
        }),
    });
    await app.tap("Additional Settings");
    await app.type("Service name", "Harbour Net");
    await app.tap("Save");
    await save();
    expect(held().wan.pppoeSettings).toMatchObject({ serviceName: "Harbour Net", reconnectAfterSeconds: 45 });
  });

  test("of a router that keeps the line's password to itself asks for it before a save", async () => {
    const { app, save, held } = await start({
      arrange: ({ router }) =>
        Object.assign(router.settings.wan, { wanType: "PPPoE", pppoeSettings: { username: "maya" } }),
    });
    expect(await app.valueIn("Username")).toBe("maya");
    await app.type("Username", "noah");
    await save("This field can't be empty.");
    expect(held().wan.pppoeSettings).toEqual({ username: "maya" });
    await app.type("Password", "low-tide-42");
    await save();
    expect(held().wan.pppoeSettings).toMatchObject({ username: "noah", password: "low-tide-42" });
  });

  test("offers only the types that pair, and saves the IPv6 type", async () => {
    const { app, save, held } = await start();
    await app.tap("IPv6");
    await app.tap(/^Passthrough/);
    await app.tap("Connection Type");
    await app.until("SELECT ONE");
    expect(app.texts(".connectionTypeView .listBuilder-item:enabled .title")).toEqual([
      "Automatic Configuration - DHCP",
    ]);
    await app.back();
    await save();
    expect(held().ipv6.wanType).toBe("Pass-through");
  });

  test("the back key on the question keeps the edits, and only Discard drops them", async () => {
    const { app, choosePppoe } = await start();
    await choosePppoe();
    await app.back();
    await app.sees("You have unsaved changes");
    await app.back();
    expect(await app.valueIn("Username")).toBe("maya");
    await app.tap("Cancel");
    await app.tap("Discard changes");
    await app.sees("Automatic Configuration - DHCP");
  });

  test("sub-pages hand their changes up, and Cancel takes back only their own", async () => {
    const { app, choose, save, held } = await start();
    await choose("PPTP");
    await app.type("Server IP address", "198.51.100.9");
    await app.type("Username", "maya");
    await app.type("Password", "secret");
    await app.tap("Additional Settings");
    await app.toggle("MAC Address Clone");
    await app.tap("Cancel");

    await app.tap("MTU");
    await app.tap("Manual");
    await app.tap("Save");
    await app.sees("1460");
    await app.type("Size", "1400");
    await app.tap("Save");

    await app.tap("Connection Mode");
    await app.type("Redial period", "1");
    await app.tap("Connect on Demand");
    await app.tap("Close");
    await app.type("Max idle time", "5");
    await app.tap("Save");

    await app.tap("IP Address");
    await app.tap("Specify an IPv4 address");
    await app.tap("Save");
    await app.sees("Specify an IPv4 address");
    await app.type("IP address", "198.51.100.24");
    await app.type("Subnet mask", "255.255.255.0");
    await app.type("Default gateway", "198.51.100.1");
    await app.type("DNS 1", "198.51.100.1");
    await app.tap("Add DNS");
    await app.type("DNS 2", "198.51.100.2");
    await app.tap("Save");

    await app.toggle("MAC Address Clone");
    await app.type("MAC address", "02-AB-CD-00-11-22");
    await app.tap("Save");
    await app.until("Server IP address");
    await save();
    expect(held().macClone).toEqual({ isMACAddressCloneEnabled: true, macAddress: "02:AB:CD:00:11:22" });
    expect(held().wan).toMatchObject({
      mtu: 1400,
      tpSettings: {
        username: "maya",
        behavior: "ConnectOnDemand",
        maxIdleMinutes: 5,
        staticSettings: { dnsServer2: "198.51.100.2" },
      },
    });
  });

  test("from away both pages say where to connect, and are locked", async () => {
    const { app } = await start({ signedIn: "cloud", away: true });
    await app.sees("To make changes to these settings, connect to Harbour Home.");
    expect(app.all("fieldset:disabled .connectionType")).toHaveLength(1);
    await app.tap("Additional Settings");
    await app.until("MAC Address Clone");
    expect(app.all("fieldset:disabled .macClone")).toHaveLength(1);
  });

  test("a phone that is back home is not told to connect any more", async () => {
    const { app, choose } = await start({ signedIn: "cloud" });
    await choose("Static IP");
    orders.phoneLeavesWifi(app.world);
    await app.until("connect to Harbour Home");
    await app.tap("Save");
    expect(app.texts(".herald")).toEqual(["To make changes to these settings, connect to Harbour Home."]);
    orders.phoneJoinsWifi(app.world);
    await app.until(() => app.all("fieldset:disabled").length === 0);
    expect(app.texts(".herald")).toEqual([]);
    await app.sees("Static IP");
  });

  test("what is changed and changed back keeps its values, and leaves nothing to save", async () => {
    const pppoeSettings = {
      username: "maya",
      password: "secret",
      behavior: "KeepAlive",
      reconnectAfterSeconds: 45,
    } as const;
    const { app, choose } = await start({
      arrange: ({ router }) => Object.assign(router.settings.wan, { wanType: "PPPoE", pppoeSettings }),
    });
    await choose("Static IP");
    await choose("PPPoE");
    await app.type("VLAN ID", "35");
    await app.type("VLAN ID", "");
    expect(await app.valueIn("Username")).toBe("maya");
    await app.seesNo("Cancel");
  });

  test("a provider's router has its type locked", async () => {
    const { app } = await start({ scene: "providersRouter" });
    expect(app.all("fieldset:disabled .connectionType")).toHaveLength(1);
  });
});
