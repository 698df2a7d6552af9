/** The soft keyboard. */
export interface KeyboardPlugin {
  show(): Promise<void>;
  hide(): Promise<void>;
  /** The bar above an iPhone's keys, with its arrows and "Done". */
  hideAccessoryBar(isHidden: boolean): Promise<void>;
  /** Keeps the web view from scrolling by itself when the keyboard opens. */
  disableScroll(isDisabled: boolean): Promise<void>;
}

export interface KeyboardEvent {
  /** CSS pixels; 0 when the keyboard has gone down */
  height: number;
}
