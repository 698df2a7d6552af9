import { svg } from "lit-html";
import { settings } from "../runtime/settings";

/** The maker's mark: a V that sends. */
export const symbol = () => svg`
  <svg class="makerSymbol" viewBox="0 0 40 40" role="img" aria-label=${settings.manufacturer}>
    <path
      d="M5 10 20 35 35 10M13 10.5a10.5 10.5 0 0 1 14 0"
      fill="none" stroke="currentcolor" stroke-width="5" stroke-linecap="round" stroke-linejoin="round"
    />
  </svg>
`;
