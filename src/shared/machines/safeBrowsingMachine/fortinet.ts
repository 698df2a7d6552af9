import type { DeviceInfo } from "../../../corvex-lib/corvex-vrex/actions/core";

/** The parent nodes that can use the Fortinet filter, with the oldest firmware that can */
const compatibilityMap: readonly { parentModel: string; min?: string }[] = [
  { parentModel: "TR410", min: "1.0.5.213402" },
  { parentModel: "TS900", min: "1.0.4.213257" },
  { parentModel: "TS910" },
  { parentModel: "TP200", min: "1.0.2.213420" },
  { parentModel: "TP240" },
];

export function hasFortinet({ modelNumber, firmwareVersion = "" }: Partial<DeviceInfo> = {}): boolean {
  const row = compatibilityMap.find(({ parentModel }) => parentModel === modelNumber);
  return row !== undefined && (row.min === undefined || compareFwVersions(firmwareVersion, row.min) >= 0);
}

const numbersOf = (version: string) =>
  version.split(/[^a-z\d]+/i).map((word) => Number.parseInt(word, 10) || 0);

/** Compares as many words as the first version has. */
function compareFwVersions(version: string, other: string): number {
  const others = numbersOf(other);
  const differences = numbersOf(version).map((number, index) => number - (others[index] ?? -1));
  return Math.sign(differences.find((difference) => difference !== 0) ?? 0);
}
