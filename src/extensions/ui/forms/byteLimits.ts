/** The router counts bytes: a letter with an accent takes two, a smiley four. */
const ssidBytes = 32;

const limits: Readonly<Record<string, number>> = {
  adminPassword: 64,
  passwordHint: 512,
  deviceName: 255,
  "settings.ssid": ssidBytes,
  guestSSID: ssidBytes,
  ssid: ssidBytes,
};

/** How many bytes the field of that attribute takes. Rules of port forwarding tell the length of theirs themselves. */
export function byteLimit(path: string, model: { maxlength?(): number }): number {
  const own = path === "description" ? model.maxlength?.() : undefined;
  return own ?? limits[path] ?? Number.POSITIVE_INFINITY;
}

export const bytesOf = (text: string): number => new TextEncoder().encode(text).length;

/** The beginning of the text that fits, in whole characters. */
export function cutToBytes(text: string, limit: number): string {
  if (bytesOf(text) <= limit) return text;
  let size = 0;
  let kept = "";
  for (const character of text) {
    size += bytesOf(character);
    if (size > limit) break;
    kept += character;
  }
  return kept;
}
