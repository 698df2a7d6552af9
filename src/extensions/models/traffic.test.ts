import { describe, expect, it } from "vitest";
import { ended } from "../../../testing/ended";
import { type SignedInModels, signedInModels } from "../../../testing/signedInModels";
import { create } from "../../runtime/create";

let home: SignedInModels;

describe("prioritization", () => {
  const rule = { macAddress: "A", priority: "High", trafficType: "Video", description: "TV" };

  it("writes everything but the router's limits, from the attributes alone", async () => {
    home = await signedInModels();
    const { qosSettingsModel: qos } = await import("./qos");
    home.settings().qos.deviceRules = [rule];
    await ended(qos.fetch());
    qos.set("isQoSEnabled", true);
    await ended(qos.save());
    expect(home.settings().qos).toMatchObject({
      isQoSEnabled: true,
      deviceRules: [rule],
      maxDeviceRules: 30,
    });
    const sent = home.world.log.entries.find(({ what }) => what === "/qos/SetQoSSettings")?.detail;
    expect(Object.keys(sent as object).filter((name) => name.startsWith("max"))).toEqual([]);
  });

  it("is a switch and a list of addresses on a gaming router", async () => {
    home = await signedInModels();
    home.world.router.services.switch("/gamingprioritization/GamingPrioritization", true);
    home.vrex.cache.clear();
    await ended(home.vrex.send("/core/GetDeviceInfo"));
    const { qosSettingsModel: qos } = await import("./qos");
    home.settings().qos.deviceRules = [rule, { ...rule, macAddress: "B" }];
    home.settings().qos.isQoSEnabled = true;
    await ended(qos.fetch());
    expect(qos.get("isQoSEnabled")).toBe(true);
    expect(qos.get("deviceRules")).toEqual([{ macAddress: "A" }, { macAddress: "B" }]);
    expect(qos.toJSON()).toEqual({ isEnabled: true, macAddresses: ["A", "B"] });
  });
});

describe("port rules", () => {
  const rule = {
    ...{ isEnabled: true, description: "Games", protocol: "Both" as const },
    ...{ internalServerIPAddress: "192.168.1.20", externalPort: 80, internalPort: 8080 },
  };

  it("are texts in a form and numbers on the router, which gets the whole list", async () => {
    home = await signedInModels();
    const { singlePortForwardingRules: rules, singlePortForwardingModel } = await import("./firewall");
    Object.assign(home.settings().singlePorts, { rules: [rule], maxRules: 20 });
    await ended(rules.fetch());
    expect(rules.at(0)?.get("externalPort")).toBe("80");
    expect(rules.defaults).toEqual({ maxRules: 20, maxDescriptionLength: 32 });
    const added = create(singlePortForwardingModel);
    expect(added.isValid()).toBe(false);
    added.set({ description: "Web", internalServerIPAddress: "192.168.1.21" });
    added.set({ externalPort: "443", internalPort: "8443" });
    expect(added.validate()).toBeUndefined();
    rules.add(added);
    await ended(rules.save({ forceSave: true }));
    expect(home.settings().singlePorts.rules).toEqual([
      rule,
      {
        ...{ ...rule, description: "Web", internalServerIPAddress: "192.168.1.21" },
        ...{ externalPort: 443, internalPort: 8443 },
      },
    ]);
    rules.reset();
    await ended(rules.save({ forceSave: true }));
    expect(home.settings().singlePorts.rules).toEqual([]);
  });

  it("end where they begin, or later", async () => {
    home = await signedInModels();
    const { portRangeTriggeringModel } = await import("./firewall");
    const range = create(portRangeTriggeringModel);
    range.set({ firstTriggerPort: "9000", lastTriggerPort: "8999" });
    expect(Object.keys(range.validate() ?? {})).toContain("lastTriggerPort");
    range.set("lastTriggerPort", "9000");
    expect(Object.keys(range.validate() ?? {})).not.toContain("lastTriggerPort");
    expect(range.preValidate("firstTriggerPort", "65536")).not.toBe("");
  });
});
