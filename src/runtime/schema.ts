import * as v from "valibot";
import { isRecord } from "./paths";

/** Describes data from outside the app. It only checks: defaults and transformations are not applied. */
export type Schema<Value = unknown> = v.GenericSchema<Value>;
export type Infer<S extends Schema> = v.InferOutput<S>;

/** A text typed by the values that the app knows. Any text passes the check: newer firmware has more of them. */
export const oneOf = <Name extends string>() => v.string() as unknown as Schema<Name>;

const lenient = new WeakSet<Schema>();

/**
 * A list that is only read: its bad entries are skipped, and a missing one is empty. Never for a list that is written
 * back whole: what was skipped would be deleted.
 */
export function lenientArray<Item extends Schema>(item: Item) {
  const schema = v.array(item);
  lenient.add(schema);
  return schema;
}

/** The value itself if it fits the schema, perhaps without its gaps, unknown fields included; else undefined. */
export function conform<S extends Schema>(schema: S, value: unknown): Infer<S> | undefined {
  // Valibot takes a list for an object whose fields are all absent.
  if (Array.isArray(value) && ["object", "loose_object", "record"].includes(schema.type)) return undefined;
  if (v.is(schema, value)) return value;
  // Only a field may be missing: an answer or a stored list that is not there is no empty one.
  if (isMissing(value) || (schema.type === "array" && !Array.isArray(value))) return undefined;
  const rest = withoutGaps(schema, value);
  return v.is(schema, rest) ? rest : undefined;
}

/** The same for a JSON text. */
export function parseJson<S extends Schema>(schema: S, text: string): Infer<S> | undefined {
  try {
    return conform(schema, JSON.parse(text));
  } catch {
    return undefined;
  }
}

/** Where a value differs from its schema, for the log. It names the field and never the value. */
export const mismatch = (schema: Schema, value: unknown): string =>
  v
    .safeParse(schema, withoutGaps(schema, value), { abortEarly: true })
    .issues?.map((issue) => v.getDotPath(issue))[0] ?? "(root)";

/**
 * To some senders an empty list, an empty record and nothing are one thing, and any of them may arrive for any other. The
 * schema tells which was meant. Lenient lists are filled in and sifted.
 */
function withoutGaps(schema: Schema, value: unknown): unknown {
  const { type, item, entries, wrapped, options } = schema as {
    type: string;
    item?: Schema;
    entries?: Record<string, Schema>;
    wrapped?: Schema;
    options?: Schema[];
  };
  if (wrapped) {
    const rest = isMissing(value) ? undefined : withoutGaps(wrapped, value);
    return isEmpty(value) && !v.is(wrapped, rest) ? undefined : rest;
  }
  // Some write a number as a text, and none as an empty one.
  if (type === "number" && typeof value === "string") return value.trim() ? Number(value) : undefined;
  if (type === "union" && !v.is(schema, value))
    return options?.map((option) => conform(option, value)).find((fit) => fit !== undefined) ?? value;
  if (item) {
    const isLenient = lenient.has(schema);
    // As an empty list, one that was left out could be written back over what the sender holds.
    const list = isEmpty(value) && (isLenient || value !== undefined) ? [] : value;
    if (!Array.isArray(list)) return list;
    if (!isLenient) return list.map((entry) => withoutGaps(item, entry));
    return list.map((entry) => conform(item, entry)).filter((entry) => entry !== undefined);
  }
  const given = isEmpty(value) ? {} : value;
  if (!entries || !isRecord(given)) return value;
  const record = { ...given };
  for (const [name, entry] of Object.entries(entries)) {
    record[name] = withoutGaps(entry, given[name]);
    if (record[name] === undefined) delete record[name];
  }
  return record;
}

const isMissing = (value: unknown): value is null | undefined => value === null || value === undefined;

/** Nothing, `{}` or `[]` */
export const isEmpty = (value: unknown): boolean =>
  isMissing(value) || (typeof value === "object" && Object.keys(value).length === 0);
