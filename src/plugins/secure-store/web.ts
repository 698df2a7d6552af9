import type { SecureStorePlugin } from "./definitions";

const kept = new Map<string, string>();

/** A browser has no safe place for a secret: it lives in memory until the page goes. */
export const webSecureStore: SecureStorePlugin = {
  async setObject(key, value) {
    kept.set(key, value);
    return true;
  },
  getObject: async (key) => kept.get(key),
  async removeObject(key) {
    kept.delete(key);
  },
};
