export interface NodeVersions {
  name: string;
  hardwareVersion: string | undefined;
  current: string;
  /** Nothing for a node that is up to date */
  offered: string | undefined;
}

export interface VersionRow {
  currentFwVersion: string;
  fwUpdateVersion: string;
  routerNames: string[];
}

/** One row for each pair of versions. Names are given only where the nodes are not all alike. */
export function versionList(nodes: readonly NodeVersions[]): VersionRow[] {
  const rows = new Map<string, VersionRow>();
  for (const { name, current, offered } of nodes) {
    if (offered === undefined) continue;
    const key = `${current} ${offered}`;
    const row = rows.get(key) ?? { currentFwVersion: current, fwUpdateVersion: offered, routerNames: [] };
    row.routerNames.push(name);
    rows.set(key, row);
  }
  const isMixed = new Set(nodes.map(({ hardwareVersion }) => hardwareVersion)).size > 1;
  return [...rows.values()].map((row) => (isMixed || rows.size > 1 ? row : { ...row, routerNames: [] }));
}
