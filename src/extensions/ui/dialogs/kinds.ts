import { text } from "../../../runtime/text/translate";

/** What one kind of dialog does differently from the others. */
export interface Kind {
  /** `wait` and `share` never open over a visible dialog of their family; every other type replaces it. */
  type: string;
  /** Classes of the dialog's element. */
  classes: string;
  role?: "alertdialog";
  /** What screen readers call a dialog without a title and a message. Most such dialogs ask for patience. */
  label?: string;
  /** How the log introduces the title. */
  logName?: string;
  /** The class by which the dialog finds those that it replaces. */
  family?: string;
  backKey?: string;
  /** The cancel callback still finds the dialog on screen. */
  cancelsFirst?: boolean;
  /** The confirm callback still finds the dialog on screen. */
  confirmsFirst?: boolean;
  /** The page beneath stops scrolling at once. */
  locksScrolling?: boolean;
}

const smart = { classes: "smartPopup", family: "smartPopup" };

export const kinds = {
  Alert: { ...smart, type: "alert", role: "alertdialog", locksScrolling: true },
  Progress: { ...smart, type: "progressBar" },
  Timer: { ...smart, type: "timer" },
  ButtonsSheet: { ...smart, type: "buttonsSheet", classes: "smartPopup sheet" },
  WheelPicker: {
    ...smart,
    type: "wheelPicker",
    classes: "smartPopup sheet wheelPicker",
    backKey: "closeTimerSelector",
  },
  Homekit: { ...smart, type: "homekit", logName: "Homekit dialog", locksScrolling: true },
  Wait: { ...smart, type: "wait", classes: "smartPopup waitDialog", cancelsFirst: true },
  Share: {
    ...smart,
    type: "share",
    classes: "smartPopup sheet sharePopup",
    label: text("Share"),
    backKey: "SharedModal",
    cancelsFirst: true,
  },
  Popup: {
    type: "popup",
    classes: "realPopup",
    logName: "Popup dialog",
    family: "realPopup",
    cancelsFirst: true,
  },
  Modal: {
    type: "modal",
    classes: "smartPopup modalPopup",
    logName: "Dialog",
    family: "modalPopup",
    cancelsFirst: true,
  },
  Feedback: {
    type: "feedback",
    classes: "feedbackContainer",
    logName: "Feedback dialog",
    cancelsFirst: true,
    confirmsFirst: true,
  },
} satisfies Record<string, Kind>;
