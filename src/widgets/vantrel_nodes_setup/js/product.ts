import { ProductConfig, productConfig } from "../../../extensions/productConfig/productConfig";
import { getTemplateVars } from "../../../extensions/productConfig/templateVars";

const usualNode = new ProductConfig();
usualNode.init();

/** Until the new node has named its model, the app knows no product or only the router that is being replaced. */
const product = () =>
  productConfig.modelNumber && productConfig.modelType !== "router" ? productConfig : usualNode;

/** The texts and pictures of a screen for the product that is being set up */
export const productVars = <Id extends Parameters<typeof getTemplateVars>[0]["screenId"]>(screenId: Id) =>
  getTemplateVars({ screenId }, product());
