import { html } from "lit-html";
import { PageBaseView } from "../../../extensions/views/pageBaseView";
import { t, text } from "../../../runtime/text/translate";
import { helpItem, showContent } from "../../../shared/sharedFunctions/helpItems";
import { info } from "./speedTestData";

/** Download speeds in Mbps, and what they allow */
const bands = [
  ["151+", text("Several Ultra HD movies and video conferences at once")],
  ["51–150", text("HD videos, video conferences and online games on several devices")],
  ["25–50", text("HD movies and online games at the same time")],
  ["11–24", text("A few HD videos and fast web browsing")],
  ["0–10", text("An HD movie or an online game on one device")],
] as const;

const download = () => html`
  <p>${t(info.download)}</p>
  <table>
    <tr><th scope="col">${t("Mbps")}</th><th scope="col">${t("Good for")}</th></tr>
    ${bands.map(([band, use]) => html`<tr><th scope="row"><bdi>${band}</bdi></th><td>${t(use)}</td></tr>`)}
  </table>
`;

const improvements = () => html`
  <ol class="numbered">
    <li>${t("Restart your modem, then your router.")}</li>
    <li>${t("Check that the cable between modem and router is undamaged and firmly plugged in.")}</li>
    <li>${t("If the results stay below what you pay for, contact your ISP.")}</li>
  </ol>
`;

/** Explains the speed check and its results. */
export class HelpInfo extends PageBaseView {
  override viewName = "helpInfo";
  override headerText = "Help";
  override events = { "tap .itemHeader": (_: Event, header: HTMLElement) => showContent(header) };

  override content() {
    const ping = t(
      "Ping is the time a message takes to reach the internet and return. The lower it is, the quicker games and video calls respond.",
    );
    const items = [
      helpItem({ title: t("Download speed"), content: download() }),
      helpItem({ title: t("Upload speed"), content: t(info.upload) }),
      helpItem({ title: t("Ping (latency)"), content: ping }),
      helpItem({ title: t("How to improve your ISP connection"), content: improvements() }),
    ];
    return html`
      <div class="card padded prose">
        <h2>${t("Speed Check")}</h2>
        <p>
          ${t("Speed Check measures the connection between your router and the internet: the speed that your ISP delivers to your home.")}
        </p>
        <p>
          ${t("Results vary with the time of day and with what else is using your connection. A device on Wi-Fi may get less, depending on its signal.")}
        </p>
      </div>
      <div class="card">${helpItem({ title: t("What do the results mean?"), content: items })}</div>
    `;
  }
}
