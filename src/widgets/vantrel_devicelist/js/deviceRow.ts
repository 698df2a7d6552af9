import { html, nothing } from "lit-html";
import type { DeviceModel } from "../../../extensions/models/devicelist/deviceModel";
import { listDevice } from "../../../shared/listDevice";

/** Leads to the device's own screen. */
export const deviceRow = ({ id, attributes }: DeviceModel) =>
  html`<button class="row device" data-id=${id}>${listDevice(attributes)}</button>`;

/** The same for a list in which devices can be chosen. Then a tap marks the device, or takes the mark away. */
export const choiceRow = ({ id, attributes }: DeviceModel, choice: "" | "on" | "off" = "") => html`
  <button
    class="row device"
    data-id=${id}
    role=${choice ? "checkbox" : nothing}
    aria-checked=${choice ? String(choice === "on") : nothing}
  >
    <span class="tick"></span>
    ${listDevice(attributes)}
  </button>
`;
