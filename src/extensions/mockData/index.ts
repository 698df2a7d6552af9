import type { Sandbox } from "../../runtime/sandbox";
import { overrideBle, recordBluetooth } from "./bluetooth";
import { followCredentials } from "./credentials";
import { followDiscovery } from "./discovery";
import { MockData } from "./mockData";
import { followRequests } from "./requests";

declare global {
  /** Set by the recorder. Readers check `withTools` first, which keeps them out of the release build. */
  interface Window {
    mockData?: MockData;
    shouldUseMock?: boolean;
    shouldWriteResponses?: boolean;
    /** Stops the polling of the device list, so that changes made by hand stay. */
    noPolling?: boolean;
  }
}

/** Starts recording or replay, after the services are installed and before their first request. */
export async function startRecorder(sandbox: Sandbox): Promise<void> {
  const mockData = new MockData();
  const { shouldUseMock, shouldWriteResponses, noPolling } = mockData;
  Object.assign(window, { mockData, shouldUseMock, shouldWriteResponses, noPolling });
  followRequests(mockData, sandbox);
  if (mockData.useAll) overrideBle(mockData);
  else if (shouldWriteResponses) recordBluetooth(mockData);
  await Promise.all([followCredentials(mockData, sandbox), followDiscovery(mockData, sandbox)]);
}
