import { html } from "lit-html";
import { vrex } from "../../corvex-lib/corvex-vrex";
import { reportFailure } from "../../runtime/failures";
import type { Sandbox } from "../../runtime/sandbox";
import { t, text } from "../../runtime/text/translate";

interface WifiSave {
  title: string;
  subtext?: string;
  /** The spinner stays until the save has ended, whatever else happens on the way. */
  isHeld?: boolean;
  /** After ten seconds it says what takes so long. */
  laterTitle?: string;
  /** Milliseconds for which its Wi-Fi may still go down after the answer */
  patience?: number;
}

const restarting = text("Restarting your Wi-Fi...");
const upToAMinute = text("This could take up to a minute");
const guestAccess: WifiSave = {
  title: text("Configuring Guest Access..."),
  subtext: upToAMinute,
  laterTitle: restarting,
};

/** What can be saved at the price of the router's Wi-Fi, and what the user sees meanwhile */
export const wifiSaves = {
  networks: { title: restarting, subtext: upToAMinute, isHeld: true, patience: 25_000 },
  radio: { title: restarting, subtext: upToAMinute },
  /** DFS, and several bands at once */
  radioFeature: { title: restarting, subtext: text("This could take a couple of minutes") },
  guestAccess: { ...guestAccess, isHeld: true },
  guestSwitch: guestAccess,
  macFilter: { title: text("Saving..."), isHeld: true },
} satisfies Record<string, WifiSave>;

/**
 * - `saved`: the router has the new settings, and the phone is back on its Wi-Fi
 * - `cutOff`: the router has them, but the phone has not found back
 * - `failed`: the router has kept the old ones, as far as anybody knows; the model has told the user why
 */
export type WifiOutcome = "saved" | "cutOff" | "failed";

const longWait = 10_000;

const spinnerText = (title: string, subtext?: string) =>
  subtext ? html`${t(title)}<p class="subtext">${t(subtext)}</p>` : t(title);

/** Saves something for which the router restarts its Wi-Fi, under a spinner that ends with the save. */
export async function saveWifi(
  { uiInterface }: Sandbox,
  what: keyof typeof wifiSaves,
  save: () => Promise<unknown>,
): Promise<WifiOutcome> {
  const { title, subtext, isHeld = false, laterTitle, patience }: WifiSave = wifiSaves[what];
  const { timeoutDelayWirelessCheck } = vrex.getOptions();
  if (patience) vrex.setOptions({ timeoutDelayWirelessCheck: patience });
  uiInterface.showSpinner(spinnerText(title, subtext));
  uiInterface.holdSpinner = isHeld;
  const later = setTimeout(() => {
    if (laterTitle) uiInterface.renameSpinner(spinnerText(laterTitle, subtext));
  }, longWait);
  try {
    await save();
    return "saved";
  } catch (failure) {
    return outcomeOf(failure as { kind?: string; result?: string });
  } finally {
    clearTimeout(later);
    if (isHeld) uiInterface.forceHideSpinner();
    else uiInterface.hideSpinner();
    vrex.setOptions({ timeoutDelayWirelessCheck });
  }
}

function outcomeOf(failure: { kind?: string; result?: string }): WifiOutcome {
  if (failure.result === "failed_to_reconnect_to_router") return "cutOff";
  if (!failure.kind) reportFailure("the Wi-Fi could not be saved", failure);
  return "failed";
}
