import { type Container, hasPath, readPath, withoutPath, withPath } from "../../runtime/paths";

/** The record with the numbers at the given paths held as texts, as input fields hold them. */
export type WithTexts<Wire, Paths extends string> = {
  [Key in keyof Wire]: Key extends Paths
    ? string
    : BelowKey<Key, Paths> extends never
      ? Wire[Key]
      : WithTexts<NonNullable<Wire[Key]>, BelowKey<Key, Paths>> | Extract<Wire[Key], undefined>;
};

type BelowKey<Key, Paths extends string> = Paths extends `${Key & string}.${infer Rest}` ? Rest : never;

/** "integer" for the wire, "string" for the form. Lists are converted element by element. */
function typeConversion(value: unknown, type: "integer" | "string"): unknown {
  if (value === null || value === undefined) return value;
  if (Array.isArray(value)) return value.map((element) => typeConversion(element, type));
  return type === "integer" ? Number.parseInt(String(value), 10) : String(value);
}

/**
 * A copy of the record with the values at the paths converted. A field that holds no number is left out: as a
 * number it would be nothing that the router understands.
 */
export function fixDataType<T>(record: T, paths: readonly string[], type: "integer" | "string"): T {
  return paths.reduce((fixed, path) => {
    if (!hasPath(fixed, path)) return fixed;
    const value = typeConversion(readPath(fixed, path), type);
    return Number.isNaN(value) ? withoutPath(fixed, path) : withPath(fixed, path, value);
  }, record);
}

/** What an answer brings: a router's `output`, or the whole body of the cloud. A bare "OK" brings nothing. */
export function outputOf(answer: unknown): unknown {
  const fields = (answer ?? {}) as Container;
  return "output" in fields || "result" in fields ? fields.output : answer;
}
