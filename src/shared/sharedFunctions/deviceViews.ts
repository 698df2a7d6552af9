import { create } from "../../runtime/create";
import type { Model } from "../../runtime/mvc/model";
import type { View } from "../../runtime/mvc/view";

export interface RowOptions {
  model: Model<never>;
  parentView: View;
}

/** The rows of each list, by the ids of their models */
const rowsOf = new WeakMap<View, ReadonlyMap<unknown, { remove(): void }>>();

/** Makes a row for every model of every group of a list, in place of the earlier ones. The rows find their own place. */
export function createDeviceViews<Row extends View<RowOptions>>(
  list: View & { models: Readonly<Record<string, Iterable<Model<never>>>> },
  RowView: { prototype: Row },
): ReadonlyMap<string | undefined, Row> {
  removeDeviceViews(list);
  const rows = new Map<string | undefined, Row>();
  for (const model of Object.values(list.models).flatMap((group) => [...group])) {
    const options = { sandbox: list.sandbox, model, parentView: list };
    rows.set(model.id, create(RowView, ...([options] as unknown as Parameters<Row["initialize"]>)));
  }
  rowsOf.set(list, rows);
  return rows;
}

export function removeDeviceViews(list: View): void {
  for (const row of rowsOf.get(list)?.values() ?? []) row.remove();
  rowsOf.delete(list);
}
