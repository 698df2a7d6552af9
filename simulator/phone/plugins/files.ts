import { featureState } from "../../featureState";
import type { Phone } from "../phone";
import type { Plugin } from "../plugin";

/** The texts in the app's external folder, by file name */
export const filesOf = featureState("files", (_phone: object): Record<string, string> => ({}));

export const files = (phone: Phone): Plugin => ({
  write(name: string, text: string) {
    if (/[/\\?*"<>|]/.test(name)) throw new Error("invalid file name");
    filesOf(phone)[name] = text;
  },
  /** This phone's archives are JSON, so that whoever gets one can read it. */
  zip: () => Buffer.from(JSON.stringify(filesOf(phone))).toString("base64"),
});
