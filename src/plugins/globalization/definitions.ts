/** The phone's language and region. */
export interface GlobalizationPlugin {
  /** Such as "en-US"; some phones name no region. */
  getLocaleName(): Promise<string>;
}
