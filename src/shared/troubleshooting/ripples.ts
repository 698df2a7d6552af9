import { html } from "lit-html";
import "./ripples.css";

/** A product's picture, with three circles that spread from it while the app waits for the product. */
export const ripples = (picture: string) => html`
  <div class="ripples" aria-hidden="true"><i></i><i></i><i></i><img src=${picture} alt="" /></div>
`;
