import { secureStore } from "../../plugins/secure-store";
import { parseJson } from "../../runtime/schema";
import { type Answers, StoredAnswers } from "./secrets";

/** Cached answers that contain secrets, by serial number. Without a secure store they stay in memory. */
type Routers = Record<string, Answers>;

const key = "dataCache";
let last: Promise<unknown> = Promise.resolve();

/** Serializes access: a save in progress could otherwise restore what a log-out removes. */
function inTurn<T>(work: (routers: Routers) => T | Promise<T>): Promise<T> {
  const next = last.then(async () => work(parse(await secureStore.getObject(key))));
  last = next.catch(() => {});
  return next;
}

const parse = (stored = ""): Routers => parseJson(StoredAnswers, stored) ?? {};

export const read = (serialNumber: string): Promise<Answers> =>
  inTurn((routers) => routers[serialNumber] ?? {}).catch(() => ({}));

/** Writes nothing if the store cannot be read, so that other routers' answers are not lost. */
export const write = (serialNumber: string, answers: Answers): Promise<void> =>
  inTurn(async (routers) => {
    const next = JSON.stringify({ ...routers, [serialNumber]: answers });
    if (next !== JSON.stringify(routers)) await secureStore.setObject(key, next);
  }).catch(() => {});

/** Removes all routers' answers without a serial number, or when the store cannot be read. */
export const remove = (serialNumber?: string): Promise<void> =>
  inTurn(async (routers) => {
    const { [serialNumber ?? ""]: _removed, ...others } = routers;
    const isAny = serialNumber !== undefined && Object.keys(others).length > 0;
    await (isAny ? secureStore.setObject(key, JSON.stringify(others)) : secureStore.removeObject(key));
  }).catch(() => secureStore.removeObject(key));
