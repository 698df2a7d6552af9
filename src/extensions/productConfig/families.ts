import { isMeshRouter, isNodeModel, treatAsModel } from "../../corvex-lib/corvex-util/nodes";
import { findDeviceIcon } from "../../corvex-lib/device-manager/icons";

/** `nimbra`: a mesh node. `mesh`: a router that heads a mesh. `router`: any other. */
export type ModelType = "nimbra" | "mesh" | "router";

const defaultModel = "QX300";

export const updateModelNumber = (modelNumber?: string): string =>
  treatAsModel(modelNumber) || modelNumber || defaultModel;

export function getModelTypeByModelNumber(modelNumber?: string): ModelType {
  const model = updateModelNumber(modelNumber);
  if (isMeshRouter(model)) return "mesh";
  return isNodeModel(model) ? "nimbra" : "router";
}

type Variants = Readonly<Record<string, string>>;

/** Within each family the models that look different, and how the others look. */
const families: readonly [letters: string, variants: Variants, others: string][] = [
  ["TP", { TP200: "_brivo", TP220: "_lindrax", TP240: "_quendel" }, ""],
  ["TS", { TS900: "_sprax", TS910: "_sprax" }, ""],
  [
    "RK",
    {
      ...{ RK110: "_dulmar", RK3300: "_korvath", RK4150: "_pexil" },
      ...{ RK610: "_runnet", RK630: "_morsket", RK7700: "_wistro" },
    },
    "_tandrel",
  ],
  [
    "TR",
    {
      ...{ TR120: "_mevrik", TR230: "_olvast", TR3300: "_frelany" },
      ...{ TR3400: "_gastov", TR570: "_yurmix", TR410: "_cendra" },
    },
    "_plovix",
  ],
  ["RV", { RV7150: "_hestrol" }, ""],
];

/** Names the overlay of a product's texts and pictures, beside its colour. */
export function getSuffixByModelNumber(modelNumber?: string): string {
  const model = updateModelNumber(modelNumber);
  if (model.endsWith("P")) return "_p";
  if (model.includes("QX100")) return "_zu";
  const upper = model.toUpperCase();
  const [, variants = {}, others = ""] = families.find(([letters]) => upper.includes(letters)) ?? [];
  const variant = Object.keys(variants).find((number) => upper.includes(number));
  return variant ? (variants[variant] ?? "") : others;
}

/** Black housings have their own pictures. */
export const getColorByModelNumber = (modelNumber?: string): string =>
  updateModelNumber(modelNumber).endsWith("B") ? "_blk" : "";

export const getFullSuffixByModelNumber = (modelNumber?: string): string =>
  getSuffixByModelNumber(modelNumber) + getColorByModelNumber(modelNumber);

/** The key of the router's picture in lists, as the router itself names it. */
export const getRouterIconFromModel = (modelNumber?: string): string | undefined =>
  modelNumber && findDeviceIcon({ model: { deviceType: "Infrastructure", modelNumber } });
