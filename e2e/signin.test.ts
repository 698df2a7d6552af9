/*
 * Signs in by every way tested here, the account and the router's password, along with codes,
 * resets, lock-outs and routers that belong to somebody else. Before each test a new owner starts
 * the app, and the test then reshapes that owner's world through scenes and orders ahead of the
 * step that meets the change. The open helpers lead from the landing screen to a form and the
 * sign-in helpers fill it, so they run in that order. Results are read from the screen and also
 * from the world's log, cloud, routers and stored secrets.
 */
import { beforeEach, expect, test } from "vitest";
import { orders } from "../simulator/orders";
import { scenes } from "../simulator/scenes";
import { type Person, person } from "./person";

const account = { email: "owner@example.com", password: "Harbour-2026!" };
const routerPassword = "Harbour-2026!";

let owner: Person;

beforeEach(async () => {
  owner = await person();
});

/**
 * "Log in" is the label on the landing screen as well as on the form's button. This helper taps
 * the first and signInByEmail the second, so neither can stand in for the other.
 */
async function openEmail() {
  await owner.tap("Log in");
  await owner.tap(/Use my email address/);
}

/**
 * The default is the whole account. A caller that changes one field has to spread account first,
 * or the other field would be undefined.
 */
async function signInByEmail({ email, password } = account) {
  await owner.type("Enter email address", email);
  await owner.type("Enter password", password);
  await owner.tap("Log in");
}

async function openRouterPassword() {
  await owner.tap("Log in");
  await owner.tap(/Use router password/);
}

async function signInByRouterPassword(password = routerPassword) {
  await owner.type("Enter router password", password);
  await owner.tap("Log in");
}

/** Mails and text messages stand in the home's log. */
const lastCode = (): string => {
  // The search runs from the end, so after a resend it finds the newest code. If nothing was sent
  // the result is an empty string, and the journey then fails at the form rather than here.
  const message = owner.world.log.entries.findLast(({ to }) => to === "mailbox");
  return (message?.detail as { code: string } | undefined)?.code ?? "";
};

const seesDashboard = () => owner.until(/Harbour Home/);

/** Everything that the page or the phone keeps between two starts */
const kept = async () => {
  const stores = await owner.page.evaluate(() =>
    JSON.stringify([{ ...localStorage }, { ...sessionStorage }]),
  );
  // The secrets are spread into pairs first, because JSON.stringify writes a Map as {} and a
  // leftover secret would go unseen.
  return stores + JSON.stringify([...owner.world.phone.secrets]);
};

test("whoever listens to the app goes on at the title of a screen that has opened under a wait", async () => {
  scenes.twoHomes(owner.world);
  orders.phoneLeavesWifi(owner.world);
  const list = "GET /device-service/rest/accounts/self/networks";
  // The list of networks is held back by 3000 each time it is asked for, so the screen opens while
  // the wait is still on. The focus must land on the title all the same, where a screen reader
  // goes on reading.
  owner.world.staging.add(list, { delay: 3000, times: "always" });
  await openEmail();
  await signInByEmail();
  await owner.sees("Offline Routers (1)");
  await owner.poll(() => owner.page.evaluate(() => document.activeElement?.textContent)).toBe("Routers");
});

test("the first start leads in by the router's password, and the next one asks nothing", async () => {
  await owner.sees("Already using a Vantrel product?");
  await owner.checkAccess();
  await openRouterPassword();
  await owner.tap("Show Hint");
  await owner.sees("Where the boat lies, and the year");
  await owner.checkAccess();
  await signInByRouterPassword();
  await seesDashboard();

  // Nothing is typed after the restart, so reaching the dashboard shows that the stored sign-in is
  // enough.
  await owner.restart();
  await seesDashboard();
  expect(owner.errors).toEqual([]);
});

test("the account opens the router at home; after the log-out nothing of it is left", async () => {
  await openEmail();
  await owner.tap("Log in");
  await owner.sees("This field can't be empty.");
  await owner.checkAccess();
  await signInByEmail({ ...account, password: "Lighthouse-1!" });
  await owner.sees(/combination is incorrect/);
  await owner.checkAccess();
  await signInByEmail();
  await seesDashboard();
  // The restart before the log-out shows that the sign-in was really kept. Otherwise the check for
  // leftovers below could pass because nothing had ever been stored.
  await owner.restart();
  await seesDashboard();

  await owner.tap("Menu");
  await owner.tap("My Account");
  await owner.tap("Log Out");
  await owner.sees("Already using a Vantrel product?");
  // The secrets are searched as plain substrings across both browser stores and the phone's own,
  // so one that is nested in another stored value is found too.
  const rest = await kept();
  for (const secret of [account.password, "access-", "refresh-", "GetDeviceInfo"])
    expect(rest).not.toContain(secret);
});

