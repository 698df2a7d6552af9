import { type Home, harbourHome } from "../../simulator/home";
import type { World } from "../../simulator/world";
import type { StartOptions } from "../../testing/arrange";

/** Every hostile name holds this tag. As markup it would make an element that the app never draws. */
export const tag = "kbd";

/** Markup, quotes, and then wide letters without a place to break the line */
export const hostile = (name: string, length = 64) => `<${tag}>"'&${name}`.padEnd(length, "W");

export const hostileSsid = hostile("Home", 32);

export function hostileHome(): Home {
  const home = harbourHome();
  home.wifi = { name: hostileSsid, password: hostile("key", 63) };
  home.guestWifi = { name: hostile("Guests", 32), password: hostile("guestKey", 32) };
  home.router.passwordHint = hostile("Hint");
  if (home.owner) home.owner.username = `${"owner".padEnd(60, "w")}@example.com`;
  return home;
}

/** The same start in a home full of hostile names */
export const atHostileHome = (start: StartOptions): StartOptions => ({
  ...start,
  home: hostileHome(),
  arrange(world) {
    start.arrange?.(world);
    renameDevices(world);
  },
});

/** Runs after the scenes, which find devices and nodes by their usual names. */
export function renameDevices({ router: { devices } }: World): void {
  for (const entry of devices.entries) {
    if (entry.friendlyName) entry.friendlyName = hostile(entry.friendlyName);
    for (const property of entry.properties) {
      if (/^userDevice(Name|Location)$/.test(property.name)) property.value = hostile(property.value);
    }
    devices.touch(entry);
  }
}
