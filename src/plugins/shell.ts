import "../runtime/globals";

/** True in the native shell, false in a plain browser. */
export const inShell = (): boolean => window.nativeShell !== undefined;

/** The shell is there but does not know the plugin, or the plugin refused. */
export class PluginError extends Error {}

/** One call to a native plugin. Rejects with a PluginError; a plugin that never answers is the caller's to time. */
export function callPlugin<Answer = void>(
  service: string,
  action: string,
  ...args: unknown[]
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

/** A call that goes on answering until the plugin is told to stop. */
export function followPlugin<Answer>(
  service: string,
  action: string,
  onAnswer: (answer: Answer) => void,
): void {
  window.nativeShell?.exec(
    (answer) => onAnswer(answer as Answer),
    (error) => console.warn(`${action} failed`, failure(error).message),
    service,
    action,
    [],
  );
}

const failure = (error: unknown) =>
  new PluginError(
    typeof error === "string" ? error : error instanceof Error ? error.message : JSON.stringify(error),
  );
