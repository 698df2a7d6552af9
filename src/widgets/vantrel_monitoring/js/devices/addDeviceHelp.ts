/*
 * Shows a help screen with one card for each question and its answer. The answers hold buttons
 * that look like links; the event map finds most of them by class name and opens a support article
 * or the device list.
 */
import { html } from "lit-html";
import { navigate } from "../../../../runtime/navigate";
import { markup, t } from "../../../../runtime/text/translate";
import { openArticle } from "../articles";
import { MotionPage } from "../motionPage";

/** Questions and answers about the devices that can be added. */
export class AddDeviceHelp extends MotionPage {
  override viewName = "addDeviceHelp";
  override headerText = "Choosing smart devices";
  /**
   * The selectors match classes written in the answers below, some of them inside the translated
   * sentences. A translation that drops a button or its class loses the link. "Read More Tips" has
   * no entry here: it carries the `navigate` class and a `data-view` instead.
   */
  override events = {
    "tap .compatibleDevices": () => openArticle("317805#e"),
    "tap .incompatibleNode": () => openArticle("317805#g"),
    "tap .goToDevices": () => navigate("vantrel_devicelist"),
  };

  override content() {
    const answers = [
      [
        t("Which devices should I select?"),
        html`
          ${t("Choose devices that are at least 15 feet from another motion device, are not hidden, and do not run on batteries.")}
          <button class="link navigate" data-view="addDeviceTips">${t("Read More Tips")}</button>
        `,
      ],
      [
        t("How many devices should I add?"),
        t("You need at least two, including your router. Three or more give the best results."),
      ],
      [
        t("Why are some of my smart home devices missing?"),
        markup(
          'Not every device can sense motion: see the <button class="link compatibleDevices">list of compatible devices</button>. A compatible device may also be connected to a <button class="link incompatibleNode">node that is not compatible</button>.',
        ),
      ],
      [
        t("What if I don't recognize an icon or a name?"),
        markup('You can edit names and icons on the <button class="link goToDevices">Devices</button> page.'),
      ],
    ];
    // Question and answer are put in as template values, so an answer may be plain text, a
    // template or the result of `markup`.
    return answers.map(
      ([question, answer]) =>
        html`<section class="card padded tip"><h2>${question}</h2><p>${answer}</p></section>`,
    );
  }
}
