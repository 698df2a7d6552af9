import { markupText } from "../../runtime/text/translate";
import type { ErrorEntry, ErrorTable } from "./errorTable";

/** One entry for all the ways in which the cloud is out of reach: a form that moves it moves them all. */
const outOfReach: ErrorEntry = {
  element: ".form",
  attach: "before",
  message: markupText(
    "We are not able to communicate with the cloud. Please check your internet connection and try again.",
  ),
};

/** The messages of the forms that talk to the cloud. A form that needs other messages copies the table. */
export const sharedCloudErrors: ErrorTable = {
  UNKNOWN: {
    element: ".form",
    attach: "before",
    message: markupText("Invalid account information."),
  },
  "Empty response": outOfReach,
  TEMPORARILY_UNAVAILABLE: outOfReach,
  "Error parsing JSON response": outOfReach,
  "Request failed: service unavailable (503)": outOfReach,
  "The host could not be resolved": outOfReach,
  "A server with the specified hostname could not be found.": outOfReach,
  "The Internet connection appears to be offline.": outOfReach,
  "There was an error generating the JSON response": outOfReach,
  "Request failed: not found (404)": outOfReach,
  "SSL handshake failed": outOfReach,
  "There was an error with the request: java.net.SocketTimeoutException": outOfReach,
};
