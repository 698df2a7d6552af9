/** The notch that some displays have at their upper edge. */
export interface DisplayCutoutPlugin {
  hasCutout(): Promise<boolean>;
  /** `top`: pixels to keep free */
  getCutoutInfo(): Promise<{ top: number }>;
}
