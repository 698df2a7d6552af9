/*
 * Serves the motion service's requests on top of the engines. Handlers first find the router or
 * engine, which also checks the account and its ownership, then check the body, and only then act.
 * Engine changes are answered with an empty object at once, while their effect comes later on the
 * engine's timers and is pushed to its channel.
 */
import * as v from "valibot";
import type { Router } from "../../router/router";
import { type CloudCall, type CloudService, refuse } from "../service";
import { createEngine, type Engine, engineOf, enginesOf } from "./engine";
import { pushServiceOf } from "./push";

export const motionHost = "motion.vantrel.example";

/**
 * The end of the week, 10,080, is allowed because a period's end is exclusive: [0, 10080] covers
 * the whole week.
 */
const Minute = v.pipe(v.number(), v.integer(), v.minValue(0), v.maxValue(10_080));
/**
 * Unknown keys are refused, which matters because `Engine.write` copies whatever it gets into the
 * settings. A key may be absent but not undefined, so a change cannot blank a setting.
 * `timeInstant` holds start and end in turn, hence the even length.
 */
const Change = v.strictObject({
  overallSensitivity: v.exactOptional(v.pipe(v.number(), v.minValue(1), v.maxValue(100))),
  manualSchedule: v.exactOptional(v.strictObject({ alert: v.boolean() })),
  schedules: v.exactOptional(
    v.array(
      v.strictObject({
        timeInstant: v.pipe(
          v.array(Minute),
          v.check(({ length }) => length > 0 && length % 2 === 0),
        ),
        active: v.boolean(),
      }),
    ),
  ),
  notificationInterval: v.exactOptional(v.pipe(v.number(), v.minValue(0))),
});

/** A router registers with the service once its firmware senses motion. Only its owner may ask about it. */
function routerOf({ cloud, account, headers }: CloudCall, networkId = ""): Router {
  if (!account || !headers.get("X-Vantrel-Client-Type-Id")) refuse("AUTHORIZATION_REQUIRED", 401);
  const router = cloud.routerOf(networkId);
  // An unknown network and a router without motion sensing get the same answer, before ownership
  // is looked at.
  if (!router?.services.offers("/motionsensing/MotionSensing")) return refuse("DEVICE_NOT_FOUND", 404);
  const isOwner = cloud.networks.some(
    (network) => network.networkId === networkId && network.owner === account,
  );
  return isOwner ? router : refuse("CLOUD_AUTHENTICATION_FAILED", 403);
}

/** The engine that the path names, by its own id or by its configuration's, with its router. */
export function askedEngine(
  call: CloudCall,
  key: "id" | "configId" = "id",
): { engine: Engine; router: Router } {
  // The engine comes first because its entry's key is the network id that routerOf needs.
  const [networkId, engine] =
    Object.entries(enginesOf(call.cloud)).find(([, engine]) => engine[key] === call.params[0]) ??
    refuse("ENGINE_NOT_FOUND", 404);
  return { engine, router: routerOf(call, networkId) };
}

export const motionService: CloudService = {
  "GET /api/devices/*/engines": (call) => {
    const engine = engineOf(routerOf(call, call.params[0]));
    // Compared as exact text: the same filter written with other spacing gives the id alone.
    const includesConfig = call.query.get("filter") === '{"include":{"relation":"engineconfig"}}';
    return engine ? [{ id: engine.id, ...(includesConfig && { engineconfig: engine.config }) }] : [];
  },
  "POST /api/devices/*/defaultSoftSecurityEngine": (call) => {
    const router = routerOf(call, call.params[0]);
    const { id, overallSensitivity } = call.body;
    if (id !== router.networkId || typeof overallSensitivity !== "number")
      return refuse("INVALID_PARAMETER", 422);
    if (engineOf(router)) refuse("ENGINE_EXISTS", 409);
    // Set directly, so without the delay and the announcement of `write`.
    createEngine(router).settings.overallSensitivity = overallSensitivity;
    return {};
  },
  "GET /api/engines/*/engineconfig": (call) => askedEngine(call).engine.config,
  "PATCH /api/engineconfigs/*": (call) => {
    const { engine } = askedEngine(call, "configId");
    // `id` is taken out because the strict `Change` would refuse it, and it is no setting.
    const { id, ...change } = call.body;
    if (id !== engine.configId || !v.is(Change, change)) return refuse("INVALID_PARAMETER", 422);
    // The answer leaves before the change shows, so reading the configuration at once still gives
    // the old values.
    engine.write(change);
    return {};
  },
  "POST /api/engineconfigs/*/run": (call) => {
    const { engine } = askedEngine(call, "configId");
    const { id, run } = call.body;
    // The body must repeat the id that the path names.
    if (id !== engine.configId || typeof run !== "boolean") return refuse("INVALID_PARAMETER", 422);
    engine.setRun(run);
    return {};
  },
  "POST /api/engines/*/realtimeHeartbeat": (call) => {
    const { engine } = askedEngine(call);
    const { id, userId, timestamp, run } = call.body;
    // The heartbeat must name this engine and the signed-in user; the timestamp only has to be a
    // whole number, and its value is not used.
    const isSound = id === engine.id && userId === call.account?.username && Number.isInteger(timestamp);
    if (!isSound || typeof run !== "boolean") return refuse("INVALID_PARAMETER", 422);
    engine.heartbeat(run);
    return {};
  },
  "POST /api/engines/*/pusherauth": (call) => {
    const { socket_id, channel_name } = call.body;
    // The same channel name that `Engine.publish` uses, so a signature is given only for the
    // engine the caller was allowed to ask about.
    if (channel_name !== `private-${askedEngine(call).engine.id}`) refuse("FORBIDDEN_CHANNEL", 403);
    return { auth: pushServiceOf(call.cloud).sign(String(socket_id), String(channel_name)) };
  },
};
