/*
 * Builds the table of support phone numbers, grouped by region and then by country. A row is made
 * by entry, which takes the number once, as people read it, and derives the dialled form through
 * phoneLine, so the two forms cannot drift apart. A second number goes through secondLine and is
 * spread into the row's extras. Texts that several rows or regions share are declared once above
 * the table. The table is checked against SupportRegion but keeps its own exact keys, from which
 * RegionKey is taken.
 */
import { type MarkupText, markupText, text } from "../runtime/text/translate";

/**
 * One row of a region's list. Optional fields are left out where a country has no such thing, so
 * test them before use.
 */
export interface PhoneEntry {
  /** The country's ISO code; "XA" for Switzerland, "Other" for all that are not listed */
  code: string;
  title: string;
  /** As it is dialled */
  number: string;
  /**
   * The form for reading. Its spaces and hyphens are what phoneLine strips: "+1-800-555-0160" here
   * becomes "+18005550160" in number.
   */
  displayNumber: string;
  /**
   * Comes together with displayNumber2, since secondLine sets both. In this table only Ecuador and
   * China have the pair.
   */
  number2?: string;
  displayNumber2?: string;
  /**
   * Markup, not plain text: most rows put the spoken language after a line break in the same
   * value, while the rows with officeHours name it in the language field.
   */
  hours: MarkupText;
  /** Dialled in two stages */
  educadorNumber?: boolean;
  /** One number for the north, one for the south */
  chinaNumber?: boolean;
  /**
   * A remark about the number itself. Only the "Other" row has one, which warns of the cost.
   */
  numberInfo?: string;
  /**
   * The language spoken on the phone, for rows whose hours do not name one. Setting it beside one
   * of the weekdays texts would name the language twice.
   */
  language?: string;
  /**
   * The language of the live chat, not an address or a flag. It can differ from the phone's: Japan
   * has Japanese on the phone and English in the chat.
   */
  liveChat?: string;
}

export interface SupportRegion {
  title: string;
  subtitle: string;
  /**
   * Not implied by a long list: Latin America and Europe have it, while the Middle East and Asia
   * Pacific list several countries without it.
   */
  subtitle2?: string;
  phones: readonly PhoneEntry[];
  /** Holds a link to `{url}`, the address of the region's article. */
  linkText: MarkupText;
  /**
   * Differs from region to region, 1101 to 1106, while linkText is the same for all of them, so
   * this number is what tells the articles apart.
   */
  articleNum: number;
}

/** A number in both of its forms */
export const phoneLine = (displayNumber: string) => ({
  displayNumber,
  number: displayNumber.replace(/[^+\d]/g, ""),
});

/**
 * Renames the result of phoneLine, so that spreading it into a row adds a second number instead of
 * replacing the first. "+593 555 0127" gives number2 "+5935550127".
 */
const secondLine = (displayNumber2: string) => ({
  displayNumber2,
  number2: phoneLine(displayNumber2).number,
});

/**
 * The extras are spread last, so a field in them wins over the one built from the arguments. That
 * is why a second number must come from secondLine: a plain phoneLine among the extras would
 * overwrite both forms of the first.
 */
const entry = (
  code: string,
  title: string,
  shown: string,
  hours: MarkupText,
  more: Partial<PhoneEntry> = {},
): PhoneEntry => ({ code, title, ...phoneLine(shown), hours, ...more });

/**
 * Spread first in each region, so a region can still replace a text by naming it afterwards. The
 * {url} stays open here because the address depends on the region.
 */
const everywhere = {
  subtitle: text("For prompt service, have your product type, model and serial # handy."),
  linkText: markupText(
    'Find these numbers and more on the <a class="webPage" href="{url}">Vantrel support page</a>.',
  ),
};
const subtitle2 = text("Contact support for your country:");

/**
 * For the numbers that are staffed around the clock: the United States, Canada and the row for all
 * other countries.
 */
