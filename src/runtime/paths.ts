/** Reads and writes in nested records by dotted paths such as `settings.wpaPersonalSettings.passphrase`. */

type Leaf = string | number | boolean | null | undefined | Function | Date | readonly unknown[];
type Step = [never, 0, 1, 2, 3, 4];

/** Every dotted path of a record, down to five levels. */
export type Path<T, Depth extends number = 4> = [Depth] extends [never]
  ? never
  : T extends Leaf
    ? never
    : {
        [Key in keyof T & string]: Key | `${Key}.${Path<NonNullable<T[Key]>, Step[Depth]>}`;
      }[keyof T & string];

export type PathValue<T, P extends string> = P extends keyof T
  ? T[P]
  : P extends `${infer Key}.${infer Rest}`
    ? Key extends keyof T
      ? PathValue<NonNullable<T[Key]>, Rest> | Extract<T[Key], undefined>
      : never
    : never;

export type Container = Record<string, unknown>;

export const isRecord = (value: unknown): value is Container =>
  typeof value === "object" && value !== null && !Array.isArray(value) && isPlain(value);

function isPlain(value: object): boolean {
  const prototype = Object.getPrototypeOf(value);
  return prototype === Object.prototype || prototype === null;
}

export function readPath(from: unknown, path: string): unknown {
  let value = from;
  for (const key of path.split(".")) {
    if (typeof value !== "object" || value === null || !Object.hasOwn(value, key)) return undefined;
    value = (value as Container)[key];
  }
  return value;
}

export function hasPath(from: unknown, path: string): boolean {
  const cut = path.lastIndexOf(".");
  const parent = cut < 0 ? from : readPath(from, path.slice(0, cut));
  return typeof parent === "object" && parent !== null && Object.hasOwn(parent, path.slice(cut + 1));
}

/** A copy of the record with one path written; everything beside the path is shared with the old one. */
export function withPath<T>(from: T, path: string, value: unknown): T {
  const [key = "", ...rest] = path.split(".");
  const next = rest.length > 0 ? withPath(childOf(from, key, rest[0]), rest.join("."), value) : value;
  return replaceMember(from, key, next);
}

/** A copy of the record without the path. */
export function withoutPath<T>(from: T, path: string): T {
  if (!hasPath(from, path)) return from;
  const [key = "", ...rest] = path.split(".");
  if (rest.length > 0) return replaceMember(from, key, withoutPath((from as Container)[key], rest.join(".")));
  if (Array.isArray(from)) return from.filter((_, index) => String(index) !== key) as T;
  const { [key]: _removed, ...others } = from as Container;
  return others as T;
}

function childOf(from: unknown, key: string, nextKey = ""): unknown {
  const child = typeof from === "object" && from !== null ? (from as Container)[key] : undefined;
  if (typeof child === "object" && child !== null) return child;
  return /^\d+$/.test(nextKey) ? [] : {};
}

function replaceMember<T>(from: T, key: string, value: unknown): T {
  if (Array.isArray(from)) {
    const copy = [...from];
    copy[Number(key)] = value;
    return copy as T;
  }
  return { ...(from as Container), [key]: value } as T;
}

/** Without the members that were left empty, and without records of which nothing is left. */
export function filled<T>(value: T): T {
  if (!isRecord(value)) return value;
  const members = Object.entries(value)
    .map(([key, member]) => [key, filled(member)] as const)
    .filter(([, member]) => member !== "" && member !== undefined && !isEmptyRecord(member));
  return Object.fromEntries(members) as T;
}

const isEmptyRecord = (value: unknown): boolean => isRecord(value) && Object.keys(value).length === 0;

/** Deep equality, without building copies. */
export function isEqual(a: unknown, b: unknown): boolean {
  if (Object.is(a, b)) return true;
  if (Array.isArray(a) && Array.isArray(b)) {
    return a.length === b.length && a.every((item, index) => isEqual(item, b[index]));
  }
  if (!isRecord(a) || !isRecord(b)) return false;
  const keys = Object.keys(a);
  return (
    keys.length === Object.keys(b).length &&
    keys.every((key) => Object.hasOwn(b, key) && isEqual(a[key], b[key]))
  );
}

/**
 * The new value, with every unchanged part taken from the old one. Comparing by identity then finds the real
 * changes: a poll of 300 unchanged devices returns the old object.
 */
export function shareUnchanged<T>(old: unknown, next: T): T {
  if (Object.is(old, next)) return next;
  if (Array.isArray(next)) {
    if (!Array.isArray(old)) return next;
    const shared = next.map((item, index) => shareUnchanged(old[index], item));
    return (
      shared.length === old.length && shared.every((item, index) => Object.is(item, old[index]))
        ? old
        : shared
    ) as T;
  }
  if (!isRecord(next) || !isRecord(old)) return next;
  const shared: Container = {};
  let same = Object.keys(old).length === Object.keys(next).length;
  for (const [key, value] of Object.entries(next)) {
    shared[key] = shareUnchanged(old[key], value);
    same &&= Object.hasOwn(old, key) && Object.is(shared[key], old[key]);
  }
  return (same ? old : shared) as T;
}

/** The dotted paths at which two records differ, each before the paths below it. */
export function changedPaths(before: unknown, after: unknown, prefix = ""): string[] {
  if (Object.is(before, after)) return [];
  const here = prefix === "" ? [] : [prefix];
  if (!isRecord(before ?? {}) || !isRecord(after ?? {})) return here;
  const from = (before ?? {}) as Container;
  const to = (after ?? {}) as Container;
  const below = [...new Set([...Object.keys(from), ...Object.keys(to)])].flatMap((key) =>
    changedPaths(from[key], to[key], prefix === "" ? key : `${prefix}.${key}`),
  );
  return [...here, ...below];
}
