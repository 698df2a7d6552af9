import { orders } from "../simulator/orders";
import type { Text, User } from "./user";

/** What the newcomer types */
export const newcomer = {
  username: "skipper@example.com",
  password: "Fair-winds-2027!",
  ssid: "Anchor & <Chain>",
  passphrase: "eight-bells-1805",
  adminPassword: "Bosun-whistle-7!",
};

/** What is done on a screen: the buttons to tap one after the other, or anything else */
export type Answer = Text | readonly Text[] | ((user: User) => Promise<void>);

export async function answer(user: User, how: Answer): Promise<void> {
  if (typeof how === "function") return how(user);
  for (const name of [how].flat()) await user.tap(name);
}

export const form = (fields: Record<string, string>, button: string) => async (user: User) => {
  for (const [label, text] of Object.entries(fields)) await user.type(label, text);
  await user.tap(button);
};

/** Joins the node's Wi-Fi while the five pages are read. */
export async function joinSetupWifi(user: User, node = 1): Promise<void> {
  await user.until("Look under your node");
  orders.phoneJoinsSetupWifi(user.world, { node });
  for (const button of ["Next", "Next", "Next", "Next", "Okay, try it now"]) {
    // All pages have the same button, and a second tap at once is dropped.
    await user.wait(1);
    await user.tap(button);
  }
}

async function joinNewWifi(user: User): Promise<void> {
  const { phone, newNodes } = user.world;
  phone.joinAsUser(newNodes[0]?.router.networkName ?? "");
  await user.wait(3);
  await user.tap("Next");
}

/** What the newcomer does, by the screen's name */
export const usualAnswers = {
  vantrel_login: /Launch setup/,
  startSetup: /^Nimbra and Mesh Routers/,
  resumeSetup: "Complete setup",
  grantPermissions: "Next",
  termsAndConditions: "Agree",
  plugNode: "Next",
  connectModem: "It's connected",
  moreNodes: "Next",
  doneBooting: "Node light is solid",
  checkCloudFail: "Show me how",
  cloudUnavailable: "Show me how",
  tmpWifiSetup: joinSetupWifi,
  signUp: form({ "Email Address": newcomer.username, Password: newcomer.password }, "Create account"),
  addPhoneNumber: "Skip",
  login: form({ "Email Address": "owner@example.com", Password: "Harbour-2026!" }, "Log in"),
  routerPassword: form({ "Router Password": newcomer.adminPassword }, "Next"),
  askToReplace: "Next",
  wifiSettings: form({ "Wi-Fi Name": newcomer.ssid, "Wi-Fi Password": newcomer.passphrase }, "Next"),
  connectToNewWifi: joinNewWifi,
  // A name that is taken is offered with a number, so the second node becomes the office.
  nodeLocation: [/^(Living Room|Office)$/, "Next"],
  addNode: "That's it for Now",
  placementTip: "Next",
  successSetup: /^(Next|I'll add later)$/,
  moveNodesBack: "Finish",
  disconnectOld: "Next",
  customizePowerTable: "Don't Customize",
  diagnostics: "Next",
  personalize: "Go to dashboard",
} satisfies Record<string, Answer>;

/** A new mesh of two with a new account: a text on each screen, and its name unless it moves on by itself */
const straightRoad: readonly (readonly [text: string, screen?: keyof typeof usualAnswers])[] = [
  ["Have a new Vantrel product?", "vantrel_login"],
  ["What are you setting up?", "startSetup"],
  ["Allow Location Access", "grantPermissions"],
  ["Terms and Conditions", "termsAndConditions"],
  ["Plug in the router near your modem", "plugNode"],
  ["Connect the router to your modem", "connectModem"],
  ["Plug additional nodes into power", "moreNodes"],
  ["Make sure everything has finished starting up", "doneBooting"],
  ["Getting connected..."],
  ["Have an account?", "signUp"],
  ["Add a mobile number", "addPhoneNumber"],
  ["Linking to your account..."],
  ["Name your Wi-Fi", "wifiSettings"],
  [`${newcomer.ssid} created`],
  ["Where is this node?", "nodeLocation"],
  ["Adding your child nodes"],
  ["Living Room 2", "nodeLocation"],
  ["Add more nodes", "successSetup"],
  ["Go ahead and move your child nodes", "moveNodesBack"],
  ["Customize your transmit region?", "customizePowerTable"],
  ["Help us help you", "diagnostics"],
  [`${newcomer.ssid} is ready`, "personalize"],
];

interface Stretch {
  /** The texts of the first screen to answer, and of the screen at which to stop */
  from?: string;
  to?: string;
  /** Runs on each screen before it is answered. */
  onEach?(text: string): Promise<void>;
}

function indexOf(start: string): number {
  const index = straightRoad.findIndex(([text]) => text.includes(start));
  if (index < 0) throw new Error(`no screen of the straight road says "${start}"`);
  return index;
}

/** Goes along the straight road, in process or in a browser, and fails when a screen is out of turn. */
export async function goThroughSetup(user: User, { from, to, onEach }: Stretch = {}): Promise<void> {
  const last = to === undefined ? undefined : straightRoad[indexOf(to)];
  for (const stop of straightRoad.slice(from === undefined ? 0 : indexOf(from))) {
    const [text, screen] = stop;
    await user.until(text, 600);
    if (stop === last) return;
    await onEach?.(text);
    if (screen) await answer(user, usualAnswers[screen]);
  }
}
