import { html } from "lit-html";
import { getTemplateVars } from "../../../extensions/productConfig/templateVars";
import { PageBaseView } from "../../../extensions/views/pageBaseView";
import { t, text } from "../../../runtime/text/translate";

const reported = [
  text("IP address"),
  text("App version"),
  text("Device model"),
  text("OS version"),
  text("Login Type"),
  text("WAN connection"),
  text("Time report sent"),
];

/** Explains the administration page. */
export class HelpInfo extends PageBaseView {
  override viewName = "helpInfo";
  override headerText = "Help";
  override restart = true;

  override content() {
    return html`
      <div class="card padded prose">
        <h2>${t("Network Administration")}</h2>
        ${this.sandbox.connectivity.isNodesRouter ? meshHelp() : routerHelp()}
      </div>
    `;
  }
}

const routerHelp = () => html`
  <p>${t("The Network Administration screen is where you can change the router password, turn on automatic firmware updates, and check various device identifiers (model number, serial number, and IP details). There is also a button here to restart your router if other troubleshooting efforts don't work out.")}</p>
`;

const meshHelp = () => html`
  <p>${getTemplateVars({ screenId: "ADM_102" }).txtScreenInfo}</p>
  <ul>${reported.map((item) => html`<li>${t(item)}</li>`)}</ul>
  <p>${t("We use this information only to make improvements to our products and to help you should you contact us for assistance. If you allow this feature, and change your mind, you can turn it off at any time on the Network Administration screen.")}</p>
`;
