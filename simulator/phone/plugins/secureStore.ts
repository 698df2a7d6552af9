/*
 * Keeps the app's secrets on the phone.
 */
import type { Phone } from "../phone";
import type { Plugin } from "../plugin";

/** The phone's key store: it outlives the app's page. */
export const secureStore = (phone: Phone): Plugin => ({
  setObject: (key: string, value: string) => void phone.secrets.set(key, value),
  async getObject(key: string) {
    const { clock } = phone.world;
    // Only reading waits for the store to open: if it opens at 5000 and the clock says 3200, the
    // answer takes 1800 ms.
    if (phone.secretsOpenAt > clock.now()) await clock.sleep(phone.secretsOpenAt - clock.now());
    return phone.secrets.get(key);
  },
  removeObject: (key: string) => void phone.secrets.delete(key),
});
