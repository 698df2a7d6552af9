import { type Answers, StoredAnswers, separateSecrets } from "../corvex-lib/corvex-vrex/secrets";
import type { Application } from "../runtime/application";
import { host } from "../runtime/device";
import { reportFailure } from "../runtime/failures";
import type { Sandbox } from "../runtime/sandbox";
import { parseJson } from "../runtime/schema";
import { local, type StoreChange, session, storeChanges } from "../runtime/store";

/** A change that the host pushes: fields of its document event. */
interface HostChange {
  storageType: "localStorage" | "sessionStorage";
  key?: string | null;
  value?: string | null;
}

/** The kept answers of the router protocol, by serial number. They change often and are large. */
const answersKey = "dataCache";
const answersPause = 2000;
/** Kept for a restart within the app; the host has a log of its own. */
const unmirrored = "beforeRestartLog";

let sandbox: Sandbox | undefined;
let waitingAnswers: StoreChange | undefined;
let timer: ReturnType<typeof setTimeout> | undefined;

/** The host reads the same keys as the web part, so it hears of every change. */
function mirror(change: StoreChange): void {
  const concernsAnswers = change.store === "local" && (change.key === answersKey || change.key === null);
  if (concernsAnswers) waitingAnswers = undefined;
  if (!host() || change.key === unmirrored) return;
  if (concernsAnswers && change.value !== null) mirrorLater(change);
  else send(change);
}

function mirrorLater(change: StoreChange): void {
  waitingAnswers = change;
  if (timer !== undefined) return;
  timer = setTimeout(() => {
    timer = undefined;
    if (waitingAnswers) send(waitingAnswers);
    waitingAnswers = undefined;
  }, answersPause);
}

function send({ store, key, value }: StoreChange): void {
  const data = key === answersKey && value !== null ? mirrorable(value) : value;
  if (data === undefined) return;
  host()?.receiveWebViewData({ type: store === "local" ? "storage" : "session", key, data });
}

/** What the host may have of the kept answers; nothing while the present router's device list is not there. */
function mirrorable(text: string): string | undefined {
  const routers = withoutSecrets(text);
  const present = routers?.[sandbox?.connectivity?.getCredentials().serialNumber ?? ""] ?? {};
  const hasDevices = Object.entries(present)
    .filter(([action]) => action.includes("GetDevices"))
    .every(([, { output }]) => (output as { devices?: unknown[] } | undefined)?.devices?.length);
  return routers && hasDevices ? JSON.stringify(routers) : undefined;
}

/** Answers that hold a password live in the secure store alone. */
function withoutSecrets(text: string): Record<string, Answers> | undefined {
  const stored = parseJson(StoredAnswers, text);
  if (!stored) return undefined;
  const routers = Object.entries(stored);
  return Object.fromEntries(routers.map(([serial, answers]) => [serial, separateSecrets(answers).plain]));
}

/** The host's own changes are not sent back to it. */
function applyHostChange({ storageType, key, value }: HostChange): void {
  const fromBridge = { fromBridge: true };
  const store = storageType === "localStorage" ? local : session;
  if (store === local && (!key || key === answersKey)) waitingAnswers = undefined;

  if (!key) store.clear(fromBridge);
  else if (!value) store.remove(key, fromBridge);
  else if (key !== answersKey) store.set(key, value, fromBridge);
  else {
    const routers = withoutSecrets(value);
    if (routers) store.set(key, routers, fromBridge);
    else reportFailure("the host sent kept answers that cannot be read", "");
  }
}

// From the first moment on, so that no extension writes past the host.
storeChanges.on("change", mirror);

export const storageOverrides = {
  initialize(app: Application): void {
    sandbox = app.sandbox;
    document.addEventListener("storageChange", (event) => applyHostChange(event as unknown as HostChange));
  },
};
