import { html } from "lit-html";
import { settings } from "../../../runtime/settings";
import { t } from "../../../runtime/text/translate";

export const rightsNotice = () => html`
  <p class="subline rights">© ${settings.releaseDate.slice(-4)} ${settings.manufacturer}. ${t("All rights reserved.")}</p>
`;
