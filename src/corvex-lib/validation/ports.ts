/*
 * Compares the last port of a range as a number with the first, which is found by name among the
 * attributes; equal ports pass, as does an empty first port.
 */
import { text } from "../../runtime/text/translate";
import { type Rule, unlessEmpty } from "./rule";

type Ports = Readonly<Record<string, string>>;

/** The last port of a range, held against its first. */
const after = (first: string): Rule<Ports> => ({
  fn: unlessEmpty((value, ports) => !ports[first] || Number(value) >= Number(ports[first])),
  message: text("The last port must not be lower than the first."),
});

export const portRules = {
  afterFirstExternalPort: after("firstExternalPort"),
  afterFirstTriggerPort: after("firstTriggerPort"),
  afterFirstForwardedPort: after("firstForwardedPort"),
};
