import { html } from "lit-html";
import { t, text } from "../../../runtime/text/translate";
import { helpItem, showContent } from "../../../shared/sharedFunctions/helpItems";
import { MotionPage } from "./motionPage";

const questions = [
  [
    text("How does Vantrel Vigil work?"),
    text(
      "Your nodes talk to each other by radio waves. When somebody moves through them the waves change, and a change that is large enough counts as motion. You need a parent node with the Vantrel Vigil firmware update and at least one child node that is connected wirelessly.",
    ),
  ],
  [
    text("Why would I use it?"),
    text(
      "For peace of mind while you are away, or to know that somebody has come home. Vantrel Vigil is not an alarm system: all it does is send an alert to your phone.",
    ),
  ],
  [
    text("Will my pets set it off?"),
    text(
      "That depends on the sensitivity level that you choose. If your pet causes alerts, choose a lower one. You can change it at any time in the motion settings.",
    ),
  ],
  [
    text("What are motion alerts?"),
    text("Notifications that you get when the sensed motion meets or exceeds your sensitivity level."),
  ],
  [
    text("Who receives the alerts?"),
    text(
      "Everybody who uses your account, while motion alerts are on. To stop them on one phone, turn them off in that phone's notification settings in this app.",
    ),
  ],
  [
    text("Can I get alerts only at certain times?"),
    text(
      "Yes. Create alert schedules in the motion settings, and you will get alerts only on the days and at the times that you choose.",
    ),
  ],
  [
    text("Can I use Vantrel Vigil on the Vantrel website?"),
    text("No, Vantrel Vigil is available only in this app."),
  ],
] as const;

/** Questions and answers about motion sensing. */
export class HelpInfo extends MotionPage {
  override viewName = "helpInfoSubPage";
  override headerText = "Help";
  override restart = true;
  override events = { "tap .itemHeader": (_: Event, header: HTMLElement) => showContent(header) };

  override content() {
    return html`<div class="card">${questions.map(([question, answer]) => helpItem({ title: t(question), content: html`<p>${t(answer)}</p>` }))}</div>`;
  }
}
