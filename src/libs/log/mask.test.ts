import { expect, test } from "vitest";
import { maskField, obscureData, obscureField } from "./mask";

const x = "xxxxxxxxxxxxxxx";

test.each([
  ["a password", '{"password":"abc"}', `{"password":"${x}"}`],
  [
    "a password with a quote in it",
    '{"password":"a\\"bc","ssid":"Home"}',
    `{"password":"${x}","ssid":"Home"}`,
  ],
  [
    "a password that ends in a backslash",
    '{"password":"abc\\\\","ssid":"Home"}',
    `{"password":"${x}","ssid":"Home"}`,
  ],
  ["an empty password", '{"password":"","ssid":"Home"}', `{"password":"${x}","ssid":"Home"}`],
  ["a hint, not cut at the word password", '{"passwordHint":"dog"}', `{"passwordHint":"${x}"}`],
  [
    "a longer name",
    '{"newPassword":"abc","mainWiFiPassword":"d"}',
    `{"newPassword":"${x}","mainWiFiPassword":"${x}"}`,
  ],
  ["a number", '{"password":12,"lastName":null}', '{"password":12,"lastName":null}'],
  ["a plain text", 'firstName = "Maya", alias="M"', `"firstName":"${x}", "alias":"${x}"`],
  ["a token and a key", '{"refresh_token":"r","key1":"k"}', `{"refresh_token":"${x}","key1":"${x}"}`],
  ["a header", '{"X-Vantrel-Token":"t"}', `{"X-Vantrel-Token":"${x}"}`],
  ["a text that was cut off", 'sent {"password":"sail-aw', `sent {"password":"${x}"`],
  ["a web address", "https://192.168.1.1/VREX/", "https-//192-168-1-1/VREX/"],
  ["a file address", "file:///var/data/a.txt", "file-///var/data/a.txt"],
  ["a host name", '{"domainName":"a.b.c"}', '{"domainName":"a-b.c"}'],
  ["what is harmless", '{"ssid":"Home","adminPasswordSet":true}', '{"ssid":"Home","adminPasswordSet":true}'],
])("%s leaves the app so", (_, text, expected) => expect(obscureData(text)).toBe(expected));

test("a record within a text within a record stays valid, at every depth", () => {
  const secret = 'q"\\"\\';
  const inner = JSON.stringify({ token: secret, ssid: "Home" });
  const middle = JSON.stringify({ body: inner, username: secret });
  const texts = [inner, middle, JSON.stringify({ middle })];
  for (const text of texts) {
    const masked = obscureData(text);
    expect(masked).not.toContain("q");
    expect(masked).toContain("Home");
    expect(() => JSON.parse(masked)).not.toThrow();
  }
});

test("by name, a record under a private name goes whole, and a misleading text harms nobody", () => {
  const data = {
    passphrases: ["one", "two"],
    password: { label: "Password", value: "three" },
    note: "my password:",
    ssid: "Home",
    isPasswordSet: true,
  };
  expect(JSON.parse(JSON.stringify(data, maskField))).toEqual({
    passphrases: x,
    password: x,
    note: "my password:",
    ssid: "Home",
    isPasswordSet: true,
  });
});

test("by name, addresses are defaced within their own value", () => {
  const data = { https: "https://a.b/c", domainName: "a.b.c", http: "yes" };
  expect(JSON.parse(JSON.stringify(data, obscureField))).toEqual({
    https: "https-//a-b/c",
    domainName: "a-b.c",
    http: "yes",
  });
});

test.each([
  ["without any field", `${"a-b_".repeat(50_000)}${"\\".repeat(200_000)}`],
  ["that seems to begin a file's address again and again", "file:".repeat(80_000)],
])("a long text %s holds nobody up", (_, text) => {
  const begin = performance.now();
  obscureData(text);
  expect(performance.now() - begin).toBeLessThan(2000);
});
