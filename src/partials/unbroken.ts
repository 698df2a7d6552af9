import { html, type TemplateResult } from "lit-html";

/** A text that breaks into lines anywhere but within "Wi-Fi". A template stays as it is. */
export const unbroken = <Content>(text: Content): Content | TemplateResult =>
  typeof text === "string"
    ? html`${text.split(/(Wi-Fi)/).map((part) => (part === "Wi-Fi" ? html`<span class="unbroken">${part}</span>` : part))}`
    : text;
