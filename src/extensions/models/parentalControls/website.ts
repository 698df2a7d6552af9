/*
 * Holds one site address while it is entered and validates it: a shared rule set demands a domain,
 * and a check against the model's own `currentSites` keeps a site from being entered twice.
 */
import { trimBlockedDomain } from "../../../corvex-lib/corvex-util/parentalControls";
import { ruleSetInterop } from "../../../corvex-lib/validation";
import { firewallFields } from "../../../corvex-lib/vrex-field-config/firewall";
import { t, text } from "../../../runtime/text/translate";
import { VantrelModel } from "../vantrelModel";

interface Website {
  url: string;
  /** Bytes that the router takes */
  maxRuleBlockedURLLength: number;
  /** The sites that are in the list already */
  currentSites: readonly string[];
}

/** A site that is being entered */
export class WebsiteModel extends VantrelModel<Website> {
  readonly checkAllValidationRules = true;
  override defaults = (): Website => ({ url: "", maxRuleBlockedURLLength: 0, currentSites: [] });
  override validation = {
    url: {
      ...ruleSetInterop.requiredDomain("computeValue"),
      // The entry is trimmed before the comparison but the listed sites are not, so `currentSites`
      // has to hold them in trimmed form for a repeat to be noticed.
      fn: (url: unknown) =>
        this.get("currentSites").includes(trimBlockedDomain(String(url)))
          ? t("This website already exists in this list.")
          : undefined,
    },
  };
  override fieldConfig = { url: firewallFields["url"] ?? {} };
  override formBuilderExtend = () => ({ url: { edit: { label: text("Enter site address") } } });
}
