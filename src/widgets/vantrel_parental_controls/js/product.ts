import { html, nothing } from "lit-html";
import { isArdentMesh } from "../../../corvex-lib/corvex-util/nodes";
import { getDeviceInfoModel } from "../../../extensions/models/coreModel";
import { parentalControlSettings } from "../../../extensions/models/parentalControls/settings";
import { t } from "../../../runtime/text/translate";

/** On the Ardent line parental controls have a name of their own, and block no websites. */
export const isKinwell = (): boolean => isArdentMesh(getDeviceInfoModel.get("modelNumber"));

export const featureName = (): string => (isKinwell() ? t("Kinwell") : t("Parental Controls"));

/** For screens that list what a rule blocks: the router blocks none of it while the switch for all devices is off. */
export const offMark = (): unknown =>
  parentalControlSettings.get("isParentalControlEnabled")
    ? nothing
    : html`<p class="offMark">${isKinwell() ? t("Kinwell is off") : t("Parental controls are off")}</p>`;
