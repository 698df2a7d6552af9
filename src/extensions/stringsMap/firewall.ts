import { text } from "../../runtime/text/translate";

/** Protocols of a port rule */
export const protocols = { TCP: text("TCP"), UDP: text("UDP"), Both: text("UDP and TCP") };
