import { text } from "../../runtime/text/translate";

/** What the user sees during a save, and what the save interrupts. Texts are translated when they are shown. */
export interface SaveSpinner {
  title?: string;
  subtext?: string;
  /** Replaces the title after ten seconds. */
  laterTitle?: string;
  /** Stays for five seconds with a check mark after a success. */
  doneTitle?: string;
  /** Milliseconds for which the Wi-Fi may still go down after the answer */
  patience?: number;
}

const restarting = text("Restarting your Wi-Fi...");
const upToAMinute = text("This could take up to a minute");

/** The saves for which the router restarts its Wi-Fi or its DHCP server */
export const saveSpinners = {
  networks: { title: restarting, subtext: upToAMinute, patience: 25_000 },
  radio: { title: restarting, subtext: upToAMinute },
  /** DFS and MLO */
  radioFeature: { title: restarting, subtext: text("This could take a couple of minutes") },
  localNetwork: { title: restarting, subtext: text("This could take a couple of minutes") },
  guestAccess: { title: text("Configuring Guest Access..."), subtext: upToAMinute, laterTitle: restarting },
  macFilter: { title: text("Saving...") },
  reserving: { title: text("Reserving"), subtext: upToAMinute, doneTitle: text("Reserved") },
  releasing: { title: text("Removing"), subtext: upToAMinute, doneTitle: text("Removed") },
} satisfies Record<string, SaveSpinner>;
