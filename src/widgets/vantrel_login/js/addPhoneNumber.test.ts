/*
 * Signs up a new account in a simulated app and checks what the step for the mobile number stores
 * in the cloud. Each test starts from `signUp`, which ends on that step, and reads the stored
 * number through `mobile`.
 */
import { expect, test } from "vitest";
import { startApp } from "../../../../testing/startApp";

const username = "leo@example.com";

async function signUp() {
  const app = await startApp({ screen: "vantrel_login/signup" });
  await app.type(/email/i, username);
  await app.type(/password/i, "Lantern-4471!");
  await app.tap("Create Account");
  await app.until(username);
  await app.tap("Next");
  await app.until("Add a mobile number");
  return { app, mobile: () => app.world.cloud.accounts.get(username)?.preferences.mobile };
}

test("a new account stores a number only if it can get text messages", async () => {
  const { app, mobile } = await signUp();
  // A toll-free number cannot get text messages, so it is refused although its length is right.
  await app.type("Mobile Phone Number", "8005550199");
  await app.tap("Next");
  await app.until("Please enter a valid phone number.");
  expect(mobile()).toBeUndefined();

  await app.type("Mobile Phone Number", "(416");
  // An unfinished number stays as typed; the formatting must not take the bracket away.
  expect(await app.valueIn("Mobile Phone Number")).toBe("(416");
  await app.type("Mobile Phone Number", "4165550143");
  await app.tap("Change region code");
  await app.tap(/Canada/);
  expect(await app.valueIn("Mobile Phone Number")).toBe("(416) 555-0143");
  await app.tap("Next");
  await app.until(() => app.path !== "vantrel_login/addPhoneNumber");
  expect(mobile()).toEqual({ countryCode: "+1", phoneNumber: "4165550143" });
});

test("a number can be pasted with its calling code, also before its region is chosen", async () => {
  const { app, mobile } = await signUp();
  await app.type("Mobile Phone Number", "+1 416 555 0143");
  expect(await app.valueIn("Mobile Phone Number")).toBe("(416) 555-0143");
  // The calling code does not fit the region still selected. Once the United Kingdom is chosen,
  // +44 counts as the code, and only the rest is stored as the number.
  await app.type("Mobile Phone Number", "+44 7400 123456");
  await app.tap("Change region code");
  await app.tap(/United Kingdom/);
  await app.tap("Next");
  await app.until(() => app.path !== "vantrel_login/addPhoneNumber");
  expect(mobile()).toEqual({ countryCode: "+44", phoneNumber: "7400123456" });
});

test("whose number is refused can skip the step, as it says", async () => {
  const { app, mobile } = await signUp();
  await app.type("Mobile Phone Number", "8005550199");
  await app.tap("Next");
  await app.until("Please enter a valid phone number.");
  await app.tap("Skip");
  await app.until(() => app.path !== "vantrel_login/addPhoneNumber");
  expect(mobile()).toBeUndefined();
});

test("an empty field skips the step, and a failed look for networks ends on the sign-in", async () => {
  const { app } = await signUp();
  // Fails every time, so a repeated request cannot rescue the search.
  app.world.staging.add("GET /device-service/rest/accounts/self/networks", {
    result: "UNEXPECTED",
    times: "always",
  });
  await app.tap("Next");
  await app.until(() => app.path === "vantrel_login/login2");
  // An empty field must not even be sent to the check.
  expect(app.world.log.count("POST /user-service/rest/phonenumbercheck")).toBe(0);
});
