import { isArdentMesh } from "../../../corvex-lib/corvex-util/nodes";
import { vrex } from "../../../corvex-lib/corvex-vrex";
import { t } from "../../../runtime/text/translate";

/** On the Ardent line parental controls have a name of their own, and block no websites. */
export const isKinwell = (): boolean => isArdentMesh(vrex.cache.deviceInfo?.modelNumber);

export const featureName = (): string => (isKinwell() ? t("Kinwell") : t("Parental Controls"));
