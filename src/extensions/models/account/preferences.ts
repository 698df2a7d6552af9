import * as v from "valibot";
import { create } from "../../../runtime/create";
import { withoutPath } from "../../../runtime/paths";
import { currentLanguage } from "../../../runtime/text/languages";
import { services } from "../../services";
import { VantrelModel } from "../vantrelModel";

export interface Locale {
  language: string;
  country: string;
}

export interface Mobile {
  /** With its plus sign */
  countryCode: string;
  phoneNumber: string;
}

/** A phone that gets the account's push messages */
interface PushTarget {
  type: "PUSH";
  /** Its `smartDeviceId` */
  value: string;
}

export interface Preferences {
  preferences: {
    locale: Locale;
    /** A switch writes texts. */
    newsletterOptIn: boolean | string;
    /** Two-step verification is on. */
    mfaEnabled: boolean;
    mobile: Mobile;
    notifications: { notification: PushTarget[] };
  };
}

/** The preferences as the cloud sends them; it leaves out what was never set. */
export const CloudPreferences = v.partial(
  v.object({
    locale: v.partial(v.object({ language: v.string(), country: v.string() })),
    mfaEnabled: v.boolean(),
    mobile: v.partial(v.object({ countryCode: v.string(), phoneNumber: v.string() })),
    notifications: v.object({
      notification: v.optional(v.array(v.object({ type: v.string(), value: v.string() }))),
    }),
  }),
);

/** Where the region makes another language of it, as the cloud has them */
const withRegion = new Set(["en-US", "es-AR", "fr-CA", "pt-PT"]);

/** Preferences that have roads of their own do not travel with the others. */
export const sentPreferences = (attributes: object): object =>
  ["preferences.mfaEnabled", "preferences.mobile"].reduce<object>(withoutPath, attributes);

class PreferencesModel extends VantrelModel<Preferences> {
  override isCloud = true;
  override readonly getUrl = "/user-service/rest/accounts/self/preferences";
  override schema = v.partial(v.object({ preferences: CloudPreferences }));
  override readonly setUrl = "/user-service/rest/accounts/self/preferences";
  override updateViaPut = true;
  override cache = { id: "accountPreferences" };
  override defaults = (): Preferences => ({
    preferences: {
      locale: { language: "", country: "" },
      newsletterOptIn: false,
      mfaEnabled: false,
      mobile: { countryCode: "", phoneNumber: "" },
      notifications: { notification: [] },
    },
  });
  #hasSentLanguage = false;

  override initialize(): void {
    super.initialize();
    this.on("sync", () => this.setLanguage());
    this.on("change:preferences.mfaEnabled", (_model, isEnabled) => {
      // The cloud has forgotten the phone too.
      if (isEnabled === false && !this.source)
        void services().twoStepVerification?.deleteTwoSVOauthSettings();
    });
  }

  override toJSON() {
    return sentPreferences(this.attributes);
  }

  /** The cloud writes its mails in the app's language. It is told once in a run: it may know the language by another name. */
  setLanguage(): void {
    const code = currentLanguage() ?? "en-US";
    const [language = "", region] = code.split("-");
    if (this.#hasSentLanguage || this.get("preferences.locale.language") === language) return;
    this.#hasSentLanguage = true;
    this.set("preferences.locale.language", language);
    if (region && withRegion.has(code)) this.set("preferences.locale.country", region);
    this.save(null, { isQuiet: true }).catch(() => {
      // The next read finds the difference again.
      this.#hasSentLanguage = false;
    });
  }
}

export const preferencesModel = create(PreferencesModel);
