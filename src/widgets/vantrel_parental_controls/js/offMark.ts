import { html, nothing } from "lit-html";
import { parentalControlSettings } from "../../../extensions/models/parentalControls/settings";
import { t } from "../../../runtime/text/translate";
import { isKinwell } from "./product";

/** For screens that list what a rule blocks: the router blocks none of it while the switch for all devices is off. */
export const offMark = (): unknown =>
  parentalControlSettings.get("isParentalControlEnabled")
    ? nothing
    : html`<p class="offMark">${isKinwell() ? t("Kinwell is off") : t("Parental controls are off")}</p>`;
