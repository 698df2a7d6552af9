import type { TemplateResult } from "lit-html";
import { isMeshRouter, isNodeModel, seriesModel } from "../../corvex-lib/corvex-util/nodes";
import { type MarkupText, markup, t } from "../../runtime/text/translate";
import { setupMachine } from "../../shared/machines/setupMachine";
import type { ModelType } from "./families";
import { type ProductConfig, productConfig } from "./productConfig";
import { care } from "./texts/care";
import { lights } from "./texts/lights";
import { setup } from "./texts/setup";

/** By screen id and product kind. A member that is named as a suffix lays its own values over its neighbours. */
const productReplacements = { ...setup, ...lights, ...care };

type Table = typeof productReplacements;
type EntryOf<Id extends keyof Table> = Table[Id][keyof Table[Id]];
type KeysOf<Kinds> = Kinds extends unknown ? Exclude<keyof Kinds, `_${string}`> : never;
type ValueOf<Kinds, Key> = Kinds extends unknown ? (Key extends keyof Kinds ? Kinds[Key] : never) : never;
type DrawnText<Text> = Text extends MarkupText ? TemplateResult : string;
type Drawn<Value> = [Value] extends [string]
  ? DrawnText<Value>
  : { readonly [Key in KeysOf<Value>]?: Drawn<ValueOf<Value, Key>> };

interface Flags {
  readonly suffix: string;
  readonly modelNumber: string | undefined;
  readonly modelNumberLowerCase?: string;
  readonly modelType: ModelType;
  readonly icon: string | undefined;
  readonly isPlugin: boolean;
  readonly isMesh: boolean;
  readonly isNimbra: boolean;
  readonly isRouter: boolean;
  readonly isTR: boolean;
  /** A further node is being added to a mesh. */
  readonly isNth: boolean;
}

interface Entry {
  readonly [key: string]: string | Entry;
}

/**
 * What a screen says and shows for a product: its texts, translated, its pictures as addresses, and flags. Screens
 * import this themselves, so the texts load with them. A view's element gets the product's classes.
 */
export function getTemplateVars<Id extends keyof Table>(
  view: { screenId: Id; el?: HTMLElement },
  product: ProductConfig = productConfig,
): Drawn<EntryOf<Id>> & Flags {
  const { modelNumber, modelType, suffix, color, icon } = product;
  const isNth = setupMachine.context.isChild === true;
  const row: Partial<Record<ModelType, Entry>> = productReplacements[view.screenId];
  const entry = modelNumber ? row[modelType === "mesh" && isNth ? "nimbra" : modelType] : undefined;
  if (modelNumber) view.el?.classList.add(...(modelNumber.match(/\S+/g) ?? []), modelType);
  return {
    ...merge(entry, [suffix, color, suffix + color]),
    ...{ suffix, modelNumber, modelType, icon, isNth },
    ...(modelNumber && { modelNumberLowerCase: modelNumber.toLowerCase() }),
    isPlugin: suffix === "_p",
    isMesh: modelType === "mesh",
    isNimbra: modelType === "nimbra",
    isRouter: modelType === "router",
    isTR: /TR/i.test(modelNumber ?? ""),
  } as Drawn<EntryOf<Id>> & Flags;
}

/** "QX300 Series"; nothing for a model that belongs to no mesh. */
export function getSeriesModel(modelNumber: string): string | undefined {
  const series = (isNodeModel(modelNumber) || isMeshRouter(modelNumber)) && seriesModel(modelNumber);
  return series
    ? t(productReplacements.routerDetails.nimbra.txtSeriesModel, { seriesModel: series })
    : undefined;
}

function merge(entry: Entry = {}, suffixes: readonly string[]): object {
  const layers = [entry, ...suffixes.map((suffix) => entry[suffix])].filter(
    (layer) => typeof layer === "object",
  );
  const values = Object.entries<string | Entry>(Object.assign({}, ...layers));
  return Object.fromEntries(
    values
      .filter(([key]) => !key.startsWith("_"))
      .map(([key, value]) => {
        if (typeof value === "object") return [key, merge(value, suffixes)];
        return [key, key.includes("txt") ? translate(value) : value];
      }),
  );
}

/** Every text of the table stands in the code. */
const translate = (text: string) => (text.includes("<") ? markup(text as MarkupText) : t(text));
