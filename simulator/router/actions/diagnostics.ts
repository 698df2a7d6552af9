/*
 * Answers the reboot schedule and the collection, upload and mailing of system information. A
 * request only notes when its collection will be complete; the status and upload actions compare
 * that time with the home's clock. This state is kept per router, outside its settings.
 */
import { randomUUID } from "node:crypto";
import { featureState } from "../../featureState";
import { type Family, Refusal } from "../call";
import type { Router } from "../router";

/**
 * Milliseconds on the home's clock: a request made at 10,000 is "InProgress" until 12,500 and
 * "Complete" from then on.
 */
const collectingTime = 2500;
/** A Diagnostics4 router collects and uploads within the one request. */
const uploadTime = 17_500;

/** `requests`: when each collection is complete. `uploads`: the ids of what the router has uploaded. */
export const sysinfoOf = featureState("sysinfo", (_router: Router) => ({
  requests: new Map<string, number>(),
  uploads: [] as string[],
  neverCompletes: false,
}));

/**
 * Refuses before an id is made, so `uploads` holds no failed attempts.
 */
function upload(router: Router): string {
  if (!router.isOnline) throw new Refusal("ErrorCloudUnavailable");
  const id = randomUUID();
  sysinfoOf(router).uploads.push(id);
  return id;
}

function isComplete(router: Router, requestId = ""): boolean {
  const { requests, neverCompletes } = sysinfoOf(router);
  const completeAt = requests.get(requestId);
  // An id that was never given out is an error, not a collection still in progress.
  if (completeAt === undefined) throw new Refusal("ErrorUnknownRequestId");
  return !neverCompletes && router.world.clock.now() >= completeAt;
}

export const diagnostics: Family = {
  "/diagnostics/GetScheduledRebootSettings": ({ settings }) => settings.scheduledReboot,
  "/diagnostics/SetScheduledRebootSettings": ({ settings }, request) => {
    const { rebootInterval = "Weekly" } = request;
    if (!["Weekly", "Monthly"].includes(rebootInterval)) throw new Refusal("_ErrorInvalidInput");
    // Replaces the whole schedule, with the default interval filled in, so a later read shows it
    // even if the request left it out.
    settings.scheduledReboot = { ...request, rebootInterval };
  },

  "/nodes/diagnostics/UploadSysinfoData": (router) => ({ uploadRequestUUID: upload(router) }),
  "/diagnostics/RequestSysinfoData": (router) => {
    const requestId = randomUUID();
    sysinfoOf(router).requests.set(requestId, router.world.clock.now() + collectingTime);
    return { requestId };
  },
  "/diagnostics/GetSysinfoRequestStatus": (router, { requestId }) => ({
    status: isComplete(router, requestId) ? "Complete" : "InProgress",
  }),
  "/diagnostics/UploadSysinfoData": (router, { requestId }, call) => {
    // Without Diagnostics5 no request id is checked, and the time goes into the length of this one
    // call.
    if (!router.services.offers("/diagnostics/Diagnostics5")) call.duration = uploadTime;
    else if (!isComplete(router, requestId)) throw new Refusal("ErrorSysinfoNotReady");
    return { uploadId: upload(router) };
  },
  "/diagnostics/SendSysinfoEmail": ({ isOnline, world }, { addressList }) => {
    // Tested before the connection, so an empty list is an input error even when the router is
    // offline.
    if (addressList.length === 0) throw new Refusal("_ErrorInvalidInput");
    if (!isOnline) throw new Refusal("ErrorCloudUnavailable");
    for (const address of addressList) world.cloud.write(address, "System information");
  },
};
