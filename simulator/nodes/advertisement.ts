import { VREX_SERVICE } from "../../src/shared/bluetooth/gatt";
import type { NewNode } from "./newNode";

/** The maker's company identifiers, least significant byte first */
const companies = { older: [0x5c, 0xf1], newer: [0xe3, 0xf4] };

/** Company, whether its internet port is connected, and its role: 1 once it is set up. */
export const manufacturerData = ({ isOlder, router, isUnconfigured, modeLimitation }: NewNode): Buffer =>
  Buffer.from([
    ...companies[isOlder ? "older" : "newer"],
    router.line === "Connected" ? 1 : 0,
    isUnconfigured ? modeLimitation : 1,
  ]);

export const advertisedName = "Vantrel";

const structure = (type: number, data: Buffer) => Buffer.from([data.length + 1, type, ...data]);

/** As Android hands it over: flags, name, manufacturer data and service, filled with zeros to 62 bytes. */
export const rawRecord = (node: NewNode): Buffer =>
  Buffer.concat(
    [
      structure(0x01, Buffer.from([0x06])),
      structure(0x09, Buffer.from(advertisedName)),
      structure(0xff, manufacturerData(node)),
      structure(0x07, Buffer.from(VREX_SERVICE.replaceAll("-", ""), "hex").reverse()),
    ],
    62,
  );
