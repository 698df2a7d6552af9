/*
 * Checks buildTree by writing the links between nodes as a short string and comparing the result,
 * drawn as nested brackets, with the expected text.
 */
import { expect, test } from "vitest";
import { type Branch, buildTree, type Linked } from "./tree";

const drawn = (branches: Branch<Linked>[]): string =>
  branches
    .map(({ node, children }) => node.id + (children.length > 0 ? `(${drawn(children)})` : ""))
    .join(" ");

test.each([
  ["a child listed before its parent", "r a>b b>c c>r", "r(c(b(a)))"],
  ["an unknown parent, and none", "r a>x b", "r(a b)"],
  ["a loop, with a node that hangs on it", "r a>b b>a c>a", "r(a(c) b)"],
  ["a node that is its own parent", "r a>a", "r(a)"],
  ["a root that names a parent", "r>a a>r", "r(a)"],
  ["no root", "a>r b>a", "a(b)"],
])("every node stands once in the tree: %s", (_, links, expected) => {
  // "a>b" gives id a with parentId b, while a bare "b" has no second part and so an undefined
  // parentId.
  const nodes = links.split(" ").map((link) => ({ id: link.charAt(0), parentId: link.split(">")[1] }));
  expect(drawn(buildTree(nodes, "r"))).toBe(expected);
});
