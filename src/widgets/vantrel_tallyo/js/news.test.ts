import { expect, test } from "vitest";
import type { News } from "../../../../simulator/cloud/content";
import { orders } from "../../../../simulator/orders";
import { reported } from "../../../../testing/account";
import { startApp } from "../../../../testing/startApp";

test("hostile news keeps only its words, its formatting and its https links", async () => {
  const app = await startApp({ signedIn: "cloud", scene: "hostileNews" });
  await app.tap("Vantrel Tallyo");
  await app.until("Plain words");
  await app.sees("<B>DEALS</B>");
  const elements = app.all(".news .info *, .news article > * *");
  expect(new Set(elements.map(({ localName }) => localName))).toEqual(new Set(["i", "u", "p", "b", "a"]));
  const attributes = elements.flatMap((element) => [...element.attributes].map(({ value }) => value));
  expect(attributes).toEqual(["https://www.vantrel.example/offer"]);
  await app.tap("An offer");
  expect(app.world.phone.browser).toBe("https://www.vantrel.example/offer");
});

test("a failed read offers another try, and each visit reads anew and reports its way in", async () => {
  const app = await startApp({ signedIn: "cloud" });
  app.world.staging.add("GET /asset-service/rest/assets/tallyo", { result: "UNEXPECTED" });
  await app.tap("Vantrel Tallyo");
  await app.tap("Try again");
  await app.until("Guests come and go");
  await app.wait(65);
  await app.tap("Back");

  orders.newsAre(app.world);
  await app.open("vantrel_tallyo", { notification: true });
  await app.until("There is no news right now.");
  await app.wait(1);
  await app.tap("Back");

  const contents = [{ category: "Soon" }] as News["contents"];
  orders.newsAre(app.world, { subject: "A section without items", contents });
  await app.tap("Vantrel Tallyo");
  await app.until("SOON");
  await app.wait(1);
  await app.tap("Back");
  expect(reported(app.world, "Vantrel Tallyo Overview")).toMatchObject([
    { userAction: "from dashboard", timeSpentBeforeAction: expect.stringMatching(/^1m \ds$/) },
    { userAction: "from notification" },
    { userAction: "from dashboard" },
  ]);
});
