/*
 * Checks what a device's row displays and which drawing a device key leads to. The table renders
 * each device into a detached element, then reads back its name, connection line and icon labels.
 * Its fixtures build on one another, from a cable to a two-band connection.
 */
import { html, render } from "lit-html";
import { expect, test } from "vitest";
import type { DeviceAttributes } from "../extensions/models/devicelist/deviceModel";
import { deviceIcons, drawingOf } from "./deviceIcons";
import { listDevice } from "./listDevice";

/**
 * With no `wireless` part, the connection counts as a cable.
 */
const cable = { isOnline: true, isNodesRouter: true, parentName: "Office", preferredConnection: {} };
/**
 * Index 2 picks the third strength, "Good signal".
 */
const wireless = { band: "5GHz", radioSSID: "Harbour", signalStrengthIndex: 2 };
const onWifi = { ...cable, preferredConnection: { wireless } };
/**
 * Two bands are named only beside a known parent; the other lines fall back to `band`, hence
 * "(5GHz)".
 */
const fast = { ...cable, preferredConnection: { wireless: { ...wireless, isMLOCapable: true } } };

// Each case holds the expected line, the device and the icon labels in drawing order. An offline
// device has no line at all, so `undefined` is expected.
test.each([
  ["Office (Ethernet)", cable, ["Ethernet"]],
  ["--- (Ethernet)", { ...cable, parentName: undefined }, ["Ethernet"]],
  ["Connected via Ethernet", { ...cable, isNodesRouter: false }, ["Ethernet"]],
  ["Office (5GHz)", onWifi, ["Good signal"]],
  ["--- (5GHz)", { ...onWifi, parentName: undefined }, ["Good signal"]],
  ["Harbour (5GHz)", { ...fast, isNodesRouter: false }, ["Good signal"]],
  ["Office (6GHz, 5GHz)", fast, ["Good signal"]],
  ["--- (5GHz)", { ...fast, parentName: undefined }, ["Good signal"]],
  [
    "Office (Ethernet)",
    { ...cable, isParentalControlled: true, isPrioritized: true },
    ["Parental Controls", "Priority", "Ethernet"],
  ],
  [undefined, { isOnline: false }, []],
])("a device is connected: %s", (line, device, icons) => {
  const row = document.createElement("div");
  // The markup in the name must come out as plain text, not as a bold element.
  const attributes = { deviceName: "<b>Phone</b>", deviceIcon: "smartphone", ...device };
  render(html`${listDevice(attributes as DeviceAttributes)}`, row);
  expect(row.querySelector(".title")?.textContent).toBe("<b>Phone</b>");
  expect(row.querySelector(".subtitle")?.textContent?.trim()).toBe(line);
  const labels = [...row.querySelectorAll("svg[aria-label]")].map((icon) => icon.getAttribute("aria-label"));
  expect(labels).toEqual(icons);
});

test("every device has a picture, whatever its key", () => {
  expect(Object.keys(deviceIcons)).toHaveLength(115);
  expect(drawingOf("router-nobody-knows")).toBe(drawingOf("router-default"));
  // "constructor" is inherited by ordinary objects, so a bare property lookup would find something
  // that is no drawing.
  for (const key of ["generic-device", "unknown-device", "constructor", ""])
    expect(drawingOf(key)).toBe(drawingOf("generic-device-set"));
  expect(drawingOf("blank")).not.toBe(drawingOf("generic-device-set"));
});
