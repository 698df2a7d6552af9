// @vitest-environment node
import { mkdtemp, rm, writeFile } from "node:fs/promises";
import { request } from "node:http";
import { tmpdir } from "node:os";
import { join } from "node:path";
import { afterAll, beforeAll, expect, test } from "vitest";
import { WebSocket } from "ws";
import { baseUrl } from "../src/corvex-lib/corvex-vrex/actions";
import type { HttpResponse } from "../src/plugins/http-client/definitions";
import { pushPath } from "./cloud/motion/push";
import { paths } from "./phone/wire";
import { type ServedHome, serveHome } from "./servers";

/**
 * One tiny built app shared by the tests, which only read it. Its single script tag gives the
 * first test a place to look for the phone's script.
 */
let dist: string;
beforeAll(async () => {
  dist = await mkdtemp(join(tmpdir(), "home-"));
  await writeFile(join(dist, "index.html"), "<!doctype html><title>app</title><script src=app.js></script>");
  await writeFile(join(dist, "app.js"), "export {};");
});
// The folder still holds two files, and rm removes a folder only when it is told to be recursive.
afterAll(() => rm(dist, { recursive: true }));

/**
 * The home's url ends in a slash, so paths are given without a leading one.
 */
const text = async (home: ServedHome, path: string, init?: RequestInit) =>
  (await fetch(home.url + path, init)).text();
const order = async (home: ServedHome, name: string, args: object) =>
  (await fetch(`${home.url}__home/orders/${name}`, { method: "POST", body: JSON.stringify(args) })).status;
const headers = { "X-VREX-Action": `${baseUrl}/core/GetDeviceInfo` };
/**
 * Asks through the phone's HTTP plugin instead of fetch, because the router's address exists only
 * in the simulated world. The timeout is in milliseconds.
 */
const ask = (home: ServedHome, url: string, timeout = 5000) =>
  home.world.phone.exec("HttpClientPlugin", "send", [
    { method: "POST", url, headers, body: "{}", timeout },
    1,
  ]) as Promise<HttpResponse>;
const router = "https://192.168.1.1/VREX/";

test("homes run side by side, each with its page, its orders and a router on HTTPS", async () => {
  // Neither names a port, so each server gets a free one and the two cannot collide.
  const homes = await Promise.all([serveHome({ dist }), serveHome({ dist, scene: "neighbour" })]);
  const [one, other] = homes as [ServedHome, ServedHome];
  try {
    expect(await text(one, "")).toMatch(/<script defer src="\/__home\/phone.js"><\/script><script src=app/);
    expect(await text(one, "app.js")).toBe("export {};");

    // The order matters: the first request must fail on the certificate, and the same request
    // succeeds once the phone has accepted it for this host.
    await expect(ask(one, router)).rejects.toThrow("certificate");
    await one.world.phone.exec("HttpClientPlugin", "acceptRouterCertificate", ["192.168.1.1"]);
    expect(JSON.parse((await ask(one, router)).body)).toMatchObject({ output: { modelNumber: "QX300" } });
    await expect(ask(one, router.replace("https", "http"))).rejects.toThrow("refused");

    expect(await order(one, "answer", { action: "/core/GetDeviceInfo", cut: "answer" })).toBe(200);
    await expect(ask(one, router)).rejects.toThrow("refused");
    // A silent router gives no error of its own, so the request ends by its timeout; 200 ms spares
    // the test the default five seconds.
    expect(await order(one, "routerFallsSilent", {})).toBe(200);
    await expect(ask(one, router, 200)).rejects.toThrow("timeout");
    // A known order that cannot be carried out gives 400, an unknown one 404.
    expect(await order(one, "deviceLeaves", { name: "nobody" })).toBe(400);
    expect(await order(one, "noSuchOrder", {})).toBe(404);

    const log = JSON.parse(await text(one, "__home/log"));
    expect(log).toContainEqual(expect.objectContaining({ to: "router", what: "/core/GetDeviceInfo" }));
    // The "neighbour" scene adds a second router to this home, hence two. None of the three texts
    // below may show up in the state.
    const state = await text(other, "__home/state");
    expect(JSON.parse(state).routers).toHaveLength(2);
    expect(state).not.toMatch(/sail-away|welcome-aboard|Harbour-2026/);
  } finally {
    await Promise.all(homes.map(({ stop }) => stop()));
  }
});

test("an order without what it needs says so", async () => {
  const home = await serveHome({ dist });
  // Without args, JSON.stringify gives undefined, so the request has no body at all, not an empty
  // object.
  const answer = async (name: string, args?: object) =>
    text(home, `__home/orders/${name}`, { method: "POST", body: JSON.stringify(args) });
  try {
    for (const name of ["userRefuses", "phoneIsSet", "pushArrives", "accountGetsNetwork", "service"])
      expect(await answer(name)).toContain(`${name} needs arguments`);
    expect(await answer("deviceJoins", { kind: "laptop-pc" })).toContain("needs a name");
    expect(await answer("internetDown")).toContain("done");
  } finally {
    await home.stop();
  }
});

test("no website that is open beside the home gives it orders, neither by a form nor under a name of its own", async () => {
  const home = await serveHome({ dist });
  const { host, origin } = new URL(home.url);
  // Uses Node's request because it sends Host and Origin as given, whereas the fetch standard
  // counts both among the headers a caller may not set.
  const post = (headers: Record<string, string>) =>
    new Promise<number | undefined>((resolve, reject) => {
      const url = `${home.url}__home/orders/internetDown`;
      // The body is not needed, but resume has to drain it so that the answer can end.
      request(url, { method: "POST", headers }, (answer) => resolve(answer.resume().statusCode))
        .on("error", reject)
        .end("{}");
    });
  // Resolves with whichever event comes first. A refused handshake arrives as "error", which would
  // be thrown if nothing listened for it.
  const connect = (path: string, origin: string) =>
    new Promise<string>((resolve) => {
      const socket = new WebSocket(`ws://${host}${path}one`, { origin });
      for (const end of ["open", "error"]) socket.once(end, () => resolve(end));
    });
  try {
    const website = "http://website.example";
    // A plain form can post text/plain to another site without a preflight, so the home itself has
    // to turn it down by its origin.
    expect(await post({ origin: website, "content-type": "text/plain" })).toBe(403);
    expect(await post({ origin: "null" })).toBe(403);
    expect(await post({ host: "website.example" })).toBe(403);
    for (const path of [pushPath, paths.phone]) expect(await connect(path, website)).toBe("error");
    // The status alone would not show that the refused orders had no effect.
    expect(home.world.internet.up).toBe(true);

    // The same paths open for the home's own origin, so the refusals above were due to the origin
    // and not to the path.
    for (const path of [pushPath, paths.phone]) expect(await connect(path, origin)).toBe("open");
    expect(await post({ origin })).toBe(200);
    expect(home.world.internet.up).toBe(false);
  } finally {
    await home.stop();
  }
});
