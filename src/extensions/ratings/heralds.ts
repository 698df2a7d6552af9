/*
 * Shows the rating question in one panel on the dashboard and leads the user through its follow-up
 * steps. The bookkeeping calls askForRating when a rating is due; taps then either draw another
 * step into the same panel or end the matter. Every ending goes through one function that logs the
 * answer, stores the outcome and removes the panel.
 */
import closeIcon from "icon:close";
import sad from "icon:sentiment_dissatisfied";
import happy from "icon:sentiment_satisfied";
import { html, render } from "lit-html";
import { icon } from "../../partials/icon";
import { appReview } from "../../plugins/app-review";
import { device } from "../../runtime/device";
import { globalEvent } from "../../runtime/globalEvent";
import { delegate } from "../../runtime/mvc/gestures";
import { navigate } from "../../runtime/navigate";
import type { Sandbox } from "../../runtime/sandbox";
import { settings } from "../../runtime/settings";
import { markup, t } from "../../runtime/text/translate";
import { isAnyOpen } from "../ui/dialogs/layer";
import { heraldState } from "../ui/heralds/state";
import { open } from "../utils/inAppBrowser";
import { changeRating, logEvent, noCounts } from "./userRating";
import "./heralds.css";

/**
 * Version "10.3.1" parses as 10.3 and passes, "10.2" does not. A version that is no number gives
 * NaN, which fails the comparison and leads to the store buttons instead.
 */
const useNativeRating = (): boolean => device.os !== "android" && Number.parseFloat(device.version) >= 10.3;

const question = () => html`
  <h2>${t("What do you think of the app?")}</h2>
  <div class="answers">
    <button class="button love" aria-label=${t("I love it")}>${icon(happy)}</button>
    <button class="button better" aria-label=${t("It could be better")}>${icon(sad)}</button>
  </div>
`;

const loveIt = () => html`
  <h2>${t("Glad to hear it!")}</h2>
  ${
    useNativeRating()
      ? html`
        <button class="line suggest">
          ${markup("Thanks for sharing. If you <span>have a suggestion</span> to make your experience better, tell us about it.")}
        </button>
      `
      : html`
        <p>${t("It would mean a lot to us if you could leave some kind words in the app store.")}</p>
        <div class="answers">
          <button class="button primary rateUs">${t("Rate us")}</button>
          <button class="button noThanks">${t("No thanks")}</button>
        </div>
      `
  }
`;

const noThanks = () => html`
  <h2>${t("Remind you again later?")}</h2>
  <div class="answers">
    <button class="button later">${t("Remind me later")}</button>
    <button class="button never">${t("Don't ask again")}</button>
  </div>
`;

const couldBeBetter = () => html`
  <h2>${t("Sorry to hear you're having trouble")}</h2>
  <button class="line help">${markup("View <a>popular help topics</a> that may resolve your issue.")}</button>
`;

/** Shows the question below the dashboard's header. Somebody who is told or asked something else is asked at the next start. */
export function askForRating(sandbox: Sandbox): void {
  // Nothing has been stored at this point, so the counts stay due and a later check can ask again.
  if (isAnyOpen() || document.querySelector(".dashboardHerald")) return;
  const el = document.createElement("div");
  el.id = "feedbackHerald";
  el.className = "herald dashboardHerald";
  el.setAttribute("role", "status");

  // Draws over the previous step inside the same element, so the handlers registered on that
  // element serve every step, and each step has a Close button.
  const show = (step: () => unknown) =>
    render(
      html`<div class="text">${step()}</div><button class="iconButton close" aria-label=${t("Close")}>${icon(closeIcon)}</button>`,
      el,
    );
  // The log entry comes before the reset because logEvent reads the stored record: it reports,
  // say, 5 sessions and 2 saves, not zeros. Unless isFinished is passed as true, the question
  // returns after another 5 sessions and 2 saves.
  const end = (step: string, { isFinished = false } = {}) => {
    logEvent(sandbox, step);
    changeRating({ ...noCounts, isFinished });
    el.remove();
    globalEvent.emit("dismissherald");
  };

  delegate(el, {
    "tap .love": () => {
      logEvent(sandbox, "Happy");
      show(loveIt);
      if (useNativeRating()) void appReview.requestReview();
    },
    "tap .better": () => {
      logEvent(sandbox, "Unhappy");
      show(couldBeBetter);
    },
    "tap .rateUs": () => {
      // The answer is stored and the panel removed before the store page takes the user out of the
      // app.
      end("Rating", { isFinished: true });
      open(settings.storePages[device.os], "_system");
    },
    "tap .suggest": () => {
      end("Suggesting");
      sandbox.sendFeedback.openEmailForFeedback(t("I have a suggestion"));
    },
    "tap .help": () => {
      end("Help");
      navigate("vantrel_help");
    },
    "tap .noThanks": () => show(noThanks),
    "tap .never": () => end("Disabled", { isFinished: true }),
    "tap .later, .close": () => end("Closed"),
  });
  show(question);
  heraldState.dashboard?.$("header")?.after(el);
  logEvent(sandbox, "Shown");
}
