import type { Phone } from "../phone";
import type { Plugin } from "../plugin";

/** The phone's key store: it outlives the app's page. */
export const secureStore = ({ secrets }: Phone): Plugin => ({
  setObject: (key: string, value: string) => void secrets.set(key, value),
  getObject(key: string) {
    const value = secrets.get(key);
    if (value === undefined) throw new Error("no such key");
    return value;
  },
  removeObject: (key: string) => void secrets.delete(key),
});
