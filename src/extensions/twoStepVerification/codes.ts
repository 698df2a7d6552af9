import { t } from "../../runtime/text/translate";

/** Six digits, as the cloud sends them. */
export const isOtpValueValid = (otp: unknown): boolean => typeof otp === "string" && /^[0-9]{6}$/.test(otp);

export const errorMessages = () => ({
  invalidOtpError: t("The code you entered is incorrect. Please try again."),
  unexpectedOtpError: t("There was an unexpected error while sending your code. Please try again."),
});
