import * as v from "valibot";

/** Describes data from outside the app. It only checks: defaults and transformations are not applied. */
export type Schema<Value = unknown> = v.GenericSchema<Value>;
export type Infer<S extends Schema> = v.InferOutput<S>;

/** A text typed by the values that the app knows. Any text passes the check: newer firmware has more of them. */
export const oneOf = <Name extends string>() => v.string() as unknown as Schema<Name>;

const lenient = new WeakSet<Schema>();

/** A list whose bad entries are skipped. Never for a list that is written back whole: they would be deleted. */
export function lenientArray<Item extends Schema>(item: Item) {
  const schema = v.array(item);
  lenient.add(schema);
  return schema;
}

/** The value itself if it fits the schema, unknown fields included; else undefined. */
export function conform<S extends Schema>(schema: S, value: unknown): Infer<S> | undefined {
  // Valibot takes a list for an object whose fields are all absent.
  if (Array.isArray(value) && ["object", "loose_object", "record"].includes(schema.type)) return undefined;
  if (v.is(schema, value)) return value;
  const rest = withoutBadEntries(schema, value);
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
  v.safeParse(schema, value, { abortEarly: true }).issues?.map((issue) => v.getDotPath(issue))[0] ?? "(root)";

function withoutBadEntries(schema: Schema, value: unknown): unknown {
  const { item, entries, wrapped } = schema as {
    item?: Schema;
    entries?: Record<string, Schema>;
    wrapped?: Schema;
  };
  // An optional list is as lenient as the list inside.
  if (wrapped) return withoutBadEntries(wrapped, value);
  if (Array.isArray(value)) {
    if (!item || !lenient.has(schema)) return value;
    return value.map((entry) => conform(item, entry)).filter((entry) => entry !== undefined);
  }
  if (!entries || typeof value !== "object" || value === null) return value;
  return Object.fromEntries(
    Object.entries(value).map(([name, field]) => [
      name,
      entries[name] ? withoutBadEntries(entries[name], field) : field,
    ]),
  );
}
