/** "192.168.1.7" as one number, to count on from it. */
const toNumber = (address: string): number =>
  address.split(".").reduce((sum, part) => sum * 256 + Number(part), 0);

export const toAddress = (number: number): string =>
  [24, 16, 8, 0].map((shift) => (number >>> shift) & 255).join(".");

export const isAddress = (text: string): boolean => toAddress(toNumber(text)) === text;

/** The number of the subnet in which an address lies. */
export const subnetStart = (address: string, prefixLength: number): number =>
  toNumber(address) - (toNumber(address) % 2 ** (32 - prefixLength));

export const isInSubnet = (address: string, other: string, prefixLength: number): boolean =>
  isAddress(address) && subnetStart(address, prefixLength) === subnetStart(other, prefixLength);
