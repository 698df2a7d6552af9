import { html } from "lit-html";

/** A text that breaks into lines anywhere but within "Wi-Fi". */
export const unbroken = (text: string) =>
  html`${text.split(/(Wi-Fi)/).map((part) => (part === "Wi-Fi" ? html`<span class="unbroken">${part}</span>` : part))}`;
