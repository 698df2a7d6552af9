/*
 * Chooses where a walk begins: the phone and its sign-in, the first screen, and the scenes that
 * fill the home. All choices come from the walk's dice, so a seed gives the same start again.
 * Adding, removing or reordering a draw or a table row therefore changes what existing seeds lead
 * to.
 */
import type { SceneName } from "../../simulator/scenes";
import type { PlainPath } from "../../src/runtime/screenPaths";
import type { StartOptions } from "../arrange";
import type { Dice } from "./dice";

export interface Start extends StartOptions {
  /** The walk begins where a newcomer meets this screen of setup. */
  setupScreen?: string;
}

/**
 * A local sign-in is never paired with away; only the account is used from outside the home.
 */
const phones: Start[] = [
  { signedIn: "local" },
  { signedIn: "cloud" },
  { signedIn: "cloud", away: true },
  { signedIn: "local", platform: "iPhone" },
  { signedIn: "cloud", platform: "iPhone" },
  { signedIn: "cloud", platform: "iPhone", away: true },
];

/** A screen, and the scenes that give it something to show */
type Place = [screen: PlainPath, ...scenes: SceneName[]];

/**
 * Each row is equally likely, so a screen listed more often is visited more: for a local sign-in
 * the home screen has 3 of 21 rows.
 */
const places: Place[] = [
  ["vantrel_homescreen", "officeOffline"],
  ["vantrel_homescreen", "updateAvailable"],
  ["vantrel_homescreen", "plainRouter"],
  ["vantrel_advanced_settings"],
  ["vantrel_devicelist", "manyInterfaces"],
  ["vantrel_external_storage", "usbDrives"],
  ["vantrel_guest_access"],
  ["vantrel_help"],
  ["vantrel_local_network_settings", "safeBrowsingOn"],
  ["vantrel_mac_filtering"],
  ["vantrel_node_internet_settings"],
  ["vantrel_nodes_speed_test"],
  ["vantrel_parental_controls", "bedtime"],
  ["vantrel_parental_controls", "contentFilter"],
  ["vantrel_port_settings"],
  ["vantrel_prioritization", "videoCalls"],
  ["vantrel_router_admin"],
  ["vantrel_router_admin/advanced"],
  ["vantrel_router_admin/nodes", "meshOfEight"],
  ["vantrel_wireless", "multiLink"],
  ["vantrel_wireless", "triBand", "meshOfEight"],
];

/**
 * Offered only when the phone is signed in with the account.
 */
const placesOfAccount: Place[] = [
  ["vantrel_account", "twoHomes"],
  ["vantrel_monitoring", "motion"],
  ["vantrel_monitoring/settings", "motion"],
  ["vantrel_network_security", "networkSecurity"],
  ["vantrel_notifications"],
];

const signInScenes: SceneName[] = [
  "everyService",
  "codeByBoth",
  "twoHomes",
  "routerOfNobody",
  "recoveryLocked",
];
const setupScreens = ["startSetup", "doneBooting", "signUp", "wifiSettings", "nodeLocation", "successSetup"];

/** Mostly signed in and on a feature's screen; sometimes before the sign-in, or in setup. */
export function startOf(dice: Dice): Start {
  // Before the sign-in an iPhone shows its host's own screens.
  if (dice.chance(0.1)) return { scene: dice.pick(signInScenes), away: dice.chance(0.2) };
  // This draw happens only if the one before has failed, so setup gets 0.9 * 0.15 = 13.5 % of the
  // starts, and 76.5 % remain for the signed-in ones.
  if (dice.chance(0.15)) return { scene: "newHomePluggedIn", setupScreen: dice.pick(setupScreens) };
  const phone = dice.pick(phones);
  const [screen, ...scenes] = dice.pick(
    phone.signedIn === "cloud" ? [...places, ...placesOfAccount] : places,
  );
  // A new array for each start, so the push below leaves the tables unchanged.
  const scene: SceneName[] = ["everyService", ...scenes];
  if (dice.chance(0.3)) scene.push("newNodePluggedIn");
  return { ...phone, scene, screen, isNewPhone: dice.chance(0.2) };
}
