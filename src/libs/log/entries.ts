import { device, host } from "../../runtime/device";
import { maskField, maskText } from "./mask";

const logLength = 300;
const mintLogLength = 20;

/** Written out when somebody reads the log: the first date that is formatted takes its time, also at a start. */
interface Entry {
  time: number;
  lines: readonly string[];
}

const ring = new Array<Entry | string>(logLength);
let written = 0;

/** The last lines of the reporter. */
export const mintLogs: string[] = [];

/** The states that setup and connectivity went through, as "machine: state". Their view managers append. */
export const setupHistory: string[] = [];

/** The iPhone's host keeps the log itself. */
export const logKeeper = () => (device.os === "ios" ? host() : undefined);

export function store(entry: Entry | string): void {
  if (logKeeper()) return;
  ring[written % logLength] = entry;
  written++;
}

/** The kept entries, the oldest first. */
export function entries(): string[] {
  const oldest = written > logLength ? written % logLength : 0;
  const kept = [...ring.slice(oldest, written), ...ring.slice(0, oldest)];
  return kept.map((entry) => (typeof entry === "string" ? entry : entryOf(header(entry.time), entry.lines)));
}

const header = (time = Date.now()) => `----[${new Date(time).toUTCString()}]----`;
const entryOf = (head: string, lines: readonly string[]) => `${head}\n${lines.join("\n")}\n`;

/** One call of the console. */
export function write(...args: readonly unknown[]): void {
  const texts = args.map(textOf);
  remember(texts[0]);
  logKeeper()?.receiveWebViewData({
    type: "webviewLog",
    key: "log",
    data: args.map((arg, index) => sendable(arg, texts[index] ?? "")),
  });
  store({ time: Date.now(), lines: texts.map((text, index) => `ARGUMENT ${index + 1}:${text}`) });
}

/** An entry of the run before this one keeps its time; a lone label gets a new one. */
export function restoreLog(entry: string): void {
  const lines = entry.split("\n");
  const head = lines.length > 1 ? (lines.shift() ?? "") : header();
  const kept = lines.filter((line) => line !== "").map(withoutAttachments);
  remember(kept[0]?.replace("ARGUMENT 1:", ""));
  store(entryOf(head, kept));
}

function remember(text = ""): void {
  if (text.includes("Mint log")) mintLogs.push(text);
  if (mintLogs.length > mintLogLength) mintLogs.shift();
}

function textOf(value: unknown): string {
  return withoutAttachments(value instanceof Error ? maskText(describe(value)) : plainText(value));
}

function plainText(value: unknown): string {
  if (typeof value !== "object") return maskText(String(value));
  try {
    return JSON.stringify(value, maskField) ?? "";
  } catch {
    return Object.prototype.toString.call(value);
  }
}

/** Some web views leave the message out of the stack. */
const describe = ({ name, message, stack = "" }: Error) =>
  stack.includes(message) ? stack || name : `${name}: ${message}\n${stack}`;

/** Pictures and other files as text would push everything else out of the log. */
const withoutAttachments = (text: string) =>
  text.replace(/"base64:[^"]*"/g, "(raw base64 data : ignored from the console output)");

/** The host gets values as they are, but for what must not be in a log. */
function sendable(value: unknown, text: string): unknown {
  if (typeof value === "object" && !(value instanceof Error) && !text.includes("base64")) {
    try {
      return JSON.parse(text);
    } catch {}
  }
  return typeof value === "number" || typeof value === "boolean" ? value : text;
}
