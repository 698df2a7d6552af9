import { secretName } from "../../corvex-lib/corvex-vrex/secrets";

const mask = "x".repeat(15);
const personalName = /(?:firstName|lastName|alias|username|adminPW)$/;
export const isPrivate = (name: string) => secretName.test(name) || personalName.test(name);

/** For `JSON.stringify`: masks secrets and personal fields by their names, also within texts that hold JSON. */
export function maskField(name: string, value: unknown): unknown {
  const holdsText = typeof value === "string" || (typeof value === "object" && value !== null);
  if (holdsText && isPrivate(name)) return mask;
  return typeof value === "string" ? maskText(value) : value;
}

const field = /(?:\\{0,63}")?\b([\w-]{1,40})(?:\\{0,63}")?\s?[:=]\s?(\\{0,63})"/g;

/** Masks the quoted values of such fields in a text. What stands without quotes stays. */
export function maskText(text: string): string {
  let masked = "";
  let done = 0;
  field.lastIndex = 0;
  for (let found = field.exec(text); found; found = field.exec(text)) {
    const [, name = "", slashes = ""] = found;
    if (!isPrivate(name)) continue;
    const quote = `${slashes}"`;
    masked += `${text.slice(done, found.index)}${quote}${name}${quote}:${quote}${mask}${quote}`;
    done = endOfValue(text, field.lastIndex, slashes.length);
    field.lastIndex = done;
  }
  return masked + text.slice(done);
}

/** A text within a text has more backslashes before its quotes, and those inside a value have more still. */
function endOfValue(text: string, start: number, slashes: number): number {
  for (let quote = text.indexOf('"', start); quote >= 0; quote = text.indexOf('"', quote + 1)) {
    let run = quote;
    while (run > start && text[run - 1] === "\\") run--;
    if ((quote - run) % (2 * slashes + 2) === slashes) return quote + 1;
  }
  return text.length;
}

const address = /(?:https?|domainName)"?:"?\/*[\w.-]+\/?|file:\/*[\w.:-]+/gi;

/** Defaces web addresses and host names, and masks what is private: for a text that leaves the app. */
export const obscureData = (text: string): string =>
  maskText(
    text.replace(address, (found) => {
      if (found.includes("http")) return found.replace(/[.:]/g, "-");
      return found.includes("domainName") ? found.replace(".", "-") : found.replace(":", "-");
    }),
  );

/** The same for `JSON.stringify`. */
export function obscureField(name: string, value: unknown): unknown {
  if (typeof value !== "string" || isPrivate(name)) return maskField(name, value);
  return name === "domainName" ? value.replace(".", "-") : obscureData(value);
}