test("away from home the account shows its networks, and opens the one that is chosen", async () => {
  scenes.twoHomes(owner.world);
  orders.phoneLeavesWifi(owner.world);
  await openEmail();
  await signInByEmail();
  await owner.sees("Offline Routers (1)");
  await owner.checkAccess();

  await owner.tap("Edit");
  await owner.toggle("Summer House");
  await owner.tap("Delete");
  await owner.sees("This router will be permanently deleted from your account.");
  // The first Delete asks and this second one confirms, so the warning has to be seen between
  // them.
  await owner.tap("Delete");
  await owner.poll(() => owner.page.getByText("Offline Routers").count()).toBe(0);
  expect(owner.world.cloud.networks.map(({ friendlyName }) => friendlyName)).toEqual(["Harbour Home"]);

  await owner.tap(/Harbour Home/);
  await owner.sees("Dashboard");
  // The phone is away from the home's Wi-Fi, so the dashboard has to be filled by requests that
  // the log holds under this path.
  expect(owner.world.log.count("POST /VREX/")).toBeGreaterThan(0);
});

test("an account with a code: a wrong one, a new one, and a phone that is remembered", async () => {
  scenes.codeByBoth(owner.world);
  await openEmail();
  await signInByEmail();
  // The failure has to be in place before Next asks for the code. After Cancel the same path is
  // walked again and must succeed, so the answer may not outlast the first try.
  orders.answer(owner.world, { action: "POST /authorization-service/oauth/challenge", result: "UNKNOWN" });
  await owner.tap("Next");
  await owner.sees("There was an unexpected error while sending your code. Please try again.");
  await owner.tap("Cancel");
  await signInByEmail();
  await owner.tap("Next");
  await owner.type("One-time verification code", "12345");
  await owner.tap("Continue");
  await owner.sees("The code you entered is incorrect. Please try again.");
  await owner.checkAccess();

  await owner.tap("Resend verification code");
  await owner.tap("Resend Code");
  await owner.sees("Your code has been resent.");
  await owner.tap("Close");
  // The code is read only after the notice of the resend. Read any earlier, it could be the
  // previous one, since lastCode takes whatever was sent last at that moment.
  await owner.type("One-time verification code", lastCode());
  await owner.toggle("Remember this device for 30 days");
  await owner.tap("Continue");
  await seesDashboard();

  // No code is typed after this restart. The dashboard can only come up if the remembered phone is
  // not asked for one again.
  await owner.restart();
  await seesDashboard();
});

test("of two routers on the network one is chosen", async () => {
  scenes.secondRouter(owner.world);
  await openRouterPassword();
  await owner.sees("Routers");
  await owner.checkAccess();
  await owner.tap(/192\.168\.7\.1/);
  // The second router has a password of its own, so this sign-in also shows that the request went
  // to the router that was chosen.
  await signInByRouterPassword("Lighthouse-1874!");
  await owner.sees(/Lighthouse/);
});

test("without a router on the network the app tells how to join one, and finds it then", async () => {
  orders.phoneJoinsWifi(owner.world, { name: "Quayside Café" });
  await openRouterPassword();
  await owner.sees("Connect to your router's Wi-Fi");
  await owner.checkAccess();
  await owner.tap("Router Tips.");
  await owner.sees("Make sure your router is powered on.");
  await owner.tap("Close");

  // The network changes first and the search follows. Try Again has to look anew instead of
  // repeating the earlier result.
  orders.phoneJoinsWifi(owner.world, { name: "Harbour Home" });
  await owner.tap("Try Again");
  await signInByRouterPassword();
  await seesDashboard();
});

test("a router that no account owns joins the one that is signed in", async () => {
  scenes.routerOfNobody(owner.world);
  await openEmail();
  await signInByEmail();
  await owner.sees("Add Harbour Home to your account?");
  await owner.checkAccess();
  await owner.tap("Add to account");
  await owner.type("Router Password", routerPassword);
  await owner.tap("Add to Account");
  await seesDashboard();
  // The match covers the whole list, so the router must have been added exactly once.
  expect(owner.world.cloud.networks).toMatchObject([{ friendlyName: "Harbour Home" }]);
});

