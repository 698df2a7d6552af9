/*
 * Starts the app in a simulated world of phone, router and cloud, and checks what reaches the far
 * ends: uploads in the cloud, mails from the router, the phone's e-mail composer and its
 * clipboard. The first group calls the report functions directly, the second goes through the
 * popup that a shake or quick taps open. A test shapes its world with `arrange` before the start
 * or with `orders` later, then waits in the app's time until the effect shows.
 */
import { describe, expect, test } from "vitest";
import { reportsOf } from "../../../simulator/cloud/reports";
import { orders } from "../../../simulator/orders";
import { sharingOf } from "../../../simulator/phone/plugins/sharing";
import { sysinfoOf } from "../../../simulator/router/actions/diagnostics";
import type { World } from "../../../simulator/world";
import { startApp } from "../../../testing/startApp";

/**
 * Gives a function instead of acting at once, because the world exists only when `startApp` calls
 * `arrange`.
 */
const withService = (service: string) => (world: World) => {
  orders.scene(world, { name: "plainRouter" });
  world.router.services.switch(service, true);
};
/**
 * The addresses the router has mailed its system information to, in the order of the log.
 */
const mailed = ({ log }: World) =>
  log.entries
    .filter(({ what }) => what === "System information")
    .map(({ detail }) => (detail as { to: string }).to);

describe("a cloud report", () => {
  test.each([
    { road: "a mesh", arrange: () => {}, field: "uploadRequestUUID" },
    { road: "Diagnostics5", arrange: withService("/diagnostics/Diagnostics5"), field: "uploadId" },
    { road: "Diagnostics4", arrange: withService("/diagnostics/Diagnostics4"), field: "uploadId" },
  ])("by $road names the router's upload and tells no secret", async ({ arrange, field }) => {
    const app = await startApp({ signedIn: "cloud", arrange });
    const { token = "", refresh_token = "" } = app.sandbox.connectivity.getCredentials();
    const secrets = { token, refresh_token, adminPassword: "Harbour-2026!", passphrase: "sail-away-2026" };
    // Secrets are written to the log on purpose. Finding the careless line in the upload shows
    // that the entry was sent, so the secrets are absent because they were masked and not because
    // the line was lost.
    (await import("../../libs/log/entries")).write("a careless line", secrets);
    const { initialize } = await import("./reportFunctions");
    await app.finish(initialize().sendReport("hello"));
    // `sendReport` does not wait for the router's mail, so the mail gets a moment before it is
    // counted.
    await app.wait(1);

    const [upload] = reportsOf(app.world.cloud).uploads;
    // Comparing whole lists also proves that the router made exactly one upload for the report.
    expect([upload?.meta[field]]).toEqual(sysinfoOf(app.world.router).uploads);
    expect(upload?.meta).toMatchObject({
      uploadSubType: "USER_INITIATED",
      loginType: "cloud",
      behindRouter: true,
      connectivity: "wifi",
    });
    expect(upload?.log).toContain("a careless line");
    for (const secret of Object.values(secrets)) expect(JSON.stringify(upload)).not.toContain(secret);
    expect(mailed(app.world)).toEqual(["router-logs@vantrel.example"]);
  });

  // The router never says that it has finished, so the app has to give up by itself. The report is
  // still sent, with an id in the form of a UUID.
  test("goes without the router's part after eleven queries", async () => {
    const app = await startApp({ signedIn: "local", arrange: withService("/diagnostics/Diagnostics5") });
    orders.sysinfoNeverCompletes(app.world);
    await app.finish((await import("./reportFunctions")).initialize().sendReport(""));
    expect(app.world.log.count("/diagnostics/GetSysinfoRequestStatus")).toBe(11);
    expect(reportsOf(app.world.cloud).uploads[0]?.meta["uploadId"]).toMatch(/^[\da-f-]{36}$/);
  });

  test("has its own text and result when reports overlap", async () => {
    const app = await startApp({ signedIn: "local" });
    const { initialize } = await import("./reportFunctions");
    const report = initialize("APP_INITIATED");
    // A router given by the caller is not read again, and its missing fields are filled with
    // placeholders. The cloud refuses the short number "P17" at registration, so this report
    // rejects before it uploads anything.
    const prototype = initialize("MANUALLY_REPORT", { serialNumber: "P17" });
    const results = await app.finish(
      Promise.allSettled([report.sendReport("one"), prototype.sendReport("two"), report.sendReport("three")]),
    );
    expect(results.map(({ status }) => status)).toEqual(["fulfilled", "rejected", "fulfilled"]);
    // Sorted, because overlapping uploads may arrive in either order.
    expect(
      reportsOf(app.world.cloud)
        .uploads.map(({ meta }) => meta["userInput"])
        .sort(),
    ).toEqual(["one", "three"]);
    await app.until(() => app.world.log.count("Serial number too short") === 1);
  });
});

