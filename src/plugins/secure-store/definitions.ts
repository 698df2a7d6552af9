/** The phone's key store: texts that no other app and no backup can read. */
export interface SecureStorePlugin {
  /** False when the store did not take it. */
  setObject(key: string, value: string): Promise<boolean>;
  /** Nothing also when the store fails, as it does for an unknown key. Rejects when the store does not answer. */
  getObject(key: string): Promise<string | undefined>;
  removeObject(key: string): Promise<void>;
}
