/*
 * Checks `StorageService` against the key store of a simulated phone, whose contents and faults
 * the tests set through `phone`. Each service instance has its own memory, so a new one sees only
 * what was really stored. The clock is fake: it has to be advanced for writes to arrive and for
 * records to expire.
 */
import * as v from "valibot";
import { afterEach, beforeEach, expect, test, vi } from "vitest";
import { installShell } from "../../simulator/phone/inProcess";
import { World } from "../../simulator/world";
import { StorageService } from "./storage";

/**
 * Shared by all tests, so its secrets and faults are cleared before each one.
 */
const world = new World();
const { phone } = world;
/**
 * A test may call it early to take the key store away. It then runs a second time in `afterEach`.
 */
let uninstall: () => void;

beforeEach(() => {
  vi.useFakeTimers();
  vi.spyOn(console, "log").mockReturnValue();
  vi.spyOn(console, "warn").mockReturnValue();
  vi.spyOn(console, "error").mockReturnValue();
  localStorage.clear();
  phone.secrets.clear();
  phone.faults.clear();
  uninstall = installShell(phone);
});
afterEach(() => {
  uninstall();
  vi.useRealTimers();
});

/** The same service in the app's next run. */
const afterRestart = () => new StorageService();

test("a record outlives the run in the key store, and nowhere else", async () => {
  const storage = new StorageService();
  // This `expire` is long past. If `set` kept it, the first read would reject the record as
  // expired.
  const record = { username: "owner@example.com", expire: 5 };
  const written = vi.fn();
  storage.set("usercredentials", record, undefined, written);
  // Answered from the service's memory, before the write has been given time to arrive.
  expect(await storage.get("usercredentials", v.unknown())).toMatchObject({ username: "owner@example.com" });
  await vi.advanceTimersByTimeAsync(0);
  expect(written).toHaveBeenCalledWith();
  // The old `expire` is gone and none was passed to `set`. The timestamp can be compared exactly
  // because the fake clock has not moved.
  expect(await afterRestart().get("usercredentials", v.unknown())).toEqual({
    username: "owner@example.com",
    timestamp: Date.now(),
  });
  expect(record).toEqual({ username: "owner@example.com", expire: 5 });
  expect(localStorage.length).toBe(0);
  expect(JSON.stringify(vi.mocked(console.log).mock.calls)).not.toContain("owner@");
});

// Only plain objects get a timestamp. A stored null is the text "null", which differs from a
// record that is not there.
test.each([7, "text", [1, 2], null])("%j is stored as it is", async (value) => {
  new StorageService().set("timeSinceLastMotionNotification", value);
  await vi.advanceTimersByTimeAsync(0);
  expect(await afterRestart().get("timeSinceLastMotionNotification", v.unknown())).toEqual(value);
});

test("an expired record is gone", async () => {
  const storage = new StorageService();
  storage.set("eula", { seen: true }, 1000);
  // At exactly 1000 milliseconds the record is still good, as only an `expire` below the current
  // time counts as past.
  await vi.advanceTimersByTimeAsync(1000);
  expect(await storage.get("eula", v.unknown())).toMatchObject({ seen: true });
  await vi.advanceTimersByTimeAsync(1000);
  // This read finds the record expired and removes it, so the next one reports it as not found.
  await expect(storage.get("eula", v.unknown())).rejects.toMatchObject({ kind: "missing", error: "expired" });
  await expect(storage.get("eula", v.unknown())).rejects.toMatchObject({
    kind: "missing",
    error: "not found",
  });
  await vi.advanceTimersByTimeAsync(0);
  expect(phone.secrets.size).toBe(0);
});

test("a value that was written while an older one was read wins", async () => {
  phone.secrets.set("eula", '{"seen":false}');
  const storage = new StorageService();
  // Not awaited: the key store has been asked but has not answered when `set` puts the newer value
  // into memory, and the late answer must not replace it.
  const reading = storage.get("eula", v.unknown());
  storage.set("eula", { seen: true });
  expect(await reading).toMatchObject({ seen: true });
});

test("a broken record counts as none", async () => {
  phone.secrets.set("eula", "{");
  await expect(new StorageService().get("eula", v.unknown())).rejects.toMatchObject({
    kind: "missing",
    error: "not found",
  });
  // The failed read also drops the broken text from the key store.
  await vi.advanceTimersByTimeAsync(0);
  expect(phone.secrets.size).toBe(0);
});

test.each(["failing", "silent"] as const)("with a %s key store records live for the run", async (fault) => {
  phone.faults.set("SecureStorePlugin", fault);
  const storage = new StorageService();
  const written = vi.fn();
  storage.set("usercredentials", { token: "t" }, undefined, written);
  // `set` fills the memory before it turns to the key store, so this run can read the record
  // whatever the store does.
  expect(await storage.get("usercredentials", v.unknown())).toMatchObject({ token: "t" });
  await vi.advanceTimersByTimeAsync(3000);
  expect(written).toHaveBeenCalled();
  // The expectation is attached before the clock moves, so that the rejection is already handled
  // when it comes. With a silent store it comes only as time passes.
  const missing = expect(afterRestart().get("usercredentials", v.unknown())).rejects.toMatchObject({
    kind: fault === "silent" ? "lost" : "missing",
  });
  await vi.advanceTimersByTimeAsync(8000);
  await missing;
});

// A key that is not listed as plain counts as a secret, so a new kind of record stays out of web
// storage by default. Keys starting with "optin-" are plain by their prefix.
test.each([
  ["usercredentials", false],
  ["originalCredentials", false],
  ["twoSVOauthSettings", false],
  ["notifications.registrationInfo", false],
  ["a record of tomorrow", false],
  ["eula", true],
  ["optin-owner@example.com-1", true],
])("without a key store %s lies in web storage: %s", async (key, isPlain) => {
  uninstall();
  const storage = new StorageService();
  storage.set(key, { value: 1 });
  // Both kinds can be read in the same run, the secret ones from memory.
  expect(await storage.get(key, v.unknown())).toMatchObject({ value: 1 });
  expect(localStorage.getItem(key) !== null).toBe(isPlain);
  storage.delete(key);
  await expect(storage.get(key, v.unknown())).rejects.toMatchObject({ kind: "missing", error: "not found" });
});
