import { vrex } from "../corvex-vrex";
import type {
  GuestNetworkSettings,
  SetGuestNetworkSettingsRequest,
} from "../corvex-vrex/actions/guestnetwork";
import type { Answer } from "../corvex-vrex/contract";

export async function setGuestAccessSettings(
  settings: Pick<GuestNetworkSettings, "isGuestNetworkEnabled" | "radios" | "maxSimultaneousGuests">,
): Promise<Answer> {
  const { isGuestNetworkEnabled, maxSimultaneousGuests } = settings;
  const radios = settings.radios.map(
    ({
      canEnableRadio: _can,
      unavailableReasons: _reasons,
      ...radio
    }): SetGuestNetworkSettingsRequest["radios"][number] => radio,
  );
  const answer = await vrex.send("/guestnetwork/SetGuestNetworkSettings", {
    isGuestNetworkEnabled,
    radios,
    ...(maxSimultaneousGuests !== undefined && { maxSimultaneousGuests }),
  });
  // What was written is not all that a read gives.
  vrex.cache.clear("/guestnetwork/GetGuestNetworkSettings");
  return answer;
}

/** Guests join an open network and sign in on a page of the router, which also counts them. */
export const isCaptivePortal = (settings: Partial<GuestNetworkSettings>): boolean =>
  settings.radios?.some(({ guestPassword }) => guestPassword !== undefined) ?? false;
