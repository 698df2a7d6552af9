import Pusher, { type Options } from "pusher-js";
import { getPusherKey, pushService } from "../../../extensions/motion/motionSettings";
import { ChannelAuthorizationModel } from "../../../extensions/motion/serviceModels";
import { failureOf } from "../../../vrex-js/failure";

export interface ChannelListener {
  /** Also after the client has reconnected by itself */
  onSubscribed(): void;
  onEvent(name: string, data: unknown): void;
}

const retryPause = 5000;
const prefix = "private-";

/** One for the app's run: the library keeps every client that was ever made. */
let client: Pusher | undefined;

/** Connects to an engine's channel, and retries a refused subscription. Returns the function that disconnects. */
export function subscribe(engineId: string, { onSubscribed, onEvent }: ChannelListener): () => void {
  const pusher = client ?? createClient();
  client = pusher;
  const channel = pusher.subscribe(prefix + engineId);
  let retry: ReturnType<typeof setTimeout> | undefined;

  channel.bind("pusher:subscription_succeeded", onSubscribed);
  channel.bind("pusher:subscription_error", () => {
    console.warn("MOTION: the push channel refused the subscription");
    clearTimeout(retry);
    retry = setTimeout(() => pusher.subscribe(channel.name), retryPause);
  });
  channel.bind_global(onEvent);
  pusher.connect();

  return () => {
    clearTimeout(retry);
    channel.unbind_all();
    pusher.channels.remove(channel.name);
    pusher.disconnect();
  };
}

function createClient(): Pusher {
  Pusher.logToConsole = false;
  return new Pusher(getPusherKey(), {
    cluster: pushService.cluster,
    enabledTransports: ["ws"],
    enableStats: false,
    ...address(),
    // The library's own request would bypass the phone's HTTP client, and keep an old token.
    channelAuthorization: {
      customHandler: ({ socketId, channelName }, done) => {
        new ChannelAuthorizationModel({ id: channelName.slice(prefix.length) })
          .fetch({ socket_id: socketId, channel_name: channelName })
          .then(
            (answer) => done(null, answer),
            (error: unknown) => done(failureOf(error), null),
          );
      },
    },
  });
}

function address(): Partial<Options> {
  const { host } = pushService;
  if (host !== "self") return { forceTLS: true, ...(host ? { wsHost: host } : {}) };
  const port = Number(location.port);
  return { forceTLS: false, wsHost: location.hostname, wsPort: port, wssPort: port, wsPath: "/__home/push" };
}
