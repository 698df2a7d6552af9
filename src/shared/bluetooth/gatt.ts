/** The service through which a node takes router requests before it has a network. */
export const VREX_SERVICE = "00002080-8eab-46c2-b788-0e9440016fd1";
/** Answers come as notifications of this characteristic. */
export const CONTROL_POINT = "00002081-8eab-46c2-b788-0e9440016fd1";
/** Requests are written to this one. */
export const VREX_DATA = "00002082-8eab-46c2-b788-0e9440016fd1";

/** What fits into one write or notification on every phone */
export const pieceSize = 20;

export interface Message {
  /** Lines of the form "Name:value" */
  headers: string[];
  body: unknown;
}

/** Header lines, an empty line and the JSON, behind their length in two bytes, most significant first. */
export function toPieces({ headers, body }: Message): Uint8Array[] {
  const text = new TextEncoder().encode([...headers, "", JSON.stringify(body)].join("\r\n"));
  const bytes = Uint8Array.from([text.length >> 8, text.length & 0xff, ...text]);
  return Array.from({ length: Math.ceil(bytes.length / pieceSize) }, (_, index) =>
    bytes.subarray(index * pieceSize, (index + 1) * pieceSize),
  );
}

/** Joins the pieces of the messages that arrive over one link. */
export class MessageReader {
  #bytes: number[] = [];

  /** Returns the message that this piece completes. Throws if that holds no JSON. */
  add(piece: Uint8Array): Message | undefined {
    this.#bytes.push(...piece);
    const [high = 0, low] = this.#bytes;
    if (low === undefined || this.#bytes.length < 2 + high * 256 + low) return undefined;
    const lines = new TextDecoder().decode(Uint8Array.from(this.#bytes.splice(0).slice(2))).split("\r\n");
    const emptyLine = lines.indexOf("");
    return { headers: lines.slice(0, emptyLine), body: JSON.parse(lines.slice(emptyLine + 1).join("\r\n")) };
  }
}
