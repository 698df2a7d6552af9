/** The phone's own app for calls. */
export interface DialerPlugin {
  /** Opens it with the number filled in; the user places the call. */
  dial(number: string): Promise<void>;
}
