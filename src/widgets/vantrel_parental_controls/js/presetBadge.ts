/*
 * Turns the description of a rule into a small icon when it names a preset. presetBadge() asks
 * presetOf() for the entry in badges, and that entry supplies the drawing, the style class and the
 * label; without an entry nothing is drawn.
 */
import child from "icon:child_care";
import preTeen from "icon:face";
import adult from "icon:person";
import teen from "icon:school";
import { html, nothing } from "lit-html";
import type { ParentalRuleModel } from "../../../extensions/models/parentalControls/rule";
import { hasNetworkSecurity } from "../../../extensions/models/parentalControls/support";
import { bastionFilters } from "../../../extensions/stringsMap/contentFilter";
import { icon } from "../../../partials/icon";
import { t } from "../../../runtime/text/translate";

/**
 * The name serves twice: it is compared with the router's description and translated for the
 * label, so it must stay equal to the router's text.
 */
export const badges = [
  { name: bastionFilters.Child, style: "child", drawing: child },
  { name: bastionFilters["Pre-Teen"], style: "preTeen", drawing: preTeen },
  { name: bastionFilters.Teen, style: "teen", drawing: teen },
  { name: bastionFilters.Adult, style: "adult", drawing: adult },
];

/** The description is the router's text: only these four are presets, and only where there is a content filter. */
export const presetOf = (rule: ParentalRuleModel) =>
  hasNetworkSecurity() ? badges.find(({ name }) => name === rule.get("description")) : undefined;

export function presetBadge(rule: ParentalRuleModel): unknown {
  const preset = presetOf(rule);
  return preset
    ? html`<span class="presetBadge ${preset.style}">${icon(preset.drawing, { label: t(preset.name) })}</span>`
    : nothing;
}
