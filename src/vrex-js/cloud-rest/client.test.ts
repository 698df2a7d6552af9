/*
 * Runs the cloud client against a simulated home and checks what it sends and how each request
 * ends. The setup wraps the home's transport, so a request is noted in `sent` before the simulated
 * cloud answers it, and signs the client in with a session of the first account. Time is fake:
 * timeouts and the pauses between attempts pass only while `ended` moves the clock.
 */
import { afterEach, beforeEach, expect, it, vi } from "vitest";
import { startHome, type TestHome } from "../../../simulator/testing";
import type { HttpRequest } from "../../plugins/http-client";
import { CloudClient } from "./client";

let home: TestHome;
let cloud: CloudClient;
let sent: HttpRequest[];

beforeEach(() => {
  vi.useFakeTimers();
  home = startHome();
  // Taken out before the replacement below, which would otherwise call itself without end.
  const { transport } = home.world;
  sent = [];
  home.world.transport = (target, request) => {
    sent.push(request);
    return transport(target, request);
  };
  cloud = new CloudClient();
  const [owner] = home.world.cloud.accounts.values();
  const { access_token } = home.world.cloud.sessions.open(owner!);
  cloud.setAuth("app-id", access_token, "harbour-home-1");
});
afterEach(() => {
  home.end();
  vi.useRealTimers();
});

/** What a request brought or failed with, after all the time that it may have needed. */
// biome-ignore lint/suspicious/noExplicitAny: an answer or a failure
async function ended(request: Promise<unknown>): Promise<any> {
  // Caught before the clock moves, so a failure on the way is not an unhandled rejection; tests
  // then match it like an answer.
  const outcome = request.catch((error) => error);
  await vi.advanceTimersByTimeAsync(60_000);
  return outcome;
}

/**
 * The path has `accounts/self`, so the client does not treat it as public and sends token and
 * network.
 */
const networks = "/device-service/rest/accounts/self/networks";

it("asks as the account, for its network unless the request concerns none", async () => {
  const answer = await ended(cloud.send(networks, "GET", undefined, { omitNetworkId: true }));
  expect(answer.networkAccountAssociations).toHaveLength(1);
  await ended(cloud.send(networks, "GET"));
  expect(sent.map(({ headers }) => headers["X-Vantrel-Network-Id"])).toEqual([undefined, "harbour-home-1"]);
  expect(sent[0]?.headers).toMatchObject({ "X-Vantrel-Client-Type-Id": "app-id" });
});

it.each([
  { name: "a refusal", result: "ACCESS_DENIED", kind: "refused", asked: 1 },
  { name: "a request on its way out", cut: "request", kind: "lost", asked: 3 },
  { name: "a silent cloud", silent: true, kind: "lost", asked: 3 },
] as const)("fails after $name: $kind, asked $asked times", async ({ kind, asked, name: _, ...staged }) => {
  // Staged for every attempt; a single staging would let a retry succeed.
  home.world.staging.add(`GET ${networks}`, { ...staged, times: "always" });
  // Three attempts of 5 s with pauses of 0.5 s and 1 s take 16.5 s, within the minute that `ended`
  // allows. With the default of 30 s they would not fit.
  const request = cloud.send(networks, "GET", undefined, { timeout: 5000 });
  expect(await ended(request)).toMatchObject({ kind });
  expect(home.world.log.count(`GET ${networks}`)).toBe(asked);
});

it("tells a cloud that is down from one that says no", async () => {
  home.world.cloud.isUp = false;
  expect(await ended(cloud.send(networks, "GET"))).toMatchObject({
    kind: "lost",
    status: 503,
    error: "TEMPORARILY_UNAVAILABLE",
  });
});

it("sends a form text unchanged, with the caller's own credentials, and only once", async () => {
  const path = "/authorization-service/oauth/v2/token?grant_type=password";
  const request = cloud.send(path, "POST", "username=nobody&password=none", {
    headers: { Authorization: "Basic YXBwOnNlY3JldA==" },
    contentType: "application/x-www-form-urlencoded",
  });
  expect(await ended(request)).toMatchObject({ kind: "refused", error: "invalid_credentials" });
  expect(sent).toHaveLength(1);
  // The caller's headers are merged last, so this `Authorization` replaces the account's token.
  expect(sent[0]).toMatchObject({
    body: "username=nobody&password=none",
    headers: { Authorization: "Basic YXBwOnNlY3JldA==", "Content-Type": "application/x-www-form-urlencoded" },
  });
});

it("makes one form of several upload items", async () => {
  const items = ["base64:meta//e30=", "base64:log//bGluZQ=="] as const;
  await ended(cloud.send("/uploads", "POST", items, { contentType: "multipart/form-data", noRetries: true }));
  const { headers, body = "" } = sent[0]!;
  const boundary = headers["Content-Type"]?.split("boundary=")[1] ?? "";
  // Two items split into four pieces: the empty start, both parts, and the closing dashes. The
  // slice keeps the parts.
  const parts = body.split(`--${boundary}`).slice(1, -1);
  expect(parts.map((part) => part.split("\r\n\r\n")[1]?.trim())).toEqual(["e30=", "bGluZQ=="]);
  expect(parts[1]).toContain('name="log"');
});
