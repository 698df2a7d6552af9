import mobile from "icon:mobile";
import globe from "icon:public";
import router from "icon:router";
import speed from "icon:speed";
import { html } from "lit-html";
import { icon } from "../../../partials/icon";
import { settings } from "../../../runtime/settings";

export type Step = "waiting" | "ping" | "download" | "upload";

const packets = [0, 1, 2, 3, 4].map(
  (place) => html`<span class="packet" .style=${`--place: ${place}`}></span>`,
);

/** The line from the router or the phone to the internet. During a step of the check packets travel along it. */
export const linePicture = (from: "router" | "device", step?: Step) => html`
  <span class="linePicture" data-step=${step ?? "still"} aria-hidden="true">
    <span class="end near">${icon(from === "router" ? router : mobile)}</span>
    <span class="lane">${packets}</span>
    <span class="end far">${icon(globe)}</span>
  </span>
`;

/** Whose servers the router measures against */
export const providerLogo = () => html`${icon(speed)} ${settings.speedTests.provider.name}`;
