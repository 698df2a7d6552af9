import { html } from "lit-html";
import { type Areas, card, closeButton } from "./template";

/** A small dialog with a cross, for removals: `baseTemplate: removeNodePopupTemplate`. */
export const removeNodePopupTemplate = (areas: Areas) => html`${closeButton()} ${card(areas)}`;
