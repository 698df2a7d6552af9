import { t } from "../runtime/text/translate";

/** The maker's commitments. The app does send usage reports, so none of them may promise otherwise. */
export const commitments = (): string[] => [
  t("Vantrel does not track your online activity."),
  t(
    "Vantrel does not track websites you visit or collect information about any content you view on the Internet.",
  ),
  t("Vantrel does not contain tracking or advertising cookies."),
  t("Vantrel does not share your information with another company so that they can market to you."),
];
