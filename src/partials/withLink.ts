import { render } from "lit-html";
import { guard } from "lit-html/directives/guard.js";
import { delegate } from "../runtime/mvc/gestures";
import { type MarkupText, markup } from "../runtime/text/translate";

/** A text whose marked words are a link, also for the keyboard and for screen readers. */
export const withLink = (text: MarkupText, follow: () => void) =>
  guard([text], () => {
    const holder = document.createElement("span");
    holder.className = "withLink";
    render(markup(text), holder);
    for (const link of holder.querySelectorAll<HTMLElement>("span, .link")) {
      link.setAttribute("role", "link");
      link.tabIndex = 0;
      link.onkeydown = ({ key }) => void (key === "Enter" && link.click());
    }
    delegate(holder, { "tap [role=link]": follow });
    return holder;
  });
