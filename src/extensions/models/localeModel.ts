/*
 * Creates one model that reads the router's local time, an empty text until an answer arrives, and
 * shares it under the registry key `getLocalTime`.
 */
import { create } from "../../runtime/create";
import { shareModels } from "./registry";
import { VantrelModel } from "./vantrelModel";

/** The router's clock. */
class LocalTimeModel extends VantrelModel<{ currentTime: string }> {
  override readonly getCommand = "/locale/GetLocalTime";
  override defaults = () => ({ currentTime: "" });
}

export const getLocalTime = create(LocalTimeModel);

const group = { getLocalTime };

declare module "./registry" {
  interface SharedModels {
    getLocalTime: typeof group;
  }
}

shareModels("getLocalTime", group);
