/** The strip with the clock and the battery above the app. */
export interface StatusBarPlugin {
  hide(): Promise<void>;
  show(): Promise<void>;
  /** White text, for a dark page. */
  styleLightContent(): Promise<void>;
}

/** Android draws the strip over the app, in a colour of the app's choice. */
export interface StatusBarManagerPlugin {
  show(): Promise<void>;
  setColor(color: string): Promise<void>;
  setTranslucent(): Promise<void>;
  setTransparent(): Promise<void>;
}
