/*
 * Takes in support reports in two steps. A registration hands out a random token for a serial
 * number, and an upload has to bring both back in its headers before its report is stored. Tokens
 * and uploads are kept per cloud by `reportsOf`.
 */
import { randomUUID } from "node:crypto";
import { featureState } from "../featureState";
import { CloudRefusal, type CloudService, refuse } from "./service";

/** A support report as it arrived, decoded */
export interface Upload {
  meta: Record<string, unknown>;
  log: string;
}

const shortestSerialNumber = 12;

/** `tokens`: the serial number that each device token was issued for */
export const reportsOf = featureState("reports", (_cloud: object) => ({
  tokens: new Map<string, string>(),
  uploads: [] as Upload[],
}));

/** Neither request needs an account. */
export const reportService: CloudService = {
  "POST /device-service/rest/devices/registrations": ({ cloud, body }) => {
    const { serialNumber, modelNumber, macAddress } = (body.clientDevice ?? {}) as Record<
      string,
      string | undefined
    >;
    if (!serialNumber || !modelNumber || !macAddress) return refuse("MISSING_PARAMETER");
    if (serialNumber.length < shortestSerialNumber) {
      // Thrown directly, since `refuse` has no place for a message. Eleven characters are refused,
      // twelve pass.
      throw new CloudRefusal(400, {
        errors: [{ error: { code: "INVALID_PARAMETER", message: "serialNumber too short." } }],
      });
    }
    const vantrelToken = randomUUID();
    reportsOf(cloud).tokens.set(vantrelToken, serialNumber);
    return { clientDevice: { vantrelToken } };
  },
  "POST /storage-service/rest/deviceuploads": ({ cloud, headers, query, body: { meta, log } }) => {
    const { tokens, uploads } = reportsOf(cloud);
    const serialNumber = tokens.get(headers.get("X-Vantrel-Token") ?? "");
    // An unknown token gives undefined and an absent header null. These differ, so a request with
    // neither is refused as well.
    if (serialNumber !== headers.get("X-Vantrel-SN")) refuse("INVALID_DEVICE_TOKEN", 403);
    if (query.get("uploadType") !== "MOBILE_LOG") refuse("INVALID_PARAMETER");
    if (typeof meta !== "string" || typeof log !== "string") return refuse("MISSING_PARAMETER");
    // `meta` arrives as JSON text and is stored parsed, while `log` stays text.
    uploads.push({ meta: JSON.parse(meta), log });
    return {};
  },
};
