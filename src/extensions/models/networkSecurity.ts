import * as v from "valibot";
import { create } from "../../runtime/create";
import { type Infer, lenientArray } from "../../runtime/schema";
import { shareModels } from "./registry";
import type { CloudPath } from "./requests";
import { VantrelModel } from "./vantrelModel";

const CounterSummary = v.object({
  /** Blocked in the last month, which began at `starttime` */
  threats: v.number(),
  websiteattacks: v.number(),
  starttime: v.number(),
  endtime: v.number(),
  /** Since the service began */
  totalthreats: v.number(),
  totalwebsiteattacks: v.number(),
});
type CounterSummary = Infer<typeof CounterSummary>;

export class CounterSummaryModel extends VantrelModel<CounterSummary> {
  override isCloud = true;
  override schema = v.partial(CounterSummary);
  override defaults = (): CounterSummary => ({
    threats: 0,
    websiteattacks: 0,
    starttime: 0,
    endtime: 0,
    totalthreats: 0,
    totalwebsiteattacks: 0,
  });
}

const LogRecord = v.object({
  /** Milliseconds since the epoch, also as a decimal text */
  time: v.union([v.number(), v.string()]),
  /** The name of an attack */
  ruleName: v.optional(v.string()),
  /** A malicious website, and the device that asked for it */
  url: v.optional(v.string()),
  mac: v.optional(v.string()),
});
export type LogRecord = Infer<typeof LogRecord>;

const LogDetail = v.object({
  pagination: v.object({ returned: v.number(), total: v.number() }),
  securitylog: lenientArray(LogRecord),
});
type LogDetail = Infer<typeof LogDetail>;

class LogDetailModel extends VantrelModel<LogDetail> {
  override isCloud = true;
  /** An empty page may lack either field. */
  override schema = v.partial(LogDetail);
  override defaults = (): LogDetail => ({
    pagination: { returned: 0, total: 0 },
    securitylog: [],
  });
}

class ThreatSignatureStatus extends VantrelModel<{ signatureDate: string }> {
  override readonly getCommand = "/networksecurity/GetThreatSignatureStatus";
  override defaults = () => ({ signatureDate: "" });
}

const pathOf = (networkId: string): CloudPath =>
  `/bastion-service/rest/networks/${encodeURIComponent(networkId)}`;

/** What the content filter has blocked on a network */
export function NetworkSecurityCounterSummaryModel({ networkId }: { networkId: string }) {
  const model = create(CounterSummaryModel);
  model.getUrl = `${pathOf(networkId)}/securitycountersummary`;
  return model;
}

export interface LogOptions {
  networkId: string;
  page: number;
  size: number;
  /** In milliseconds */
  startTime: number;
  type: "threat" | "websiteattack";
}

/** One page of its log */
export function NetworkSecurityLogDetailModel({ networkId, page, size, startTime, type }: LogOptions) {
  const model = create(LogDetailModel);
  model.getUrl = `${pathOf(networkId)}/securitylogs?page=${page}&size=${size}&starttime=${startTime}&type=${type}`;
  return model;
}

export const ThreatSignatureStatusModel = create(ThreatSignatureStatus);

const group = {
  NetworkSecurityCounterSummaryModel,
  NetworkSecurityLogDetailModel,
  ThreatSignatureStatusModel,
};

declare module "./registry" {
  interface SharedModels {
    networkSecurity: typeof group;
  }
}

shareModels("networkSecurity", group);
