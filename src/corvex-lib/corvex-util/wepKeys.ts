/*
 * Derives WEP keys from a passphrase as upper-case hex: four different keys of 10 digits for
 * "WEP-64", otherwise one key of 26 digits four times.
 */
import { md5 } from "@noble/hashes/legacy.js";

const hex = (bytes: ArrayLike<number>): string =>
  Array.from(bytes, (byte) => byte.toString(16).padStart(2, "0"))
    .join("")
    .toUpperCase();

/** The four keys that every maker's router and computer makes of one passphrase. */
export function generateWEPKeys(encryption: string, passphrase: string): string[] {
  const text = new TextEncoder().encode(passphrase);
  // Without this exit an empty passphrase would still produce keys.
  if (text.length === 0) return ["", "", "", ""];
  return encryption === "WEP-64" ? shortKeys(text) : Array(4).fill(longKey(text));
}

function shortKeys(text: Uint8Array): string[] {
  const seed = [0, 0, 0, 0];
  for (const [index, byte] of text.entries()) seed[index % 4]! ^= byte;
  // The first byte is the lowest: "abcde" folds to 04 62 63 64 and gives 0x64636204.
  let state = seed.reduce((sum, byte, index) => sum + byte * 256 ** index, 0) >>> 0;
  const next = () => {
    state = (Math.imul(state, 0x343fd) + 0x269ec3) >>> 0;
    return (state >>> 16) & 0xff;
  };
  // The state runs on from key to key, so their order matters.
  return Array.from({ length: 4 }, () => hex(Array.from({ length: 5 }, next)));
}

/** All four are the same. */
function longKey(text: Uint8Array): string {
  const repeated = Uint8Array.from({ length: 64 }, (_, index) => text[index % text.length] ?? 0);
  return hex(md5(repeated).slice(0, 13));
}
