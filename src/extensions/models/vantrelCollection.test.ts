/*
 * Exercises collections against a simulated router: tests change its state through
 * `home.settings()`, then read or save through the shared models and compare both sides. The
 * router holds ports as numbers while members hold them as strings, so a round trip also covers
 * the conversion. `beforeEach` signs in anew and puts two rules on the router before a test reads
 * them.
 */
import { beforeEach, expect, it, vi } from "vitest";
import { ended } from "../../../testing/ended";
import { type SignedInModels, signedInModels } from "../../../testing/signedInModels";

const rule = (description: string, port: number) => ({
  isEnabled: true,
  description,
  protocol: "TCP" as const,
  internalServerIPAddress: "192.168.1.20",
  externalPort: port,
  internalPort: port,
});

let home: SignedInModels;
beforeEach(async () => {
  home = await signedInModels();
  home.settings().singlePorts.rules = [rule("Web", 80), rule("Mail", 25)];
});

const rules = () => home.sandbox.sharedModels.firewall!.singlePortForwardingRules;
const onRouter = () => home.settings().singlePorts.rules.map(({ description }) => description);

it("a read gives the members, and what stands beside the list", async () => {
  await ended(rules().fetch());
  expect(rules().at(0)?.get("externalPort")).toBe("80");
  expect(rules().defaults.maxRules).toBe(50);
  rules().remove(rules().at(0)!);
  await ended(rules().save({ forceSave: true }));
  expect(home.settings().singlePorts.rules).toEqual([rule("Mail", 25)]);
});

// The second read matches records by id, not position, and reuses the record object of an
// unchanged one, which leads back to its member.
it("a member stays the same while others go", async () => {
  const { getNetworkConnectionsCollection: connections } = home.sandbox.sharedModels.networkConnections!;
  await ended(connections.fetch());
  const { length } = connections;
  const last = connections.at(-1);
  home.world.router.devices.setPresent("Leo's tablet", false);
  connections.deleteCache();
  await ended(connections.fetch());
  expect(connections.length).toBe(length - 1);
  expect(connections.at(-1)).toBe(last);
});

// Nothing counts as known before the first read, so both router rules pass for additions made
// elsewhere and are kept.
it("a save of a list that was never read adds to the router's, and deletes nothing", async () => {
  rules().add({ ...rule("Games", 3074), externalPort: "3074", internalPort: "3074" });
  await ended(rules().save({ forceSave: true }));
  expect(onRouter()).toEqual(["Web", "Mail", "Games"]);
});

// The failure clears the mark that the list was read, so the repeat reads first and merges. With
// [Web, Mail] known and [Mail, Games] wanted, a lost request finds Web again and drops it, then
// adds Games; a lost answer finds [Mail, Games] and adds no second Games.
it.each(["request", "answer"] as const)("a save whose %s got lost can be repeated", async (cut) => {
  await ended(rules().fetch());
  rules().add({ ...rule("Games", 3074), externalPort: "3074", internalPort: "3074" });
  rules().remove(rules().at(0)!);
  home.world.staging.add("/firewall/SetSinglePortForwardingRules", { cut, times: 9 });
  await expect(ended(rules().save({ forceSave: true }))).rejects.toMatchObject({ kind: "lost" });
  home.world.staging.clear();
  await ended(rules().save({ forceSave: true }));
  expect(onRouter()).toEqual(["Mail", "Games"]);
});

it("a refused save says so and keeps the list", async () => {
  await ended(rules().fetch());
  rules().at(1)?.set("externalPort", "80");
  await expect(ended(rules().save({ forceSave: true }))).rejects.toMatchObject({ kind: "refused" });
  expect(rules().at(1)?.get("externalPort")).toBe("80");
  expect(onRouter()).toEqual(["Web", "Mail"]);
});

it("radios are updated in place", async () => {
  const { radioCollection } = home.sandbox.sharedModels.wireless!;
  await ended(radioCollection.fetch());
  const radio = radioCollection.get("RADIO_5GHz");
  const changes = vi.fn();
  radioCollection.on("change", changes);
  home.settings().radios.radios[1]!.settings.channel = 44;
  radioCollection.deleteCache();
  await ended(radioCollection.fetch());
  // The new record is loaded into the existing member, so references and listeners held on it stay
  // valid.
  expect(radioCollection.get("RADIO_5GHz")).toBe(radio);
  expect(radio?.get("settings.channel")).toBe("44");
  expect(changes).toHaveBeenCalledTimes(1);
});
