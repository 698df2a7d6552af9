import * as v from "valibot";
import { Lazy } from "../../runtime/lazy";
import { conform, isEmpty, mismatch, parseJson } from "../../runtime/schema";
import { malformed, malformedAnswer } from "../../vrex-js/failure";
import type { Family } from "./actionFamilies";
import { type TransactionMember, transactionPath, type VrexAnswer } from "./actions";
import { pathOf, pathsOf } from "./reads";
import type { Answers } from "./secrets";

/** The list of all files is long, and nothing is asked of a router before the first screen. */
const list = new Lazy(() => import("./actionFamilies"));
const loaded = new Map<string, Promise<Family>>();

const familyOf = (action: string): Promise<Family | undefined> =>
  list.use(({ families }) => {
    const file = `./actions${action.slice(0, action.lastIndexOf("/"))}.ts`;
    const family = loaded.get(file) ?? families[file]?.();
    if (family) loaded.set(file, family);
    family?.catch(() => loaded.delete(file));
    return family;
  });

/** Starts loading the schemas for a request, so that they are there when its answer comes. */
export function loadSchemas(action: string, request: unknown): void {
  for (const path of pathsOf(action, request)) familyOf(path).catch(() => {});
}

/** A poll without changes returns the same answer object, which is checked only once. */
const passed = new WeakMap<VrexAnswer, VrexAnswer>();

/** The answer, if its shape is right. Else it throws, and of a transaction names the members that are wrong. */
export async function checked(action: string, request: unknown, answer: VrexAnswer): Promise<VrexAnswer> {
  if (answer.result !== "OK") return answer;
  if (action !== transactionPath) {
    const sound = await soundAnswer(action, answer);
    if (sound) return sound;
    throw malformed();
  }
  const responses = await Promise.all(
    (request as TransactionMember[]).map((member, at) => soundAnswer(pathOf(member), answer.responses?.[at])),
  );
  if (responses.every((response) => response !== undefined)) return { ...answer, responses };
  throw malformed({
    responses: responses.map((response) => ({ result: response ? "OK" : malformedAnswer })),
  });
}

/** Of answers from storage or from the iOS host, those whose shape is right. */
export async function soundAnswers(answers: Answers): Promise<Answers> {
  const entries = await Promise.all(
    Object.entries(answers).map(async ([action, answer]) => [
      action,
      await soundAnswer(action, unpacked(answer)),
    ]),
  );
  return Object.fromEntries(entries.filter(([, answer]) => answer));
}

/** The iOS host may hold an output as its JSON text. */
const unpacked = (answer: VrexAnswer): VrexAnswer =>
  typeof answer.output === "string" ? { ...answer, output: parseJson(v.unknown(), answer.output) } : answer;

async function soundAnswer(action: string, answer: VrexAnswer | undefined): Promise<VrexAnswer | undefined> {
  if (answer?.result !== "OK") return undefined;
  const schema = (await familyOf(action))?.[action]?.output;
  if (!schema) return answer;
  if (passed.has(answer)) return passed.get(answer);
  // A router leaves out an output that has no fields, or takes it for an empty list.
  const given = isEmpty(answer.output) ? {} : answer.output;
  const output = conform(schema, given);
  if (output === undefined) {
    console.warn(`Malformed answer of ${action} at ${mismatch(schema, given)}`);
    return undefined;
  }
  const sound = output === answer.output ? answer : { ...answer, output };
  passed.set(answer, sound);
  return sound;
}
