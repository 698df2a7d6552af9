/** IPv4 arithmetic. Addresses are dotted texts outside and unsigned 32-bit numbers inside. */

/** The address as a number; nothing when the text is no address. Routers refuse leading zeros. */
export function toNumber(address: string): number | undefined {
  const parts = address.split(".");
  if (parts.length !== 4 || !parts.every((part) => /^(0|[1-9]\d{0,2})$/.test(part) && Number(part) <= 255)) {
    return undefined;
  }
  return parts.reduce((number, part) => number * 256 + Number(part), 0);
}

export const toAddress = (number: number): string =>
  [24, 16, 8, 0].map((shift) => (number >>> shift) & 255).join(".");

export const maskOfPrefix = (length: number): string =>
  toAddress(length <= 0 ? 0 : (0xffffffff << (32 - length)) >>> 0);

/** 24 for "255.255.255.0"; nothing for a text that is no subnet mask. */
export function prefixOfMask(mask: string): number | undefined {
  const number = toNumber(mask);
  if (!number) return undefined;
  const length = Math.clz32(~number);
  return maskOfPrefix(length) === mask ? length : undefined;
}

export interface Network {
  /** The first address, which names the network and belongs to no device */
  first: number;
  /** The last one, which reaches every device */
  last: number;
}

/** The network in which an address lies. */
export function networkOf(address: string, mask: string): Network | undefined {
  const number = toNumber(address);
  const length = prefixOfMask(mask);
  if (number === undefined || length === undefined) return undefined;
  const size = 2 ** (32 - length);
  const first = Math.floor(number / size) * size;
  return { first, last: first + size - 1 };
}

/** A device can have this address in the network. */
export function isHostIn(network: Network | undefined, address: string): boolean {
  const number = toNumber(address);
  return network !== undefined && number !== undefined && number > network.first && number < network.last;
}