describe("the send-logs popup", () => {
  async function shaken(arrange?: (world: World) => void) {
    const app = await startApp({ signedIn: "cloud", ...(arrange && { arrange }) });
    // The app starts to watch for shakes some time after its start; an earlier shake would be
    // lost.
    await app.until(() => sharingOf(app.world.phone).onShake);
    orders.phoneIsShaken(app.world);
    await app.until("Send logs");
    return app;
  }

  test("uploads, and has the router write to the valid addresses", async () => {
    const app = await shaken();
    await app.tap("Share logs");
    await app.until("Verify email");
    expect(await app.valueIn("name@example.com")).toBe("owner@example.com");
    // Spaces are trimmed, and the piece that is no address and the empty ones are dropped. One
    // address remains, which joins the fixed one in the mails below.
    await app.type("name@example.com", " leo@example.com, nonsense,,");
    await app.tap("Share logs");
    await app.until("Thanks for helping");
    await app.wait(1);
    expect(reportsOf(app.world.cloud).uploads[0]?.meta["userInput"]).toBe("MANUALLY: LOG REPORTED");
    expect(mailed(app.world)).toEqual(["router-logs@vantrel.example", "leo@example.com"]);
  });

  // The upload is cut off, so the popup falls back on the e-mail. Diagnostics5 is switched on so
  // that the attached log can name an upload of the router.
  test("composes an e-mail instead of thanking when the upload fails", async () => {
    const app = await shaken(withService("/diagnostics/Diagnostics5"));
    orders.answer(app.world, { action: "POST /storage-service/rest/deviceuploads", cut: "request" });
    await app.tap("Share logs");
    await app.until("Verify email");
    await app.tap("Share logs");
    const { emails } = sharingOf(app.world.phone);
    await app.until(() => emails.length > 0);
    await app.seesNo("Thanks for helping");
    expect(emails[0]).toMatchObject({ to: "feedback@vantrel.example", subject: "Send app logs" });
    // The last upload counts, since the failed report may have had the router make one before the
    // e-mail did.
    expect(emails[0]?.attachments["log.txt"]).toContain(
      `"uploadRequestUUID": "${sysinfoOf(app.world.router).uploads.at(-1)}"`,
    );
  });

  test("offers only the copy without an e-mail account, and says when that fails", async () => {
    const app = await shaken((world) => orders.phoneHasEmailAccount(world, { has: false }));
    await app.seesNo("Share logs");
    // The first copy meets a clipboard that does not answer; the same order without a fault
    // repairs it for the second.
    orders.plugin(app.world, { service: "ClipboardPlugin", fault: "silent" });
    await app.tap("Copy error log");
    await app.until("The log could not be copied");
    orders.plugin(app.world, { service: "ClipboardPlugin" });
    await app.tap("Copy error log");
    await app.until("Successfully copied");
    // This word takes the place of an upload id when the router lacks Diagnostics5 or the cache
    // holds no device information.
    expect(sharingOf(app.world.phone).clipboard).toContain('"uploadRequestUUID": "No supported"');
  });

  test("opens again after another dialog took its place, but not while the app is paused", async () => {
    const app = await shaken();
    // Not awaited, since the alert stays open to the end of the test.
    void app.sandbox.dialog.alert({ title: "Stop", buttonLabels: { cancel: "OK" } });
    await app.seesNo("Send logs");
    orders.phonePauses(app.world);
    // Pausing stops the watch and resuming starts it anew. Both take effect with a delay, so each
    // is awaited before the next step.
    await app.until(() => !sharingOf(app.world.phone).onShake);
    orders.phoneResumes(app.world);
    await app.until(() => sharingOf(app.world.phone).onShake);
    orders.phoneIsShaken(app.world);
    await app.until("Send logs");
    await app.back();
    await app.sees("Stop");
  });

  // Pauses are in seconds and steps in pixels, against limits of 300 ms and 24 pixels from the
  // first tap. With steps of 20, the third tap is 40 away and begins a new run, so no run gets
  // past two. The change of screen after three taps leaves two runs of three, short of the six
  // needed.
  test.each([
    { taps: "fast on one spot", pause: 0.15, step: 1, changesScreen: false, opens: true },
    { taps: "slow", pause: 0.5, step: 0, changesScreen: false, opens: false },
    { taps: "wandering", pause: 0.15, step: 20, changesScreen: false, opens: false },
    { taps: "on two screens", pause: 0.15, step: 0, changesScreen: true, opens: false },
  ])("on an iPhone six taps $taps open it: $opens", async ({ pause, step, changesScreen, opens }) => {
    const app = await startApp({ signedIn: "local", platform: "iPhone" });
    // Time enough for a shake watch to begin, so that its absence means something.
    await app.wait(5);
    expect(sharingOf(app.world.phone).onShake).toBeUndefined();
    for (let tap = 0; tap < 6; tap++) {
      if (changesScreen && tap === 3) app.sandbox.globalEvent.emit("page:reinitialize");
      document.body.dispatchEvent(new MouseEvent("pointerup", { bubbles: true, clientX: tap * step }));
      await app.wait(pause);
    }
    // The popup is loaded on demand. Without this wait, the cases that expect none would pass too
    // early.
    await app.wait(2);
    expect(app.all(".sendLogs")).toHaveLength(opens ? 1 : 0);
  });
});
