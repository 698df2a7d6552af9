/*
 * Answers two questions about the blocked events of the network that `ofAccount` yields for a
 * call. One counts them by type, over the last 30 days and in total, and the other lists those of
 * one type page by page. Both leave the stored events as they are.
 */
import { ofAccount } from "./networks";
import type { CloudService } from "./service";

/** An attack on the home, or a malicious website that one of its devices wanted to see */
export interface Blocked {
  type: "threat" | "websiteattack";
  time: number;
  ruleName?: string;
  url?: string;
  mac?: string;
}

const month = 30 * 24 * 60 * 60_000;
const mostAtOnce = 50;
/** Of each type; the counters go on counting. */
const mostStored = 500;

export const securityService: CloudService = {
  "GET /bastion-service/rest/networks/*/securitycountersummary": (call) => {
    const { blocked } = ofAccount(call);
    const endtime = call.cloud.world.clock.now();
    const starttime = endtime - month;
    const count = (type: Blocked["type"], since = 0) =>
      blocked.filter((event) => event.type === type && event.time >= since).length;
    return {
      ...{ starttime, endtime },
      threats: count("threat", starttime),
      websiteattacks: count("websiteattack", starttime),
      totalthreats: count("threat"),
      totalwebsiteattacks: count("websiteattack"),
    };
  },
  /** Goes back from `starttime`. */
  "GET /bastion-service/rest/networks/*/securitylogs": (call) => {
    const asked = (name: string) => Number(call.query.get(name));
    // The cap of 500 applies before the time filter, so it counts events later than `starttime`
    // too. An absent `starttime` reads as 0.
    const events = ofAccount(call)
      .blocked.filter(({ type }) => type === call.query.get("type"))
      .slice(0, mostStored)
      .filter(({ time }) => time <= asked("starttime"));
    // An absent, zero or unreadable size becomes 50, and 200 is cut to 50.
    const size = Math.min(asked("size") || mostAtOnce, mostAtOnce);
    // Pages count from 0: page 2 of size 20 starts at index 40.
    const from = asked("page") * size;
    const securitylog = events.slice(from, from + size).map(({ type: _type, ...event }) => event);
    return {
      pagination: { from, returned: securitylog.length, total: events.length, maximum: mostAtOnce },
      securitylog,
    };
  },
};
