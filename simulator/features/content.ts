/*
 * Changes the news and the feedback property that `contentOf` keeps for the cloud. The scene
 * passes its hostile markup through the `newsAre` order, so it lands where ordinary news does.
 */
import { contentOf, type News } from "../cloud/content";
import type { World } from "../world";

export const contentOrders = {
  // Replaces the news as a whole; without arguments it becomes empty.
  newsAre({ cloud }: World, { subject = "", contents = [] }: Partial<News> = {}) {
    contentOf(cloud).news = { subject, contents };
  },
  feedbackIsWanted({ cloud }: World, { value = true }: { value?: unknown } = {}) {
    contentOf(cloud).properties["showFeedbackPopup"] = value;
  },
};

/**
 * Mixes markup that tries to act, such as scripts, handlers, frames and a borrowed `startWidget`
 * id, with plain words and an ordinary https link.
 */
const hostile = [
  "<script>alert(1)</script><img src='https://evil.example/pixel' onerror='alert(2)'>",
  "<style>body{display:none}</style><link rel='stylesheet' href='https://evil.example/a.css'>",
  "<iframe src='https://evil.example'></iframe><form action='https://evil.example'><input name='password'></form>",
  "<p id='startWidget' class='blocker navigate' style='position:fixed' data-view='vantrel_wireless'>Plain <b>words</b></p>",
  "<a href='javascript:alert(3)'>A script</a> <a href='http://evil.example'>Unencrypted</a>",
  " <a href='https://www.vantrel.example/offer' target='_top' onclick='alert(4)'>An offer</a>",
].join("");

/**
 * The alerts are numbered 1 to 6 across body, subject and title, so one that runs tells where it
 * came from.
 */
export const contentScenes = {
  hostileNews: (world: World) =>
    contentOrders.newsAre(world, {
      subject:
        "<i onmouseover='alert(5)'>Trust us</i><meta http-equiv='refresh' content='0;https://evil.example'>",
      contents: [
        {
          category: "<b>Deals</b>",
          items: [{ title: "<u>Free</u> nodes<svg onload='alert(6)'>", body: hostile }],
        },
      ],
    }),
};
