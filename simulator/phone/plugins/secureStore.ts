import type { Phone } from "../phone";
import type { Plugin } from "../plugin";

/** The phone's key store: it outlives the app's page. */
export const secureStore = ({ secrets }: Phone): Plugin => ({
  setObject: (key: string, value: string) => void secrets.set(key, value),
  getObject: (key: string) => secrets.get(key),
  removeObject: (key: string) => void secrets.delete(key),
});
