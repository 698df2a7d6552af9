/*
 * Builds the table of saves around the sign-in and the account: new accounts, forgotten passwords,
 * the router's password, and routers that are added or deleted. Forms that setup has as well are
 * exported as parts without a start, screens or a way there, which each table adds for itself.
 * Whether a save arrived is read from the simulated cloud, the router or the log, and not from the
 * screen.
 */
import { orders } from "../../simulator/orders";
import type { World } from "../../simulator/world";
import { isShown } from "../screen";
import type { App } from "../startApp";
import { newcomer } from "../throughSetup";
import { type Save, type Saves, type Step, showing, toggle, type, until } from "./row";

/**
 * Serves both as the account's password in `signInByEmail` and as the router's in the row that
 * adds a router.
 */
const password = "Harbour-2026!";
/**
 * Has to differ from the password that the router starts with, or `isSaved` would hold before
 * anything was sent.
 */
const newPassword = "Lantern-4471!";
const outOfReach = /not able to communicate with the cloud|cloud is taking too long/;

const open = (path: string) => (app: App) => app.open(path);
const isAtDashboard = (app: App) => app.path === "vantrel_homescreen";
/**
 * The first "Log in" opens the choice of how to sign in, and the last one submits the form. The
 * way therefore has to begin on the first screen of the sign-in.
 */
const signInByEmail: Step[] = [
  ...["Log in", /Use my email address/],
  ...[type("Enter email address", "owner@example.com"), type("Enter password", password), "Log in"],
];

// The forms of the account are in setup too.

export const createsAccount = {
  isBeforeDashboard: true,
  edit: [type("Email Address", newcomer.username), type("Password", newcomer.password)],
  save: ["Create account"],
  sends: /accounts\/u$/,
  // Accounts are kept by e-mail address, so the newcomer's must not be in the cloud at the start.
  isSaved: ({ cloud }) => cloud.accounts.has(newcomer.username),
  fails: outOfReach,
} satisfies Partial<Save>;

/**
 * The only shared part with a `noReadBack`: the request leaves nothing in the cloud that the app
 * could read afterwards.
 */
export const resetsAccountPassword = {
  isBeforeDashboard: true,
  edit: [type("Email Address", "owner@example.com")],
  save: [/^Reset Password$/],
  sends: /passwordresets$/,
  // The e-mail is found by its words in the simulator's log, as the cloud itself holds no trace of
  // it.
  isSaved: ({ log }) => log.entries.some(({ what }) => what === "Choose a new password"),
  shows: showing("owner@example.com"),
  confirms: "we just sent you instructions",
  fails: outOfReach,
  noReadBack: "the cloud keeps no record of its e-mails, and a second one does no harm",
} satisfies Partial<Save>;

/**
 * Leaves `screens` and `reach` to the tables. Both have to create the newcomer's account first,
 * since the number is stored with it.
 */
export const addsPhoneNumber = {
  isBeforeDashboard: true,
  edit: [type("Mobile Phone Number", "2025550143")],
  save: ["Next"],
  sends: /^PUT .*preferences$/,
  // An account that does not exist gives undefined, and so does one without a number. Neither
  // counts as saved.
  isSaved: ({ cloud }) => cloud.accounts.get(newcomer.username)?.preferences.mobile,
  // The field formats what is typed: 2025550143 reads (202) 555-0143. Leaving the form counts too,
  // and the ending fits its path in setup as well as in the sign-in.
  shows: (app) => showing("(202) 555-0143")(app) || !app.path.endsWith("/addPhoneNumber"),
} satisfies Partial<Save>;

/**
 * Two rows use this part and differ in how they get there: one by the recovery key, the other
 * after signing in with a weak password.
 */
const setsRouterPassword = {
  isBeforeDashboard: true,
  edit: [type("Enter new password", newPassword)],
  save: ["Submit"],
  sends: /SetAdminPassword$/,
  isSaved: ({ router }) => router.account.password === newPassword,
  // A successful reset can end on the dashboard, where the field no longer exists.
  shows: (app) => showing(newPassword)(app) || isAtDashboard(app),
  confirms: "Your router password was reset successfully.",
} satisfies Partial<Save>;

const hasNetwork = ({ cloud }: World, name: string) =>
  cloud.networks.some((one) => one.friendlyName === name);

/**
 * The phone number's row repeats the new account's `edit` and `save` as its way, so a change to
 * those steps changes both rows.
 */
export const signInSaves: Saves = {
  "a new account": {
    ...createsAccount,
    screens: ["vantrel_login/signup"],
    reach: [open("vantrel_login/signup")],
    shows: showing(newcomer.password),
    confirms: "Check your email to validate your account.",
  },
  "the new account's phone number": {
    ...addsPhoneNumber,
    screens: ["vantrel_login/addPhoneNumber"],
    reach: [
      ...[open("vantrel_login/signup"), ...createsAccount.edit, ...createsAccount.save],
      ...["Next", until("Add a mobile number")],
    ],
  },
  "the e-mail for a forgotten password": {
    ...resetsAccountPassword,
    screens: ["vantrel_login/forgotPassword"],
    reach: [open("vantrel_login/forgotPassword")],
  },
  "a router password after the recovery key": {
    ...setsRouterPassword,
    screens: ["vantrel_login/createNodePassword"],
    reach: ["Log in", /Use router password/, "Reset password", type("Digit 1", "27183"), "Continue"],
  },
  "a router password in place of a weak one": {
    ...setsRouterPassword,
    start: { arrange: ({ router }) => router.account.change("harbour", undefined) },
    screens: ["vantrel_login/resetRouterPassword"],
    reach: [
      ...["Log in", /Use router password/, type("Enter router password", "harbour")],
      ...["Log in", "create a new one"],
    ],
  },
  "adding a router to the account": {
    isBeforeDashboard: true,
    start: { scene: "routerOfNobody" },
    screens: ["vantrel_login/routerAssociation"],
    reach: [...signInByEmail, "Add to account"],
    edit: [type("Router Password", password)],
    save: ["Add to Account"],
    sends: /SetNetworkOwner$/,
    // The scene starts with a router that no account owns, so finding its network in the cloud
    // proves the write.
    isSaved: (world) => hasNetwork(world, "Harbour Home"),
    // `showing` also compares the values of fields, so it finds a password that the page does not
    // display as text.
    shows: (app) => showing(password)(app) || isAtDashboard(app),
  },
  "deleting a router from the account": {
    start: { signedIn: "cloud", arrange: (world) => orders.accountGetsNetwork(world, { name: "Boathouse" }) },
    screens: ["vantrel_login/networkSelectPage"],
    save: [until("Boathouse"), "Edit", toggle("Boathouse"), "Delete", "Delete"],
    // `arrange` puts this network into the account first. Without that the check would hold from
    // the start and prove nothing.
    isSaved: (world) => !hasNetwork(world, "Boathouse"),
    // The list has no field to read, so the value that shows is the missing name. Choosing the
    // router belongs to `save`, and is done again at each attempt.
    shows: () => !isShown("Boathouse"),
  },
  "closing the account": {
    start: { signedIn: "cloud" },
    screens: ["vantrel_account"],
    save: ["Close Account", "Delete account"],
    sends: /accountdeletion$/,
    // Holds only if the simulated cloud starts with a single account.
    isSaved: ({ cloud }) => cloud.accounts.size === 0,
    // There is no confirming text. Being sent back to the sign-in is the sign that the account is
    // closed.
    shows: (app) => app.path.startsWith("vantrel_login"),
    fails: /has not been closed/,
  },
};
