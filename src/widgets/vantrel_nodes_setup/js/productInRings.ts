import { html } from "lit-html";
import { getPictureByModelNumber } from "../../../extensions/productConfig/pictures";
import { productConfig } from "../../../extensions/productConfig/productConfig";

/** The product at work, while the app waits for it */
export const productInRings = () =>
  html`<div class="checkRings"><img src=${getPictureByModelNumber(productConfig.modelNumber)} alt="" /></div>`;
