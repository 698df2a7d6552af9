import type { Application } from "../../runtime/application";
import {
  getColorByModelNumber,
  getModelTypeByModelNumber,
  getRouterIconFromModel,
  getSuffixByModelNumber,
  type ModelType,
  updateModelNumber,
} from "./families";

declare module "../../runtime/sandbox" {
  interface Sandbox {
    productConfig: ProductConfig;
    ProductConfig: typeof ProductConfig;
  }
}

/**
 * Which product the app talks to, or, in an instance of one's own, which product a screen is about. What a screen
 * says and shows for it comes late, with the screen: see `getTemplateVars`.
 */
export class ProductConfig {
  /** Missing until the product is known. */
  modelNumber: string | undefined;
  hardwareVersion = "1";
  modelType: ModelType = "nimbra";
  suffix = "";
  color = "";

  readonly init = (modelNumber?: string, hardwareVersion = "1"): void => {
    this.modelNumber = updateModelNumber(modelNumber);
    this.hardwareVersion = hardwareVersion || "1";
    this.modelType = getModelTypeByModelNumber(modelNumber);
    this.suffix = getSuffixByModelNumber(modelNumber);
    this.color = getColorByModelNumber(modelNumber);
  };

  get icon(): string | undefined {
    return getRouterIconFromModel(this.modelNumber);
  }
}

/** Exists from the start, for modules that load before the extensions. */
export const productConfig = Object.assign(new ProductConfig(), {
  initialize(app: Application): void {
    app.sandbox.productConfig = productConfig;
    app.sandbox.ProductConfig = ProductConfig;
  },
});
