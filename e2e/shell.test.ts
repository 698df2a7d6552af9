import { afterEach, beforeEach, expect, test } from "vitest";
import { type Person, person } from "./person";

let owner: Person;

beforeEach(async () => {
  owner = await person();
});

afterEach(() => owner.leave());

const title = () => owner.page.locator("h1").filter({ visible: true }).last().textContent();
const pressBackKey = () => owner.world.phone.pressBack();

test("a screen leads to the next and back, and a restart finds the way again", async () => {
  await owner.tap("Devices at home");
  await owner.sees("Maya's phone");
  expect(owner.world.log.count("/devicelist/GetDevices")).toBe(1);
  await owner.checkAccess();

  await owner.tap(/<img src=x onerror=alert\(1\)>/);
  await owner.sees("192.168.1.");
  expect(await title()).toBe("<img src=x onerror=alert(1)>");
  await owner.checkAccess();

  pressBackKey();
  await owner.sees("Maya's phone");
  await owner.tap(/Living room TV/);
  await owner.sees("IP address");
  await owner.tap("Back");
  await owner.sees("Maya's phone");

  await owner.page.reload();
  await owner.sees("Home network");
  const history = await owner.page.evaluate(() =>
    JSON.parse(sessionStorage.getItem("navigationHistory") ?? ""),
  );
  expect(history).toEqual(["vantrel_login"]);
  expect(owner.errors).toEqual([]);
});
