/*
 * Drives the simulated cloud through the app's own HTTP client: signing in, the relay to the
 * router, outages, lockout, second factors, joining an account and the security log. Each test
 * gets a fresh home on fake time. Requests go through `ask`, and `grant`, `signIn` and `relayed`
 * build on it for tokens and router calls. The tests change the home through `orders` and move
 * time with `vi.setSystemTime`, which shifts the date without running timers.
 */
import { afterEach, beforeEach, expect, test, vi } from "vitest";
import { baseUrl } from "../../src/corvex-lib/corvex-vrex/actions";
import { httpClient } from "../../src/plugins/http-client";
import { orders } from "../orders";
import { startHome, type TestHome } from "../testing";

let home: TestHome;
beforeEach(() => {
  // Comes before the home starts, because the clock of its world reads `Date.now()` and sets its
  // timeouts with `setTimeout`.
  vi.useFakeTimers();
  home = startHome();
});
afterEach(() => {
  home.end();
  vi.useRealTimers();
});

/**
 * Takes the method and path as one string, as the services name them. A string body is sent as it
 * is, which the form-encoded token requests need; anything else becomes JSON.
 */
async function ask(request: string, body: unknown = {}, headers: Record<string, string> = {}) {
  const [method, path] = request.split(" ") as ["GET" | "POST" | "PUT" | "DELETE", string];
  const answer = await httpClient.send({
    method,
    url: `https://cloud.vantrel.example${path}`,
    headers,
    ...(method === "GET" ? {} : { body: typeof body === "string" ? body : JSON.stringify(body) }),
    timeout: 5000,
  });
  // Lays the fields of the answer beside the HTTP status, so a field called `status` in the body
  // would replace it. An answer that is not JSON makes this throw.
  return { status: answer.status, ...JSON.parse(answer.body) };
}

const app = { Authorization: `Basic ${btoa("app:secret")}` };
const grant = (type: string, fields: Record<string, string>) =>
  ask(
    `POST /authorization-service/oauth/v2/token?grant_type=${type}`,
    new URLSearchParams(fields).toString(),
    app,
  );
const signIn = (password = "Harbour-2026!") => grant("password", { username: "owner@example.com", password });
/**
 * The router action travels in a header and the body stays empty. The network id, in a header too,
 * tells the relay which home is meant.
 */
const relayed = (Authorization: string, networkId: string, action = "/router/GetLANSettings") =>
  ask(
    "POST /VREX/",
    {},
    { Authorization, "X-Vantrel-Network-Id": networkId, "X-VREX-Action": baseUrl + action },
  );

test("an account signs in, sees its network and reaches its router from afar", async () => {
  const { access_token: token, refresh_token } = await signIn();
  home.world.phone.leave();
  const list = await ask("GET /device-service/rest/accounts/self/networks", {}, { Authorization: token });
  const { network } = list.networkAccountAssociations[0].networkAccountAssociation;
  expect(network).toMatchObject({ friendlyName: "Harbour Home", routerSerialNumber: "47A1C0003001" });
  expect(await relayed(token, network.networkId)).toMatchObject({ output: { ipAddress: "192.168.1.1" } });
  expect(await relayed(token, "somebody-else's")).toMatchObject({ result: "_ErrorUnauthorized" });
  // The network is still the user's own, but its router does not answer while it restarts, so the
  // error differs from the one for a foreign network.
  orders.routerRestarts(home.world);
  expect(await relayed(token, network.networkId)).toMatchObject({ result: "_ErrorUnknownTarget" });

  // Two hours are the 7200 seconds of `expires_in`, so the token is already dead at exactly that
  // age. The relay reports this in its own words, since the cloud exempts it from the general 401.
  vi.setSystemTime(Date.now() + 2 * 3_600_000);
  expect(await relayed(token, network.networkId)).toMatchObject({ error: "Unknown session token" });
  const refresh = () => grant("refresh_token", { refresh_token });
  expect(await refresh()).toMatchObject({ status: 200, expires_in: 7200 });
  // The first refresh has used the token up.
  expect(await refresh()).toEqual({ status: 400, error: "invalid_grant" });
});

test("while a gateway stands in for a service, the others answer", async () => {
  // Calls the client directly, because the gateway's page is HTML and `ask` would fail to parse
  // it. `request` is declared further down but is read only when this runs.
  const status = () => httpClient.send({ ...request, url: `${request.url}/status-service/rest/status` });
  const request = {
    method: "GET" as const,
    url: "https://cloud.vantrel.example",
    headers: {},
    timeout: 5000,
  };
  // The outage covers paths that begin with "/VREX/", so the status service still answers. The
  // next order names no service and does reach it.
  orders.cloudIsMaintained(home.world, { service: "/VREX/" });
  expect(await status()).toMatchObject({ status: 200 });
  orders.cloudIsMaintained(home.world, { status: 429 });
  expect(await status()).toMatchObject({ status: 429, body: expect.stringMatching(/^<html>/) });
  orders.cloudComesBack(home.world);
  expect(await status()).toMatchObject({ status: 200 });
});

test("wrong passwords lock the account", async () => {
  const errors = [];
  for (let tries = 0; tries < 5; tries++) errors.push((await signIn("wrong")).error);
  // The fifth wrong password brings the count to the limit, so that very answer already reports
  // the lock. After it even the right password is refused.
  expect(errors).toEqual([...Array(4).fill("invalid_credentials"), "account_locked_out"]);
  expect(await signIn()).toMatchObject({ error: "account_locked_out" });
});

