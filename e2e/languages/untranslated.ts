import type { Person } from "../person";

/** What reads the same in every language */
const asWritten = [
  // Names that the owner chose, addresses, and what router and cloud say
  /<kbd>.*?W{3,}|W{9,}|<img.*|\S*\bexample\b\S*|[\da-f]*:[\da-f]*:[\da-f:]+/gi,
  /(^| )(Scans|Music|Backups|Photos|Maya|Lindqvist|Summer House|My Home|Port scan|Repeated SSH.*|Simulated phone)$/,
  // Products and units
  /\b(Vantrel\d*|Bastion|Nimbra Mesh|Linegauge|Swiftmeter|Android|[A-Z]{2}\d{3,4}|TP|RK|TR|QX|QV|QZ|RV|KQ)\b/g,
  /GHz|dBm|\b([kMGT]B|USB|DHCP|RSSI|GMT)\b/g,
  // A clock follows the phone's language; a report's time and the release date have a fixed form.
  /^\d\d:\d\d [ap]m$|^\w{3}, \d\d \w{3} \d{4} |^\w{3} \d\d?, \d{4}$/,
  // The values of a report, as they are sent
  /^(local|wifi)$/,
];

/** Tools for developers, and what is in English by design */
export const inEnglish = [
  ".vantrel_parts, .vantrel_debug, .vantrel_advanced_settings, .nodeArrangement",
  "#menuComponent :is(h2, .about), .vantrel_store .tag, .row.bandSteeringMode .value, .signalStrengthOverview [dir=ltr]",
].join();

/** Runs in the page. From now on keeps every text that is drawn or spoken, however briefly. */
function collect(inEnglish: string): string[] {
  const spoken = [
    "aria-label",
    "aria-description",
    "aria-roledescription",
    "aria-valuetext",
    "placeholder",
    "alt",
    "title",
  ];
  const read = (texts: Set<string>) => {
    for (const element of document.body.querySelectorAll(":not(script, style)")) {
      if (element.closest(inEnglish)) continue;
      for (const name of spoken) texts.add(element.getAttribute(name) ?? "");
      for (const node of element.childNodes) if (node instanceof Text) texts.add(node.data.trim());
    }
  };
  const page = window as { seenTexts?: Set<string> };
  if (!page.seenTexts) {
    const texts = new Set([document.title]);
    const changes = { subtree: true, childList: true, characterData: true, attributeFilter: spoken };
    new MutationObserver(() => read(texts)).observe(document.body, changes);
    page.seenTexts = texts;
  }
  read(page.seenTexts);
  const seen = [...page.seenTexts];
  page.seenTexts.clear();
  return seen;
}

/** The words in plain letters that the app, running in the made-up language, has shown since the last call. */
export async function untranslated({ page }: Person): Promise<string[]> {
  const hasWord = (text: string) =>
    /[a-z]{2}/i.test(asWritten.reduce((rest, known) => rest.replace(known, " "), text));
  return (await page.evaluate(collect, inEnglish)).filter(hasWord).map((text) => `not translated: ${text}`);
}
