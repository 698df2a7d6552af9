import { html } from "lit-html";
import { PageBaseView } from "../../../extensions/views/pageBaseView";
import { markup } from "../../../runtime/text/translate";

/** Explains guest access. */
export class HelpInfo extends PageBaseView {
  override viewName = "helpInfo";
  override headerText = "Guest Access";

  override content() {
    return html`
      <div class="card padded">
        ${markup(
          "Guest access gives your visitors the internet without your own Wi-Fi password. They cannot see or reach the computers, external storage or connected devices of your network.<br><br>Here you can turn guest networks on and off, change their names and passwords, choose how many guest devices are allowed, and share the guest Wi-Fi by email or text message.",
        )}
      </div>
    `;
  }
}
