import * as v from "valibot";
import type { Infer, Schema } from "../../runtime/schema";
import type { Action, Empty } from "./actions";

/** An action as its family declares it. The request is a type only: the app builds it itself. */
export interface Declaration<Request = unknown, Output = unknown> {
  /** Absent where the app reads nothing of the answer's `output` */
  output?: Schema<Output>;
  /** Never set; carries the type */
  request?: Request;
}

/** The entries of `VrexActions` for a family's declarations. */
export type ActionsOf<Family> = {
  [Path in keyof Family]: Family[Path] extends Declaration<infer Request, infer Output>
    ? Action<Request, Output>
    : never;
};

type Shape = Schema | v.ObjectEntries;
type OutputOf<S extends Shape> = S extends Schema
  ? Infer<S>
  : S extends v.ObjectEntries
    ? Infer<v.ObjectSchema<S, undefined>>
    : never;

/** An action with a request and an output: `takes<{ id: string }>().gives({ name: v.string() })`. */
export const takes = <Request>() => ({
  gives: <S extends Shape>(shape: S): Declaration<Request, OutputOf<S>> => ({
    output: ("~run" in shape ? shape : v.object(shape)) as Schema<OutputOf<S>>,
  }),
});

/** An action without a request. Its output is given as a schema, or as the fields of one. */
export const read = takes<Empty>().gives;

/** An action without an output. */
export const write = <Request = Empty>(): Declaration<Request, Empty> => ({});
