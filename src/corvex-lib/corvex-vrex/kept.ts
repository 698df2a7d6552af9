import { type TransactionMember, transactionPath, type VrexAnswer } from "./actions";
import type { AnswerCache, KeptAnswer } from "./cache";
import type { CacheMode, ClientOptions, RequestOptions } from "./contract";
import { pathOf } from "./reads";

/** Default time for which a cached answer is fresh: until shortly before the next poll. */
const usualFreshness = 60_000;

/** Device information lists the router's services, so it is always cached. */
const isKept = (action: string, { supportedForCaching }: ClientOptions): boolean =>
  supportedForCaching[action] === true || action === "/core/GetDeviceInfo";

/** Only a request without fields is cached: one with fields may get a partial or different answer. */
const asksForAll = (request: unknown): boolean => Object.keys(request as object).length === 0;

export const mayKeep = (action: string, { noCaching, supportedForCaching }: RequestOptions): boolean =>
  !noCaching && supportedForCaching !== false && supportedForCaching?.[action] !== false;

export function keepAnswer(
  cache: AnswerCache,
  options: ClientOptions,
  action: string,
  request: unknown,
  answer: VrexAnswer,
): void {
  if (answer.result !== "OK") return;
  if (action === transactionPath) {
    (request as TransactionMember[]).forEach((member, index) => {
      const response = answer.responses?.[index];
      if (response) keepAnswer(cache, options, pathOf(member), member.request, response);
    });
  } else if (asksForAll(request) && isKept(action, options)) cache.keep(action, answer);
}

/** The cached answer to a request, if one may be used. */
export function keptAnswer(
  cache: AnswerCache,
  options: ClientOptions,
  action: string,
  request: unknown,
  way: RequestOptions,
): VrexAnswer | undefined {
  const mode = options.appCaching;
  if (way.cacheOverrides?.[action]) return way.cacheOverrides[action];
  if (!mayKeep(action, way) || way.rejectResponse || way.requiredResponse || mode === "refreshCache") return;
  if (action !== transactionPath)
    return asksForAll(request) ? usable(cache, options, action, mode) : undefined;
  if (!mode) return;
  const responses = (request as TransactionMember[]).map(
    (member) => asksForAll(member.request) && usable(cache, options, pathOf(member), mode),
  );
  return responses.every((response) => !!response) ? { result: "OK", responses } : undefined;
}

function usable(
  cache: AnswerCache,
  options: ClientOptions,
  action: string,
  mode: CacheMode,
): KeptAnswer | undefined {
  const kept = cache.data[action];
  if (!kept || !isKept(action, options)) return undefined;
  const { expirationTime = usualFreshness, useOnStartup = true } = options.cacheSettings[action] ?? {};
  if (mode === "forceCache" || (mode === "useCache" && useOnStartup)) return kept;
  const age = Date.now() - (kept.keptAt ?? 0);
  return age >= 0 && age < expirationTime ? kept : undefined;
}
