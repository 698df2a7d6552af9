/** The iPhone's own prompt for a review in the App Store. */
export interface AppReviewPlugin {
  /** The system decides whether it shows the prompt, and does not tell. */
  requestReview(): Promise<void>;
}
