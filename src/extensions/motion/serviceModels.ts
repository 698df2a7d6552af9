/*
 * Wraps the calls to the motion service in small records, each of which sends a request when its
 * `save` or `fetch` is called. The constructor only keeps the attributes; the method puts the id
 * into the path and passes the rest on as body, form or query. Where a schema is given, the answer
 * is checked and typed by it; the `save` methods give none, so their answer is not read.
 */
import * as v from "valibot";
import { type Query, sendToMotionService as send } from "./motionClient";
import {
  type ConfigChange,
  ListedEngine,
  MotionEngineConfig,
  MotionHistoryFeed,
  MotionMonthlySummary,
} from "./records";

/**
 * Keeps an id within one segment of the path: "a/b" becomes "a%2Fb".
 */
const part = encodeURIComponent;

/** A record of the motion service, made for one request: `new EngineRunModel({ id, run }).save()`. */
class BaseMotionModel<Attributes extends object = { id: string }> {
  readonly attributes: Attributes;

  constructor(attributes: Attributes) {
    this.attributes = attributes;
  }
}

/** `id`: the network's */
export class EngineCollection extends BaseMotionModel {
  fetch() {
    // Asks for each engine's configuration along with the list. The schema leaves `engineconfig`
    // optional, so a caller must cope without it.
    return send("GET", `/devices/${part(this.attributes.id)}/engines`, {
      query: { filter: JSON.stringify({ include: { relation: "engineconfig" } }) },
      schema: v.array(ListedEngine),
    });
  }
}

/** `id`: the network's */
export class CreateEngineModel extends BaseMotionModel<{ id: string; overallSensitivity: number }> {
  save() {
    // The attributes are sent whole, so the id is in the body as well as in the path, as in the
    // other `save` methods.
    return send("POST", `/devices/${part(this.attributes.id)}/defaultSoftSecurityEngine`, {
      json: this.attributes,
    });
  }
}

export class GetEngineConfigModel extends BaseMotionModel<{ engineId: string }> {
  fetch() {
    return send("GET", `/engines/${part(this.attributes.engineId)}/engineconfig`, {
      schema: MotionEngineConfig,
    });
  }
}

/** `id`: the configuration's */
export class SetEngineConfigModel extends BaseMotionModel<ConfigChange & { id: string }> {
  save() {
    // JSON leaves out undefined fields, so the patch carries only the settings that were given.
    return send("PATCH", `/engineconfigs/${part(this.attributes.id)}`, { json: this.attributes });
  }
}

/** `id`: the configuration's */
export class EngineRunModel extends BaseMotionModel<{ id: string; run: boolean }> {
  save() {
    return send("POST", `/engineconfigs/${part(this.attributes.id)}/run`, { json: this.attributes });
  }
}

/** `id`: the engine's, as in all models below. `timestamp` is in Unix seconds. */
export class HeartBeatModel extends BaseMotionModel<{
  id: string;
  userId: string;
  timestamp: number;
  run: boolean;
}> {
  save() {
    return send("POST", `/engines/${part(this.attributes.id)}/realtimeHeartbeat`, { json: this.attributes });
  }
}

export class ChannelAuthorizationModel extends BaseMotionModel {
  /**
   * Goes out URL-encoded instead of as JSON. An answer without a text `auth` is rejected as
   * malformed.
   */
  fetch(form: { socket_id: string; channel_name: string }) {
    return send("POST", `/engines/${part(this.attributes.id)}/pusherauth`, {
      form,
      schema: v.object({ auth: v.string() }),
    });
  }
}

/** The service's older history, which answers like the calendar */
export class HistoricalModel extends BaseMotionModel {
  fetch(query: Query) {
    return send("GET", `/engines/${part(this.attributes.id)}/history2`, {
      query,
      schema: MotionMonthlySummary,
    });
  }
}

export class HistoricalModelV2 extends BaseMotionModel {
  /**
   * An undefined query value is left out, and a list is sent as one `name[]` parameter for each
   * entry.
   */
  fetch(query: Query) {
    return send("GET", `/engines/${part(this.attributes.id)}/histories/v2`, {
      query,
      schema: MotionHistoryFeed,
    });
  }
}

export class CalendarModel extends BaseMotionModel {
  fetch(query: Query) {
    return send("GET", `/engines/${part(this.attributes.id)}/histories/monthly/v2`, {
      query,
      schema: MotionMonthlySummary,
    });
  }
}
