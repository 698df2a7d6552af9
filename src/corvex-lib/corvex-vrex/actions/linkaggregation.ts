export interface LinkAggregationSettings {
  isEnabled: boolean;
  /** Counted from 0 */
  aggregatedPorts?: number[];
}

declare module "../actions" {
  interface VrexActions {
    "/linkaggregation/GetLinkAggregationSettings": Action<Empty, LinkAggregationSettings>;
    "/linkaggregation/SetLinkAggregationSettings": Action<LinkAggregationSettings, Empty>;
  }
}
