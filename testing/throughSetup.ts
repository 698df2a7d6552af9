import type { Text, User } from "./user";

/** What the newcomer types */
export const newcomer = {
  username: "skipper@example.com",
  password: "Fair-winds-2027!",
  ssid: "Anchor & <Chain>",
  passphrase: "eight-bells-1805",
};

/** A screen of setup, by a text on it, and what is done there */
type Stop = readonly [text: string, act?: (user: User) => Promise<void>];

const tap = (name: Text) => (user: User) => user.tap(name);

const name = (room: string) => async (user: User) => {
  await user.tap(room);
  await user.tap("Next");
};

/** A new mesh of two with a new account, from the first screen to the last */
const straightRoad: readonly Stop[] = [
  ["Have a new Vantrel product?", tap(/Launch setup/)],
  ["What are you setting up?", tap(/^Nimbra and Mesh Routers/)],
  ["Allow Location Access", tap("Next")],
  ["Terms and Conditions", tap("Agree")],
  ["Plug in the router near your modem", tap("Next")],
  ["Connect the router to your modem", tap("It's connected")],
  ["Plug additional nodes into power", tap("Next")],
  ["Make sure everything has finished starting up", tap("Node light is solid")],
  ["Getting connected..."],
  [
    "Have an account?",
    async (user) => {
      await user.type("Email Address", newcomer.username);
      await user.type("Password", newcomer.password);
      await user.tap("Create account");
    },
  ],
  ["Add a mobile number", tap("Skip")],
  ["Linking to your account..."],
  [
    "Name your Wi-Fi",
    async (user) => {
      await user.type("Wi-Fi Name", newcomer.ssid);
      await user.type("Wi-Fi Password", newcomer.passphrase);
      await user.tap("Next");
    },
  ],
  [`${newcomer.ssid} created`],
  ["Where is this node?", name("Living Room")],
  ["Adding your child nodes"],
  ["Living Room 2", name("Office")],
  ["Add more nodes", tap("Next")],
  ["Go ahead and move your child nodes", tap("Finish")],
  ["Customize your transmit region?", tap("Don't Customize")],
  ["Help us help you", tap("Next")],
  [`${newcomer.ssid} is ready`, tap("Go to dashboard")],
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

/** Taps through the real screens of setup, in process or in a browser. */
export async function goThroughSetup(user: User, { from, to, onEach }: Stretch = {}): Promise<void> {
  const last = to === undefined ? undefined : straightRoad[indexOf(to)];
  for (const stop of straightRoad.slice(from === undefined ? 0 : indexOf(from))) {
    const [text, act] = stop;
    await user.until(text, 600);
    if (stop === last) return;
    await onEach?.(text);
    await act?.(user);
  }
}
