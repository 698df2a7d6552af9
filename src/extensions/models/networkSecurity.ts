import { create } from "../../runtime/create";
import { shareModels } from "./registry";
import type { CloudPath } from "./requests";
import { VantrelModel } from "./vantrelModel";

interface CounterSummary {
  /** Blocked in the last month, which began at `starttime` */
  threats: number;
  websiteattacks: number;
  starttime: number;
  endtime: number;
  /** Since the service began */
  totalthreats: number;
  totalwebsiteattacks: number;
}

class CounterSummaryModel extends VantrelModel<CounterSummary> {
  override isCloud = true;
  override defaults = (): CounterSummary => ({
    threats: 0,
    websiteattacks: 0,
    starttime: 0,
    endtime: 0,
    totalthreats: 0,
    totalwebsiteattacks: 0,
  });
}

interface LogDetail {
  pagination: { from: number; returned: number; total: number; maximum: number };
  securitylog: readonly object[];
}

class LogDetailModel extends VantrelModel<LogDetail> {
  override isCloud = true;
  override defaults = (): LogDetail => ({
    pagination: { from: 0, returned: 0, total: 0, maximum: 50 },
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
