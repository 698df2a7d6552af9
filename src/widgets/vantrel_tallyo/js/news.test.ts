import { expect, test } from "vitest";
import type { News } from "../../../../simulator/cloud/content";
import { orders } from "../../../../simulator/orders";
import type { World } from "../../../../simulator/world";
import { reported } from "../../../../testing/account";
import { startApp } from "../../../../testing/startApp";

test("hostile news keeps only its words, its formatting and its links", async () => {
  const app = await startApp({ signedIn: "cloud", scene: "hostileNews" });
  await app.tap("Vantrel Tallyo");
  await app.until("Plain words");
  await app.sees(/DEALS/);
  await app.seesNo("<B>");
  const elements = app.all(".news .info *, .news article > * *");
  expect(new Set(elements.map(({ localName }) => localName))).toEqual(new Set(["i", "u", "p", "b", "a"]));
  const attributes = elements.flatMap((element) => [...element.attributes].map(({ value }) => value));
  expect(attributes).toEqual(["http://evil.example", "https://www.vantrel.example/offer"]);
  await app.tap("An offer");
  expect(app.world.phone.browser).toBe("https://www.vantrel.example/offer");
});

test("news keeps its lines and headings, and leads to web pages, phone numbers and e-mail", async () => {
  const body = `<div>First line.</div><div>Second line.</div><h4>Why</h4>Because.
    <a href="http://www.vantrel.example">Page</a><a href="ht&#10;tps://evil.example">Trap</a><a href="tel:+15550100">Call</a><a href="mailto:help@vantrel.example">Write</a>`;
  const contents = [{ category: "Tips &amp; Tricks", items: [{ title: "A change", body }] }];
  const arrange = (world: World) => orders.newsAre(world, { contents });
  const app = await startApp({ signedIn: "cloud", arrange, screen: "vantrel_tallyo" });
  await app.until("Because.");
  await app.sees("TIPS & TRICKS");
  expect(app.texts("article div div, article h4")).toEqual(["First line.", "Second line.", "Why"]);
  await app.tap("Page");
  expect(app.world.phone.browser).toBe("http://www.vantrel.example/");
  // The phone's own apps follow these.
  const isFollowed = (link: HTMLElement) =>
    link.dispatchEvent(new MouseEvent("click", { bubbles: true, cancelable: true }));
  expect(app.all("article a").map(isFollowed)).toEqual([false, false, true, true]);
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
