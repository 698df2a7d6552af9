import type { Home } from "../simulator/home";
import { iPhone } from "../simulator/phone/phone";
import { playScenes, type SceneName } from "../simulator/scenes";
import { World } from "../simulator/world";
import type { UserCredentials } from "../src/extensions/connectivity/credentials";

/** How a test finds the home and the phone, in process and in a browser. */
export interface StartOptions {
  /** Harbour Home by default */
  home?: Home;
  /** A world that the test has made itself, in place of `home` */
  world?: World;
  scene?: SceneName | SceneName[];
  /** Runs after the scene, before the app starts. */
  arrange?(world: World): void;
  /** Signed in with the router's password or with the owner's account; the test begins on the live dashboard. */
  signedIn?: "local" | "cloud";
  /** In place of `signedIn`: what an earlier run has stored, whether or not it still signs in */
  credentials?: UserCredentials;
  /** The phone is on mobile data. */
  away?: boolean;
  platform?: "Android" | "iPhone";
  /** The app's language, such as "de-DE", whatever the phone's is */
  language?: string;
  /** The view path on which the test begins, alone or with its options */
  screen?: string | [path: string, options: object];
  /** The test begins without waiting for the first screen: for tests of the start itself. */
  atOnce?: boolean;
  /** Nobody has touched the phone yet, so the app may go on to the sign-in by itself. */
  isIdle?: boolean;
  /** In process only: each piece of the app's code takes a second to load. */
  hasSlowPhone?: boolean;
  /** The owner has not answered the question about notifications on this phone yet, so the dashboard asks it. */
  isNewPhone?: boolean;
}

export function arrangeWorld(options: StartOptions): World {
  const { home, world = new World(home), scene, arrange, signedIn, away, platform } = options;
  const { phone } = world;
  if (platform === "iPhone") phone.device = iPhone;
  // Read first: a scene may change the password behind the phone's back.
  const credentials = signedIn ? credentialsOf(world, signedIn) : options.credentials;
  playScenes(world, scene);
  if (away) phone.leave();
  arrange?.(world);
  if (!options.isNewPhone) declineNotifications(world);

  if (credentials && phone.hasHost) phone.host.credentials = credentials;
  else if (credentials) phone.secrets.set("usercredentials", JSON.stringify(credentials));
  return world;
}

/** Answers for every account and network, also those that the test makes later. */
function declineNotifications({ phone: { secrets } }: World): void {
  const answer = JSON.stringify({ optinShown: true, optedForNotifications: false });
  const get = secrets.get.bind(secrets);
  secrets.get = (key) => get(key) ?? (key.startsWith("optin-") ? answer : undefined);
}

/** What earlier runs have left in the web view's local storage */
export const storedBefore = ({ signedIn, language }: StartOptions): { name: string; value: string }[] => [
  ...(signedIn ? [{ name: "lastLoginType", value: signedIn }] : []),
  ...(language ? [{ name: "debugLanguage", value: language }] : []),
];

/** What is on the page when a test can begin */
export function firstScreen({ signedIn }: StartOptions, { phone }: World): string {
  if (!signedIn) return "#startWidget:not(.out) .page";
  // The iPhone's host reads the router for the dashboard, so the web view's never goes live.
  return phone.hasHost ? `.${signedIn}-login .homescreen` : ".homescreen.live";
}

function credentialsOf({ router, cloud }: World, loginType: "local" | "cloud"): UserCredentials {
  const { serialNumber } = router.node;
  if (loginType === "local") return { loginType, serialNumber, adminPassword: router.account.password };
  const network = cloud.networks.find(({ networkId }) => networkId === router.networkId);
  if (!network) throw new Error("no account owns this home");
  const { username, password } = network.owner;
  return { loginType, serialNumber, networkId: network.networkId, username, password };
}
