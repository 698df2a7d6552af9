import publicIcon from "icon:public";
import publicOff from "icon:public_off";
import bridge from "icon:swap_horiz";
import { html } from "lit-html";
import { icon } from "../../../partials/icon";
import { markup, t } from "../../../runtime/text/translate";
import { type Glance, nameless } from "./glance";

interface Hero extends Glance {
  isOnline: boolean;
}

/** From the internet to the devices in one line: all is well, or where it breaks. */
export function hero({ routerName = nameless(), devices, isInBridgeMode, isOnline }: Hero) {
  // A name in another script keeps its own direction.
  const name = { routerName: html`<bdi>${routerName}</bdi>` };
  return html`
    <div class="hero ${isOnline ? "online" : "offline"}">
      <p class="networkName ${routerName.length > 20 ? "long" : ""}" role="status">
        ${
          isOnline
            ? markup("{routerName} is <span>Online</span>", name)
            : markup("{routerName} is <span>Offline</span>", name)
        }
      </p>
      <div class="way">
        <div class="figure internet">
          <span class="disc">${icon(isOnline ? publicIcon : publicOff)}</span>
          <span class="caption">${t("Internet")}</span>
        </div>
        <span class="line"></span>
        ${isInBridgeMode ? bridgeFigure() : devicesFigure(devices)}
      </div>
    </div>
  `;
}

const bridgeFigure = () => html`
  <div class="figure bridgeMode">
    <span class="disc">${icon(bridge)}</span>
    <span class="caption">${t("Bridge Mode")}</span>
  </div>
`;

const devicesFigure = (devices: number | undefined) => html`
  <button class="figure devices nonBridgeMode" ?disabled=${devices === undefined}>
    <span class="disc">
      ${devices === undefined ? html`<span class="spinner"></span>` : html`<span class="count ${devices > 99 ? "long" : ""}">${devices}</span>`}
    </span>
    <span class="caption">${t("Devices")}</span>
  </button>
`;
