/*
 * Reads and changes the link aggregation settings; a change is merged, so fields that the request
 * leaves out keep their value.
 */
import type { Family } from "../call";

export const linkaggregation: Family = {
  "/linkaggregation/GetLinkAggregationSettings": ({ settings }) => settings.linkAggregation,
  "/linkaggregation/SetLinkAggregationSettings": ({ settings }, request) => {
    settings.linkAggregation = { ...settings.linkAggregation, ...request };
  },
};
