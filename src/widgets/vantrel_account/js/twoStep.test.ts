/*
 * Drives the account screens through the whole app against a simulated cloud, from the switches
 * over the phone number and the code to the confirmation. Each test starts its own app; all but
 * one go through a helper that gives the account its delivery methods and opens the account
 * screen. Staged answers make the cloud fail, lose an answer or reply late, and the tests then
 * check both what the user sees and what the simulated account holds.
 */
import { expect, test } from "vitest";
import { orders } from "../../../../simulator/orders";
import { lastCode, ownerOf } from "../../../../testing/account";
import { startApp } from "../../../../testing/startApp";

const invalid = "Please enter a valid phone number.";
const notSaved = "Your data has not been saved";

/**
 * Without an argument the account has no delivery method. The helpers look at the simulated
 * account afresh at each call, so they show its state at that moment.
 */
async function start(methods: string[] = []) {
  const app = await startApp({ signedIn: "cloud" });
  orders.accountWantsCode(app.world, { methods });
  await app.open("vantrel_account");
  const methodsOn = () => ownerOf(app.world).methods.map(({ method }) => method);
  const enterCode = async () => {
    // Gives the cloud time to send the code, since lastCode takes the latest one there is at that
    // moment.
    await app.wait(2);
    await app.type("One-time verification code", lastCode(app.world));
    await app.tap("Next");
  };
  return { app, methodsOn, enterCode };
}

test("the first method is confirmed, the second returns to the switches, and the last one off ends it", async () => {
  const { app, methodsOn, enterCode } = await start();
  await app.tap(/2-Step Verification/);
  await app.toggle(/^Email/);
  await app.sees("owner@example.com");
  // A wrong code leaves the screen open, so the right one can follow without a new start.
  await app.type("One-time verification code", "123");
  await app.tap("Next");
  await app.sees("The code you entered is incorrect");
  await enterCode();
  await app.until("2-Step Verification is now on.");
  await app.back();

  await app.toggle(/^Text Message/);
  // The account has no number yet, so the switch leads to the phone number screen before a code is
  // sent.
  await app.type("Mobile Phone Number", "2025550143");
  await app.tap("Next");
  await app.until("+1 202 555 0143");
  await enterCode();
  // With email already on, the confirmation is passed over and the switches come next.
  await app.until("Delivery Methods");
  expect([methodsOn(), await app.isOn(/^Text Message/)]).toEqual([["EMAIL", "SMS"], true]);

  // The first round leaves one method and the second none, which is what turns two-step
  // verification off.
  for (const name of [/^Email/, /^Text Message/]) {
    await app.toggle(name);
    await app.tap("Turn off");
    await app.wait(2);
  }
  await app.back();
  await app.sees(/2-Step Verification\s*Off/);
  await app.back();
  expect([methodsOn(), app.path]).toEqual([[], "vantrel_homescreen"]);
});

test("a code that was not sent and a method that was not removed are told", async () => {
  const { app } = await start(["sms"]);
  await app.tap(/2-Step Verification/);
  // The removal is refused and the method still stands, so the list read after the failure shows
  // it, and the switch has to stay on.
  app.world.staging.add("DELETE /user-service/rest/accounts/self/mfa-methods/sms-1", {
    result: "UNEXPECTED",
  });
  await app.toggle(/^Text Message/);
  await app.tap("Turn off");
  await app.until(notSaved);
  expect(await app.isOn(/^Text Message/)).toBe(true);

  app.world.staging.add("POST /authorization-service/oauth/challenge", { result: "UNEXPECTED" });
  await app.toggle(/^Email/);
  await app.until("There was an unexpected error while sending your code");
});

test("another number, in another region, ends the codes by text message", async () => {
  const { app, methodsOn } = await start(["sms"]);
  await app.tap(/Mobile Phone Number/);
  expect(await app.valueIn("Mobile Phone Number")).toBe("(202) 555-0143");
  // The button is off because the number shown is the one already stored.
  expect(app.all(".twoSVEnterPhoneNumber .btnSubmit:disabled")).toHaveLength(1);
  // A Taiwanese number in its national form, which is refused as long as the region is still the
  // one of the old number.
  await app.type("Mobile Phone Number", "0912345678");
  await app.tap("Change Number");
  await app.sees(invalid);

  // The first read of the regions fails, which brings up the offer to try again.
  app.world.staging.add("GET /user-service/rest/phonecallingcodes", { result: "UNEXPECTED" });
  await app.tap("Change region code");
  await app.tap("Try again");
  await app.tap(/Taiwan \+886/);
  // Choosing the region has the number worked out again, so the message goes without more typing.
  await app.seesNo(invalid);
  // With no answer from the cloud the change is neither saved nor refused, and must not be blamed
  // on the number.
  orders.cloudGoesDown(app.world);
  await app.tap("Change Number");
  await app.until("We can't tell whether your changes were saved.");
  await app.seesNo(invalid);
  orders.cloudComesBack(app.world);
  await app.tap("Change Number");
  await app.until("Phone number updated");
  await app.until(/2-Step Verification\s*Off/);
  await app.sees("+886 912 345 678");
  // The leading zero belongs to the national form and is dropped: 0912345678 is stored as
  // 912345678 beside +886.
  expect(ownerOf(app.world).preferences.mobile).toEqual({ countryCode: "+886", phoneNumber: "912345678" });
  expect(methodsOn()).toEqual([]);
  await app.wait(5);
  await app.seesNo("Phone number updated");
});

