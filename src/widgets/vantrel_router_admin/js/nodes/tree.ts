export interface Linked {
  id: string;
  /** The node that it connects through */
  parentId?: string | undefined;
}

export interface Branch<Node> {
  node: Node;
  children: Branch<Node>[];
}

/** Whether following the parents from a node leads back to it. */
export function isInLoop(id: string, nodes: readonly Linked[]): boolean {
  const parents = new Map(nodes.map((node) => [node.id, node.parentId]));
  let next = parents.get(id);
  for (let steps = 0; next !== undefined && next !== id && steps < parents.size; steps++)
    next = parents.get(next);
  return next === id;
}

/**
 * Places every node exactly once, in the given order. One whose parent is missing, or that is part of a loop, stands
 * under the root; without a root it is a root itself.
 */
export function buildTree<Node extends Linked>(
  nodes: readonly Node[],
  rootId: string | undefined,
): Branch<Node>[] {
  const branches = new Map(nodes.map((node): [string, Branch<Node>] => [node.id, { node, children: [] }]));
  const roots: Branch<Node>[] = [];
  for (const [id, branch] of branches) {
    const own = isInLoop(id, nodes) ? undefined : branches.get(branch.node.parentId ?? "");
    const parent = id === rootId ? undefined : (own ?? branches.get(rootId ?? ""));
    (parent?.children ?? roots).push(branch);
  }
  return roots;
}
