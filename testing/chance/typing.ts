import { harbourHome } from "../../simulator/home";
import type { World } from "../../simulator/world";
import { namesOf } from "../screen";
import { newcomer } from "../throughSetup";
import type { Dice } from "./dice";

const { router, owner, wifi, guestWifi } = harbourHome();

/** Typed into fields for secrets only, so that finding one elsewhere proves a leak. */
const newSecrets = ["Chance-secret-41!", 'Quo"ted\\secret-42'];

export const secrets = [
  ...[router.adminPassword, wifi.password, guestWifi.password],
  ...[newcomer.password, newcomer.passphrase, newcomer.adminPassword],
  ...["Chance-secret-41", "secret-42"],
];

const oddTexts = [
  "",
  " ",
  "0",
  "-1",
  "65536",
  "1e3",
  "Ünï 🌊 שלום",
  "<b>\"&'</b>",
  "$& {0} %s",
  "x".repeat(300),
];

/** What a field is likely to accept, by its label. The first row that matches counts. */
const fittingTexts: [label: RegExp, texts: (world: World) => string[]][] = [
  [/hint/i, () => ["The usual one"]],
  [/password|secret|shared key/i, () => [router.adminPassword, ...newSecrets]],
  [/recovery|key/i, () => [router.recoveryKey]],
  [/e-?mail/i, () => [owner?.username ?? "", newcomer.username]],
  [/phone|mobile/i, () => ["2025550143"]],
  [/code|digit/i, (world) => [lastCode(world)]],
  [/\bpin\b/i, () => ["12345670"]],
  [/\bmac\b/i, () => ["02:11:22:33:44:55"]],
  [/mask/i, () => ["255.255.255.0", "255.255.0.0"]],
  [/\bip|dns|gateway|server/i, () => ["192.168.1.50", "192.168.1.1", "198.51.100.24", "60"]],
  [/port|mtu|vlan|time|users|speed|number/i, () => ["20", "100", "1400", "8080"]],
  [/site|url|domain/i, () => ["example.com"]],
  [/(?:)/, () => ["Sea breeze", "Lantern", "12"]],
];

function lastCode({ log }: World): string {
  const mail = log.entries.findLast(({ to }) => to === "mailbox");
  return /\b\d{6}\b/.exec(JSON.stringify(mail?.detail ?? ""))?.[0] ?? "000000";
}

/** Mostly a text that lets the walk go on, sometimes one that the field should refuse. */
export function textFor(field: HTMLInputElement, world: World, dice: Dice): string {
  if (field.type === "range") return dice.pick([field.min, field.max]);
  if (dice.chance(0.25)) return dice.pick(oddTexts);
  const label = `${namesOf(field).join(" ")} ${field.type}`;
  return dice.pick(fittingTexts.find(([pattern]) => pattern.test(label))?.[1](world) ?? oddTexts);
}
