import { html, nothing } from "lit-html";
import { helpLink } from "../../../../extensions/ui/help";
import { t } from "../../../../runtime/text/translate";
import { isMixedNetworkEnvironment } from "../../../../shared/sharedFunctions/nodes";

/** What both light screens show around their setting */
export const lightTemplate = (setting: unknown) => html`
  ${isMixedNetworkEnvironment() ? html`<p class="explanation">${t("Your network has different types of nodes. This feature may not be supported on all of them.")}</p>` : nothing}
  ${setting}
  ${helpLink(t("What does the light on my node mean?"))}
`;
