import { inTime } from "../../runtime/inTime";
import { callPlugin, subscribePlugin } from "../shell";
import type { AppleHomePlugin } from "./definitions";

export type * from "./definitions";

const service = "AppleHomePlugin";
const answerTime = 15_000;
/** For calls that wait for the user */
const promptTime = 300_000;

const call = <Answer = void>(action: string, ...args: unknown[]) =>
  inTime(callPlugin<Answer>(service, action, ...args), answerTime);

/** A browser has no Homes: every call rejects there. */
export const appleHome: AppleHomePlugin = {
  init: () => inTime(callPlugin(service, "init"), promptTime),
  getListOfHomeManagerHomes: () => call("getListOfHomeManagerHomes"),
  supportsAddingNetworkRouter: (home) => call("supportsAddingNetworkRouter", home),
  configureRouter: (payload, token, home) =>
    inTime(callPlugin(service, "configureRouter", payload, token, home), promptTime),
  openHomeApp: () => call("openHomeApp"),
  enableLogging: (log, logError) =>
    subscribePlugin(service, "enableLogging", [], log, ({ message }) => logError(message)),
  disableLogging: () => call("disableLogging"),
  atLeastOneHomeExists: () => call("atLeastOneHomeExists"),
  addDefaultHomeWithCompletion: (home) => call("addDefaultHomeWithCompletion", home),
  hasHomekitAuthorization: () => call("hasHomekitAuthorization"),
};
