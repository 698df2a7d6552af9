import { vrex } from "../../corvex-lib/corvex-vrex";
import type { ActionPath } from "../../corvex-lib/corvex-vrex/actions";
import type { RequestOptions, SendSettings } from "../../corvex-lib/corvex-vrex/contract";
import type { Emitter } from "../../runtime/emitter";
import { reportFailure } from "../../runtime/failures";
import type { Schema } from "../../runtime/schema";
import { cloud } from "../../vrex-js/cloud-rest";
import type { CloudSettings } from "../../vrex-js/cloud-rest/client";
import { Failure, isFailure } from "../../vrex-js/failure";
import type { ErrorHandler, ErrorSource } from "../errorHandler/errorHandler";
import { services } from "../services";

export type CloudPath = `/${string}-service/${string}`;

/**
 * An action of the router, a path of the cloud, or an operation that gives the path or the answer itself. A model
 * declares a path as `readonly`: TypeScript would otherwise take it for any string.
 */
export type Command = ActionPath | CloudPath | (() => string | Promise<unknown>);

/** A model or a collection that makes requests. */
export interface Sender extends Emitter, ErrorSource {
  errorHandler: ErrorHandler;
  /** Requests go to the cloud. */
  isCloud: boolean;
  /** Checks the answer to a cloud read. */
  schema?: Schema | undefined;
}

export interface Outgoing {
  command: Command;
  /** The cloud request's method; for a router request it only appears in reports */
  method: "GET" | "POST" | "PUT" | "DELETE";
  body: object;
  /** Options for the router client, for this request */
  options?: RequestOptions | undefined;
  settings?: (SendSettings & CloudSettings) | undefined;
}

/** Sends the one request of a read or a write. */
export async function send(sender: Sender, outgoing: Outgoing): Promise<unknown> {
  const { command, method, body, options, settings } = outgoing;
  const path = typeof command === "function" ? command.call(sender) : command;
  if (typeof path !== "string") return path;
  if (!sender.isCloud) return vrex.send(path as ActionPath, body as never, options, settings);
  if (method !== "GET") return cloud.send(path, method, body, settings);
  return cloud.send(path, method, undefined, { schema: sender.schema, ...settings });
}

export const leaveBreadcrumb = (failure: Failure): void =>
  services().mintReport?.leaveBreadcrumb(`VREX Error: ${JSON.stringify(failure)}`);

/** Returns the command, and throws if the model has not declared it. */
export function declared(command: Command | undefined, example: string): Command {
  if (command) return command;
  throw new Error(`You must set the command for your component. Example: ${example}`);
}

/** Prevents an unhandled rejection when a caller ignores the result: the error handler has told the user. */
export function tolerant<T>(result: Promise<T>): Promise<T> {
  result.catch((error: unknown) => {
    if (!isFailure(error)) reportFailure("a model's request failed", error);
  });
  return result;
}

/**
 * Whether an answer was read in this run of the app. One stored by an earlier run may be shown, but must not be
 * written back.
 */
export const isOfThisRun = (action: string, answer: unknown): boolean =>
  !(answer as { fromCache?: true }).fromCache ||
  vrex.getOptions().appCaching === "forceCache" ||
  vrex.cache.data[action]?.keptAt !== undefined;

/** The router accepted a write, and the phone did not get back to it afterwards. */
export const isCutOff = (error: unknown): boolean =>
  isFailure(error) && error.result === "failed_to_reconnect_to_router";

/** The connection broke before the answer: a write may have reached the router or not. */
export const isUnanswered = (error: unknown): boolean =>
  isFailure(error) && (error.kind === "lost" || error.kind === "interrupted") && !isCutOff(error);

/** For the read before a write. When it fails, nothing was written, so the outcome is not in doubt. */
export function refuseSave(error: unknown): never {
  throw isFailure(error) ? new Failure("refused", error) : error;
}

/** The serial number of the router that the client talks to. */
export const currentRouter = (): string => vrex.cache.deviceInfo?.serialNumber ?? "";

/** Blurs the focused field, which closes the keyboard. */
export function leaveField(): void {
  if (document.activeElement instanceof HTMLElement) document.activeElement.blur();
}