test("a stored number that is none is shown as stored", async () => {
  const mobile = { countryCode: "+999", phoneNumber: "12" };
  const app = await startApp({
    signedIn: "cloud",
    screen: "vantrel_account",
    // Put into the account before the app starts, since the phone number form would refuse such a
    // number.
    arrange: (world) => Object.assign(ownerOf(world).preferences, { mobile }),
  });
  await app.tap(/\+999 12/);
  expect(await app.valueIn("Mobile Phone Number")).toBe("12");
});

test("a code whose answer is lost still switches the method on", async () => {
  const { app, enterCode } = await start();
  // The cloud takes the code but its answer is cut off, so only the list read afterwards can show
  // that the method is on.
  app.world.staging.add("POST /user-service/rest/accounts/self/mfa-validate", { cut: "answer" });
  await app.tap(/2-Step Verification/);
  await app.toggle(/^Email/);
  await enterCode();
  await app.until("2-Step Verification is now on.");
});

test("a code that is slow to be sent again neither follows the user nor wipes what is typed", async () => {
  const { app, enterCode } = await start();
  await app.tap(/2-Step Verification/);
  await app.toggle(/^Email/);
  await app.tap("Resend code");
  // The answer takes eight seconds, so the user goes back while it is pending and the path is
  // checked before it arrives.
  orders.answer(app.world, { action: "POST /authorization-service/oauth/challenge", delay: 8000 });
  await app.tap("Resend Code");
  await app.back();
  expect(app.path).toBe("vantrel_account/twoSVEnterVerificationCode");
  await app.until("Your code has been resent.");
  await app.tap("Close");
  await enterCode();
  await app.until("2-Step Verification is now on.");
});

test("the switches stay when the read of an earlier visit fails late", async () => {
  const { app } = await start(["email"]);
  const action = "GET /user-service/rest/accounts/self/mfa-methods";
  // The failure comes after eight seconds, when the second visit has its own answer; the wait of
  // ten seconds outlasts it.
  orders.answer(app.world, { action, delay: 8000, result: "UNEXPECTED" });
  await app.tap(/2-Step Verification/);
  await app.back();
  await app.tap(/2-Step Verification/);
  await app.wait(10);
  expect(await app.isOn(/^Email/)).toBe(true);
});

test("a code by text message is taken although the cloud was slow about the mailed one before it", async () => {
  const { app, methodsOn } = await start();
  await app.tap(/2-Step Verification/);
  orders.answer(app.world, { action: "POST /user-service/rest/accounts/self/mfa-methods", delay: 15_000 });
  await app.toggle(/^Email/);
  await app.back();
  await app.toggle(/^Text Message/);
  await app.type("Mobile Phone Number", "2025550143");
  await app.tap("Next");
  await app.wait(2);
  // Noted before the long wait, because the mailed code may be the latest one after it.
  const code = lastCode(app.world);
  // Outlasts the 15 seconds of the mailed code's request, whose late answer must not spoil the
  // check of the newer code.
  await app.wait(20);
  await app.type("One-time verification code", code);
  await app.tap("Next");
  await app.until("2-Step Verification is now on.");
  expect(methodsOn()).toEqual(["SMS"]);
});

// Neither output is a list, and both must read as no methods. The answer stays the same for every
// read, so the confirmation has to come from the accepted code alone.
test.each([{}, null])("an account whose list of methods is %j can get its first one", async (output) => {
  const { app, enterCode } = await start();
  const action = "GET /user-service/rest/accounts/self/mfa-methods";
  app.world.staging.add(action, { result: "OK", output, times: "always" });
  await app.tap(/2-Step Verification/);
  await app.toggle(/^Email/);
  await enterCode();
  await app.until("2-Step Verification is now on.");
});
