import node from "icon:nest_wifi_pro";
import router from "icon:router";
import type { SVGTemplateResult } from "lit-html";

/** The maker's own products: the nodes of its meshes, and its routers */
export const products: ReadonlyMap<string, SVGTemplateResult> = new Map([
  ...["QX300", "QX100", "TP200", "TP220", "TP240", "TR120", "TR230", "TR410", "TS900"].map(
    (model) => [model, node] as const,
  ),
  ...["RK110", "RK610", "RK3300", "RK4150", "RK5500", "RK7700", "RV7150", "TR570"].map(
    (model) => [model, router] as const,
  ),
]);

/** Apart from the device icons, so that the sign-in screens need not load them all. */
export const routerIconOf = (modelNumber = ""): SVGTemplateResult =>
  products.get(modelNumber.toUpperCase()) ?? router;
