import waves from "icon:airwave";
import close from "icon:close";
import walk from "icon:directions_walk";
import location from "icon:my_location";
import schedule from "icon:schedule";
import sensors from "icon:sensors";
import tune from "icon:tune";
import { html, nothing } from "lit-html";
import { repeat } from "lit-html/directives/repeat.js";
import { Alert } from "../../../extensions/ui/dialogs/alert";
import { card, closeButton } from "../../../extensions/ui/dialogs/template";
import { icon } from "../../../partials/icon";
import { local } from "../../../runtime/store";
import { markup, t, text } from "../../../runtime/text/translate";
import { openArticle } from "./articles";

const liveViewArticle = "317808#b";
const welcomeKey = "isVigilWelcomePopupShowed";

/** `key`: where the phone remembers that the card was closed */
const cards = [
  {
    key: "liveviewExplained",
    caption: text("Live view explained"),
    drawing: waves,
    article: liveViewArticle,
  },
  {
    key: "improveLocationAccuracy",
    caption: text("Improve location accuracy"),
    drawing: location,
    view: "deviceList",
  },
  { key: "scheduleAlerts", caption: text("Schedule alerts"), drawing: schedule, view: "scheduleList" },
  { key: "sensitivity", caption: text("Fine-tune sensitivity"), drawing: tune, view: "sensitivity" },
  {
    key: "howToMotion",
    caption: text("How Vantrel Vigil senses motion"),
    drawing: sensors,
    article: "317804#b",
  },
];

export function firstUseCards() {
  const open = cards.filter(({ key }) => !local.get(key));
  if (open.length === 0) return nothing;
  return html`
    <ul class="firstUse">
      ${repeat(
        open,
        ({ key }) => key,
        ({ key, caption, drawing, article, view }) => html`
          <li class="card">
            <button class="lead ${view ? "navigate" : ""}" data-view=${view ?? nothing} data-article=${article ?? nothing}>
              <span class="disc">${icon(drawing)}</span> ${t(caption)}
            </button>
            <button class="iconButton closeCard" data-key=${key} aria-label=${t("Close {name}", { name: t(caption) })}>${icon(close)}</button>
          </li>
        `,
      )}
    </ul>
  `;
}

/** Once on each phone. */
export function showWelcomeAlert(): void {
  if (local.get(welcomeKey)) return;
  local.set(welcomeKey, true);
  new Alert({
    classes: { main: "vantrel_monitoring" },
    dialogIcon: walk,
    title: t("Welcome to Vantrel Vigil!"),
    message: html`
      <p>${t("Feel free to walk around your house and see how your WiFi registers motion.")}</p>
      <p>${markup('Here\'s a handy guide to <button class="link guide">what motion looks like in Vantrel Vigil</button>')}</p>
    `,
    baseTemplate: (areas) => html`${closeButton()} ${card(areas)}`,
    customEvents: [{ el: ".guide", cb: () => openArticle(liveViewArticle) }],
    render(element) {
      Object.assign(element.dataset, { splunkEvent: "Motion: Onboarding", splunkTracking: "timeSpent" });
      const track = (selector: string, splunkAction: string) =>
        Object.assign(element.querySelector<HTMLElement>(selector)?.dataset ?? {}, {
          splunk: "sendEvent",
          splunkAction,
        });
      track(".closeButton", "Close");
      track(".guide", "HowYourMotionDisplays");
    },
  }).open();
}
