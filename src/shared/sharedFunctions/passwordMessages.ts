import { html } from "lit-html";
import type { EventTable } from "../../runtime/mvc/gestures";
import type { Sandbox } from "../../runtime/sandbox";
import { settings } from "../../runtime/settings";
import { markup, t } from "../../runtime/text/translate";
import { getUrlForKbByArticle } from "./webPages";

/** The parts of a message that can be tapped are written as mere spans; here they become buttons for everybody. */
export function makeTappable(screen: HTMLElement): void {
  for (const part of screen.querySelectorAll<HTMLElement>(".errorHandlerMessage span, .support span")) {
    part.setAttribute("role", "button");
    part.tabIndex = 0;
  }
}

/** What all messages about passwords lead to, and the key that taps for those without a finger on the screen */
export const messageEvents = (sandbox: Sandbox): EventTable => ({
  "tap .localAccessLocked": () => sandbox.util.inAppBrowser.open(getUrlForKbByArticle(48376)),
  "tap .differentPasswords": () =>
    sandbox.util.inAppBrowser.open(`${settings.website}/support-article?articleNum=47663`),
  "keydown [role=button]": (event, element) => {
    if ((event as KeyboardEvent).key === "Enter") element.click();
  },
});

/** People mistake the password of their Wi-Fi for one of ours. */
export const passwordTip = () => html`
  <p class="tip" role="status">
    ${markup(
      "<span>Tip:</span> Are you sure you're using the right password? There might be different passwords associated with your Wi-Fi.",
    )}
    <button type="button" class="link differentPasswords">${t("Learn more")}</button>
  </p>
`;
