import { isFailure, vrex } from "../../corvex-lib/corvex-vrex";
import type { VrexAnswer } from "../../corvex-lib/corvex-vrex/actions";
import { keepAnswer } from "../../corvex-lib/corvex-vrex/kept";
import type { Sandbox } from "../../runtime/sandbox";
import { cloud } from "../../vrex-js/cloud-rest";
import type { Layer } from "../../vrex-js/layers";
import type { MockData } from "./mockData";
import { type Args, membersOf } from "./recordings";

/** Stands in the router's client, in the clients made from it, and in the cloud's. */
export function followRequests(recorder: MockData, { discoveredRouters }: Sandbox): void {
  let hasDeviceList = false;

  /** Later transactions with the device list hold only its changes. */
  function isLaterDeviceList(args: Args): boolean {
    if (!membersOf(args).some((path) => /getDevices/i.test(path))) return false;
    const isLater = hasDeviceList;
    hasDeviceList = true;
    return isLater;
  }

  function follow<Request extends unknown[]>(
    layers: Layer<Request>[],
    replay: (args: Args) => Promise<unknown>,
    isRecorded = () => true,
  ): void {
    layers.push(async (send, ...args) => {
      if (recorder.checkConfig(args)) return replay(args);
      const answer = await send();
      const isNew = !(answer as { fromCache?: true }).fromCache;
      if (isNew && isRecorded() && !isLaterDeviceList(args)) recorder.writeResponses(answer, args);
      return answer;
    });
  }

  /** Screens and service checks read the cache, so it is filled as by the router's own answers. */
  async function replayVrex(args: Args): Promise<VrexAnswer> {
    const [action, request = {}] = args as [string, unknown?];
    try {
      const answer = await recorder.getVrex(args);
      keepAnswer(vrex.cache, vrex.getOptions(), action, request, answer);
      return answer;
    } catch (failure) {
      // What the cache answered in the recorded run has no recording.
      const kept = vrex.cache.data[action];
      if (kept && isFailure(failure) && failure.kind === "lost") return kept;
      throw failure;
    }
  }

  follow(vrex.layers, replayVrex);
  follow(cloud.layers, (args) => recorder.readResponses(args));

  const target = vrex.target.bind(vrex);
  vrex.target = (options) => {
    const client = target(options);
    // A search also asks child nodes and strangers, whose answers must not pass for the router's.
    const isOwnRouter = () => options?.route?.address === discoveredRouters.getCommunicationType();
    follow(client.layers, replayVrex, isOwnRouter);
    return client;
  };
}
