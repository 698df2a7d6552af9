import { messageOf } from "../runtime/failures";
import { inTime } from "../runtime/inTime";

import "../runtime/globals";

/** True in the native shell, false in a plain browser. */
export const inShell = (): boolean => window.nativeShell !== undefined;

export const hasPlugin = (service: string): boolean =>
  window.nativeShell?.services.includes(service) ?? false;

/** The shell is there but does not know the plugin, or the plugin refused. */
export class PluginError extends Error {}

/** One call to a native plugin. Rejects with a PluginError; a plugin that never answers is the caller's to time. */
export function callPlugin<Answer = void>(
  service: string,
  action: string,
  ...args: readonly unknown[]
): Promise<Answer> {
  return new Promise((resolve, reject) => {
    if (!window.nativeShell) reject(new PluginError(`no native shell for ${service}.${action}`));
    else
      window.nativeShell.exec(
        (answer) => resolve(answer as Answer),
        (error) => reject(failure(error)),
        service,
        action,
        args,
      );
  });
}

/** A call that goes on answering until the plugin is told to stop, or fails. */
export function subscribePlugin<Answer>(
  service: string,
  action: string,
  args: readonly unknown[],
  onAnswer: (answer: Answer) => void,
  onFailure: (error: PluginError) => void,
): void {
  window.nativeShell?.exec(
    (answer) => onAnswer(answer as Answer),
    (error) => onFailure(failure(error)),
    service,
    action,
    args,
  );
}

/** The same for a caller to which a failure is only silence. */
export function followPlugin<Answer>(
  service: string,
  action: string,
  onAnswer: (answer: Answer) => void,
  ...args: readonly unknown[]
): void {
  subscribePlugin(service, action, args, onAnswer, ({ message }) =>
    console.warn(`${action} failed`, message),
  );
}

type Operations<Plugin> = { [Action in keyof Plugin]: (...args: never[]) => Promise<unknown> };

/**
 * The face of a small plugin, each method one action of it. Where the plugin is missing, fails or stays silent,
 * the browser's stand-in answers: these promises never reject.
 */
export function pluginOr<Plugin extends Operations<Plugin>>(service: string, standIn: Plugin): Plugin {
  const operation =
    (action: string, otherwise: (...args: never[]) => Promise<unknown>) =>
    async (...args: never[]) => {
      if (hasPlugin(service)) {
        try {
          return await inTime(callPlugin<unknown>(service, action, ...args));
        } catch (error) {
          console.warn(`${service}.${action} failed`, messageOf(error));
        }
      }
      return otherwise(...args);
    };
  const operations = Object.entries<(...args: never[]) => Promise<unknown>>(standIn);
  return Object.fromEntries(operations.map(([action, web]) => [action, operation(action, web)])) as Plugin;
}

const failure = (error: unknown) =>
  new PluginError(
    typeof error === "string" ? error : error instanceof Error ? error.message : JSON.stringify(error),
  );
