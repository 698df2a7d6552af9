import type { MarkupText, Replacements } from "../../runtime/text/translate";

/** What a model or a screen says itself when a request fails in a way that it knows. */
export interface ErrorEntry {
  message?: MarkupText;
  /** For the placeholders of the message */
  replacements?: Replacements;
  /** Selector of the part of the screen beside which the message goes. Without it the message is an alert. */
  element?: string;
  attach?: "before" | "after" | "append";
  /** Swallows the failure. */
  ignore?: boolean;
}

/** By the first error text of the failure. Read when a failure arrives, so its owner may change it before. */
export type ErrorTable = Record<string, ErrorEntry>;
