export { ruleSet, ruleSetInterop } from "./ruleSets";
export { checkRuleSet, failuresOf, type RuleMap, type RuleSet, rule } from "./rules";