const allDay = markupText("24 hours a day, 7 days a week<br>English");
/**
 * Names no language, so a row that uses it has to bring its own in the extras, as the Asia Pacific
 * countries do.
 */
const officeHours = markupText("Monday to Friday, 9:00 to 18:00");
/**
 * The same hours once per spoken language. Each is one whole text, so a translation covers hours
 * and language together. A new language needs its own full entry here before a row can refer to
 * it.
 */
const weekdays = {
  English: markupText("Monday to Friday, 9:00 to 18:00<br>English"),
  French: markupText("Monday to Friday, 9:00 to 18:00<br>French"),
  German: markupText("Monday to Friday, 9:00 to 18:00<br>German"),
  Portuguese: markupText("Monday to Friday, 9:00 to 18:00<br>Portuguese"),
  Spanish: markupText("Monday to Friday, 9:00 to 18:00<br>Spanish"),
};

/** The call centres of each region. Texts are translated when they are drawn. */
export const supportNumbers = {
  US: {
    ...everywhere,
    title: text("United States"),
    articleNum: 1101,
    phones: [entry("US", text("Customer support"), "+1-800-555-0160", allDay)],
  },
  Canada: {
    ...everywhere,
    title: text("Canada"),
    articleNum: 1102,
    phones: [entry("CA", text("Customer support"), "+1-800-555-0163", allDay)],
  },
  LatinAmerica: {
    ...everywhere,
    title: text("Latin America"),
    subtitle2,
    articleNum: 1103,
    phones: [
      entry("AR", text("Argentina"), "+54 555 0110", weekdays.Spanish),
      entry("BO", text("Bolivia"), "+591 555 0111", weekdays.Spanish),
      entry("BR", text("Brasil"), "+55 555 0112", weekdays.Portuguese),
      entry("CL", text("Chile"), "+56 555 0113", weekdays.Spanish),
      entry("CO", text("Colombia"), "+57 555 0114", weekdays.Spanish),
      entry("CR", text("Costa Rica"), "+506 555 0115", weekdays.Spanish),
      entry("DO", text("Dominican Republic"), "+1 809 555 0116", weekdays.Spanish),
      entry("EC", text("Ecuador"), "+593 555 0117", weekdays.Spanish, {
        ...secondLine("+593 555 0127"),
        educadorNumber: true,
      }),
      entry("GT", text("Guatemala"), "+502 555 0118", weekdays.Spanish),
      entry("MX", text("Mexico"), "+52 555 0119", weekdays.Spanish),
      entry("PA", text("Panama"), "+507 555 0120", weekdays.Spanish),
      entry("PE", text("Peru"), "+51 555 0121", weekdays.Spanish),
      entry("UY", text("Uruguay"), "+598 555 0122", weekdays.Spanish),
      entry("VE", text("Venezuela"), "+58 555 0123", weekdays.Spanish),
    ],
  },
  Europe: {
    ...everywhere,
    title: text("Europe"),
    subtitle2,
    articleNum: 1104,
    phones: [
      entry("AT", text("Austria"), "+43 555 0130", weekdays.German),
      entry("BE", text("Belgium"), "+32 555 0131", weekdays.French),
      entry("CZ", text("Czech Republic"), "+420 555 0132", weekdays.English),
      entry("DK", text("Denmark"), "+45 555 0133", weekdays.English),
      entry("FI", text("Finland"), "+358 555 0134", weekdays.English),
      entry("FR", text("France"), "+33 555 0135", weekdays.French),
      entry("DE", text("Germany"), "+49 555 0136", weekdays.German),
      entry("GR", text("Greece"), "+30 555 0137", weekdays.English),
      entry("HU", text("Hungary"), "+36 555 0138", weekdays.English),
      entry("IE", text("Ireland"), "+353 555 0139", weekdays.English),
      entry("IT", text("Italy"), "+39 555 0140", weekdays.English),
      entry("LU", text("Luxembourg"), "+352 555 0141", weekdays.French),
      entry("NL", text("Netherlands"), "+31 555 0142", weekdays.English),
      entry("NO", text("Norway"), "+47 555 0143", weekdays.English),
      entry("PL", text("Poland"), "+48 555 0144", weekdays.English),
      entry("PT", text("Portugal"), "+351 555 0145", weekdays.English),
      entry("RO", text("Romania"), "+40 555 0146", weekdays.English),
      entry("SK", text("Slovakia"), "+421 555 0147", weekdays.English),
      entry("ES", text("Spain"), "+34 555 0148", weekdays.Spanish),
      entry("SE", text("Sweden"), "+46 555 0149", weekdays.English),
      entry("XA", text("Switzerland"), "+41 555 0150", weekdays.German),
      entry("TR", text("Turkey"), "+90 555 0151", weekdays.English),
      entry("GB", text("United Kingdom"), "+44 555 0152", weekdays.English),
    ],
  },
  MiddleEastAndAfrica: {
    ...everywhere,
    title: text("Middle East and Africa"),
    articleNum: 1105,
    phones: [
      entry("SA", text("Saudi Arabia"), "+966 555 0155", weekdays.English),
      entry("AE", text("United Arab Emirates"), "+971 555 0156", weekdays.English),
    ],
  },
  AsiaPacific: {
    ...everywhere,
    title: text("Asia Pacific"),
    articleNum: 1106,
    phones: [
      entry("AU", text("Australia"), "+61 555 0160", officeHours, {
        language: text("English"),
        liveChat: text("English"),
      }),
      entry("CN", text("China"), "+86 555 0161", officeHours, {
        language: text("Mandarin"),
        ...secondLine("+86 555 0181"),
        chinaNumber: true,
      }),
      entry("HK", text("Hong Kong"), "+852 555 0162", officeHours, {
        language: text("Cantonese"),
        liveChat: text("English"),
      }),
      entry("IN", text("India"), "+91 555 0163", officeHours, {
        language: text("English"),
        liveChat: text("English"),
      }),
      entry("ID", text("Indonesia"), "+62 555 0164", officeHours, {
        language: text("English"),
        liveChat: text("English"),
      }),
      entry("JP", text("Japan"), "+81 555 0165", officeHours, {
        language: text("Japanese"),
        liveChat: text("English"),
      }),
      entry("KR", text("Korea"), "+82 555 0166", officeHours, {
        language: text("Korean"),
        liveChat: text("English"),
      }),
      entry("MO", text("Macau"), "+853 555 0167", officeHours, {
        language: text("Cantonese"),
        liveChat: text("English"),
      }),
      entry("MY", text("Malaysia"), "+60 555 0168", officeHours, {
        language: text("English"),
        liveChat: text("English"),
      }),
      entry("NZ", text("New Zealand"), "+64 555 0169", officeHours, {
        language: text("English"),
        liveChat: text("English"),
      }),
      entry("PH", text("Philippines"), "+63 555 0170", officeHours, {
        language: text("English"),
        liveChat: text("English"),
      }),
      entry("SG", text("Singapore"), "+65 555 0171", officeHours, {
        language: text("English"),
        liveChat: text("English"),
      }),
      entry("TW", text("Taiwan"), "+886 555 0172", officeHours, {
        language: text("Mandarin"),
        liveChat: text("English"),
      }),
      entry("TH", text("Thailand"), "+66 555 0173", officeHours, {
        language: text("Thai"),
        liveChat: text("English"),
      }),
      entry("VN", text("Vietnam"), "+84 555 0174", officeHours, {
        language: text("English"),
        liveChat: text("English"),
      }),
      entry("Other", text("All other countries"), "+1-415-555-0199", allDay, {
        numberInfo: text("Calls from countries that are not listed cost extra."),
      }),
    ],
  },
} satisfies Record<string, SupportRegion>;

/**
 * The union of the table's keys, from "US" to "AsiaPacific"; a new region joins it by itself. This
 * works because the table uses satisfies: a Record annotation on it would widen the keys to plain
 * string.
 */
export type RegionKey = keyof typeof supportNumbers;