test("an account with a second factor takes the code that went to its mailbox, once and not for ever", async () => {
  orders.accountWantsCode(home.world);
  const { error, verification_token } = await signIn();
  expect(error).toBe("mfa_required");
  const challenge = { verificationToken: verification_token, communicationMethod: "email" };
  const askForCode = () => ask("POST /authorization-service/oauth/challenge", challenge, app);
  expect(await askForCode()).toEqual({ status: 200 });
  // The code is random, so the test reads it from the log, where `cloud.write` puts mails under
  // "mailbox".
  const mails = home.world.log.entries.filter(({ to }) => to === "mailbox").map(({ detail }) => detail);
  expect(mails).toEqual([{ to: "owner@example.com", code: expect.stringMatching(/^\d{6}$/) }]);
  const [{ code: otp }] = mails as [{ code: string }];

  const enter = (code: string) =>
    grant("http://vantrel.example/grant/mfa-validate", {
      verification_token,
      otp: code,
      remember_user_agent: "true",
    });
  // One wrong code leaves the ticket usable, so the right one still works afterwards. Using it
  // deletes the ticket, which is why the same code then counts as expired.
  expect(await enter("wrong!")).toMatchObject({ error: "invalid_verification_token_or_otp" });
  expect(await enter(otp)).toMatchObject({
    access_token: expect.any(String),
    user_agent_id: expect.any(String),
    secret: expect.any(String),
  });
  expect(await enter(otp)).toMatchObject({ error: "verification_token_expired" });

  const next = (await signIn()).verification_token;
  const errors = [];
  // No code was requested for this ticket, so whatever is entered is wrong. The fifth failure
  // spends it.
  for (let tries = 0; tries < 5; tries++) {
    const fields = { verification_token: next, otp: "nobody", remember_user_agent: "false" };
    errors.push((await grant("http://vantrel.example/grant/mfa-validate", fields)).error);
  }
  expect(errors.at(-1)).toBe("otp_retry_exceeded");
  // A ticket lives for 15 minutes and is gone at exactly that age. Expiry is looked at before the
  // number of failures, so the error names an invalid token and not too many retries.
  vi.setSystemTime(Date.now() + 15 * 60_000);
  const late = { ...challenge, verificationToken: next };
  expect(await ask("POST /authorization-service/oauth/challenge", late, app)).toMatchObject({
    code: "INVALID_VERIFICATION_TOKEN",
  });
});

test("a router that joins an account shows up there after a few seconds", async () => {
  const { access_token: Authorization } = await signIn();
  const { router } = home.world;
  const names = async () =>
    (await ask("GET /device-service/rest/accounts/self/networks", {}, { Authorization }))
      .networkAccountAssociations.length;
  // Empties the account first, so that a count of 1 at the end can only be the router that joins.
  await ask("DELETE /device-service/rest/networks/harbour-home-1", {}, { Authorization });
  expect(await names()).toBe(0);
  const claim = { ownerSessionToken: Authorization, friendlyName: "Boathouse" };
  const { result, output } = await router.answer("/ownednetwork/SetNetworkOwner", claim, true);
  expect({ result, output }).toEqual({ result: "OK", output: { ownedNetworkID: router.networkId } });
  expect(await names()).toBe(0);
  // `claim` gives the new network a time 5000 ms ahead. No timer fires here, so the list has to
  // compare that time when it is asked.
  vi.setSystemTime(Date.now() + 5000);
  expect(await names()).toBe(1);
});

test("what the content filter blocks is counted, and told newest first and page by page", async () => {
  orders.filterBlocks(home.world, { url: "bad.example", device: "Leo's tablet" });
  for (const name of ["Old worm", "Port scan", "Flood"]) {
    // Puts the three threats at days 20, 40 and 60, with the website attack at day 0. At day 60
    // the summary counts the last two as recent, and the older ones only in the totals.
    vi.setSystemTime(Date.now() + 20 * 24 * 60 * 60_000);
    orders.filterBlocks(home.world, { name });
  }
  // Signs in after the jumps in time, since a token from before them would have expired.
  const { access_token: Authorization } = await signIn();
  const path = "GET /bastion-service/rest/networks/harbour-home-1/security";
  const summary = await ask(`${path}countersummary`, {}, { Authorization });
  expect(summary).toMatchObject({ threats: 2, totalthreats: 3, websiteattacks: 0, totalwebsiteattacks: 1 });
  const page = (type: string, number: number) =>
    ask(`${path}logs?page=${number}&size=2&starttime=${Date.now()}&type=${type}`, {}, { Authorization });
  // Pages count from 0. With two to a page, page 0 holds "Flood" and "Port scan", and page 1
  // starts at entry 2 with the oldest threat alone.
  expect(await page("threat", 1)).toEqual({
    status: 200,
    pagination: { from: 2, returned: 1, total: 3, maximum: 50 },
    securitylog: [{ time: expect.any(Number), ruleName: "Old worm" }],
  });
  const [attack] = (await page("websiteattack", 0)).securitylog;
  expect(attack).toMatchObject({ url: "bad.example", mac: expect.stringMatching(/:/) });
});