test("whoever has forgotten the password of such a router joins it with the recovery key", async () => {
  scenes.routerOfNobody(owner.world);
  await openEmail();
  await signInByEmail();
  await owner.tap("Add to account");
  await owner.tap("Reset password");
  // The key is typed at the keyboard and not into a named field, so a digit must have the focus
  // first or the keys would go nowhere.
  await owner.sees(owner.page.locator(".digit:focus"));
  await owner.page.keyboard.type("11111");
  await owner.sees(/That key didn't work/);
  // The second key is typed without a tap in between. After a refusal the app therefore has to
  // empty the digits and put the focus back on them.
  await owner.page.keyboard.type("27183");
  await owner.type("Enter new password", "New-Harbour-2026!");
  await owner.tap("Submit");
  await seesDashboard();
  expect(owner.world.cloud.networks).toMatchObject([{ friendlyName: "Harbour Home" }]);
});

/** Signed in to the account at home, then started anew on the Wi-Fi of a router that belongs to nobody */
async function beginAssociationNextDoor() {
  await openEmail();
  await signInByEmail();
  await seesDashboard();
  await restartNextDoor();
  await owner.tap("Add to account");
  await owner.tap("Show Hint");
  await owner.sees("The tower, and when it was built");
}

async function restartNextDoor() {
  // The address is taken before the page goes blank, since url() would give about:blank
  // afterwards. While the page is blank the app is not running, so it meets the new router and
  // Wi-Fi only at its next start and never sees the change itself.
  const url = owner.page.url();
  await owner.page.goto("about:blank");
  scenes.neighbour(owner.world);
  orders.phoneJoinsWifi(owner.world, { name: "Lighthouse" });
  await owner.page.goto(url);
}

/**
 * A missing entry reads as an empty object, so a test can poll a field before anything is stored.
 */
const storedSignIn = () => JSON.parse(owner.world.phone.secrets.get("usercredentials") ?? "{}");

test("whoever does not add a neighbour's router after all stays with their own", async () => {
  await beginAssociationNextDoor();
  await owner.tap("Back");
  await owner.tap("Don't add");
  await seesDashboard();
  // Declining must leave the stored sign-in as it was: still by the account, and still with the
  // serial number of their own router.
  expect(storedSignIn()).toMatchObject({ loginType: "cloud", serialNumber: "47A1C0003001" });
});

test("the recovery key of a router that is to join goes to that router, not to the account's", async () => {
  await beginAssociationNextDoor();
  await owner.tap("Reset password");
  await owner.sees(owner.page.locator(".digit:focus"));
  await owner.page.keyboard.type("31415");
  await owner.type("Enter new password", "New-Lighthouse-2026!");
  await owner.tap("Submit");
  // The stored serial number has to turn to the neighbour's router first. Only then is the change
  // of password finished and the comparison below meaningful.
  await owner.until(() => storedSignIn().serialNumber === "47A1C0009001", 20);
  const passwords = owner.world.routers.map(({ account }) => account.password);
  // Both routers are compared in order. The first must keep its password, so a recovery key or new
  // password that reached the account's own router would show here.
  expect(passwords).toEqual([routerPassword, "New-Lighthouse-2026!"]);
});

test("a refused router password is neither offered nor sent to the next router", async () => {
  await openRouterPassword();
  await signInByRouterPassword();
  await seesDashboard();
  // The password changes behind the app's back, so the reload offers the old one and has it
  // refused. That refusal is what the next router must not inherit.
  owner.world.router.account.change("Changed-Elsewhere-1!", undefined);
  await owner.page.reload();
  await owner.sees("You previously entered an incorrect password.");
  // The simulated home watches for the passwords that its routers have now.
  owner.world.router.account.change(routerPassword, undefined);

  await restartNextDoor();
  await owner.tap("Log in");
  await owner.tap("Show Hint");
  await owner.sees("The tower, and when it was built");
  // The hint above shows that the form belongs to the neighbour's router. The field must be empty
  // there, without the password that was refused next door.
  expect(await owner.valueIn("Enter router password")).toBe("");
});

test("a router password from before today's rules is replaced on the way in", async () => {
  const { account: admin } = owner.world.router;
  // The old password is set on the router directly, because the app's own forms would hold it to
  // today's rules.
  admin.change("harbour", undefined);
  await openRouterPassword();
  await signInByRouterPassword("harbour");
  await owner.tap("create a new one");
  await owner.type("Enter new password", "New-Harbour-2026!");
  await owner.tap("Submit");
  await owner.sees("Your router password was reset successfully.");
  expect(admin.password).toBe("New-Harbour-2026!");
});

test("wrong router passwords count down and lock, and the recovery key opens the router again", async () => {
  const { account: admin } = owner.world.router;
  await openRouterPassword();
  await signInByRouterPassword("wrong");
  await owner.sees("Incorrect password.");
  await owner.until(/Try again in: 0:0/);
  await owner.sees("Remaining attempts: 4");
  // These failures are entered on the router's account itself and count like those from the form.
  // The countdown moves on without three more rounds of typing and waiting.
  for (let attempt = 0; attempt < 3; attempt++) admin.fail();
  await signInByRouterPassword("wrong again");
  await owner.sees(
    "You previously entered an incorrect password. Access will be locked to protect you if the next attempt is incorrect.",
  );
  await owner.checkAccess();
  await owner.skip(61);
  // This failure also goes around the form, so the app learns of the lock only through the answer
  // to its own next attempt.
  admin.fail();
  await signInByRouterPassword("and again");
  await owner.sees("Access locked. Too many failed attempts to log in.");
  await owner.tap("How to regain access");
  await owner.poll(() => owner.world.phone.browser).toContain("articleNum=48376");
  // The help article covers the app, so the phone's browser is closed before the journey goes on
  // underneath.
  orders.phoneClosesBrowser(owner.world);

  await owner.tap("Reset Password");
  await owner.sees(owner.page.locator(".digit:focus"));
  await owner.page.keyboard.type("11111");
  await owner.sees(/That key didn't work. Check it and try again. Tries remaining: 4/);
  await owner.checkAccess();
  await owner.page.keyboard.type("27183");
  await owner.sees("The account holder will be notified if this router password is changed");
  await owner.checkAccess();
  await owner.tap("Continue");
  await owner.type("Enter new password", "New-Harbour-2026!");
  await owner.checkAccess();
  await owner.tap("Submit");
  await seesDashboard();
  expect(admin.password).toBe("New-Harbour-2026!");
});

test("a password that was changed elsewhere is asked for at the next start, and the old one is not sent again", async () => {
  await openRouterPassword();
  await signInByRouterPassword();
  await seesDashboard();
  owner.world.router.account.change("Changed-2026!", "It has changed");
  // The log is cleared after the change and before the restart, so the count below holds only what
  // the new start sends.
  owner.world.log.clear();
  await owner.restart();
  await owner.until(/incorrect password/i);
  expect(await owner.valueIn("Enter router password")).toBe("");
  // One check is right: the app has to try the stored password to learn that it is old. A second
  // would mean that it was sent again and used up another attempt.
  expect(owner.world.log.count("/core/CheckAdminPassword")).toBe(1);
  // The router takes no password for a few seconds after a wrong one.
  await owner.wait(5);
  await owner.seesNo(/Try again in/);
  await signInByRouterPassword("Changed-2026!");
  await seesDashboard();
});

// Both ways share one test, and the table supplies how to sign in, what changes and which message
// follows. Its entries are functions because the table is built before beforeEach has made an
// owner.
test.each([
  {
    way: "account",
    signIn: async () => {
      await openEmail();
      await signInByEmail();
    },
    change: () => orders.accountGetsPassword(owner.world, { password: "Changed-2026!" }),
    told: /combination is incorrect/,
  },
  {
    way: "router",
    signIn: async () => {
      await openRouterPassword();
      await signInByRouterPassword();
    },
    change: () => owner.world.router.account.change("Changed-2026!", undefined),
    told: "Sorry that's the incorrect password.",
  },
])("the password of the $way is changed elsewhere while the app sleeps", async ({ signIn, change, told }) => {
  const { world } = owner;
  await signIn();
  await seesDashboard();
  // The order matters: the phone pauses, then the password changes, then the log is emptied. That
  // way the app cannot notice the change while awake, and the log holds only what it sends from
  // then on.
  orders.phonePauses(world);
  change();
  world.log.clear();
  await owner.skip(3600);
  orders.phoneResumes(world);
  await owner.until(told);
  // An entry without detail is read as an empty string, because JSON.stringify gives undefined for
  // undefined and includes would throw. Zero or one password may have been sent; two would mean
  // that the old one was repeated.
  const sent = world.log.entries.filter(({ detail }) => JSON.stringify(detail ?? "").includes('"password"'));
  expect(sent.length).toBeLessThan(2);
});

test("a new account is made, and its address can ask for a new password", async () => {
  await owner.tap("Log in");
  await owner.tap("Create an Email Login");
  await owner.type("Enter email address", account.email);
  await owner.type("Enter password", account.password);
  await owner.tap("Create Account");
  await owner.sees("You already have an account.");
  await owner.checkAccess();

  // Only the address is typed again. The password has to survive the refusal in the form, or the
  // second try could not go through.
  await owner.type("Enter email address", "guest@example.com");
  await owner.tap("Create Account");
  await owner.sees(/Check your email to validate your account/);
  expect(owner.world.cloud.accounts.has("guest@example.com")).toBe(true);
  await owner.tap("Next");
  await owner.type("Mobile Phone Number", "2025550143");
  await owner.tap("Next");
  await owner.until("You haven't added a router or mesh WiFi system to your account.");
  // The fallback lets a missing account fail at the comparison with a readable difference instead
  // of throwing here.
  const { mobile } = owner.world.cloud.accounts.get("guest@example.com")?.preferences ?? {};
  // The country code is never typed. It has to be kept apart from the number, which is stored just
  // as it was entered.
  expect(mobile).toEqual({ countryCode: "+1", phoneNumber: "2025550143" });
});
