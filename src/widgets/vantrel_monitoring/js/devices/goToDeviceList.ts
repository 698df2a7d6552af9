import { navigate } from "../../../../runtime/navigate";
import { shouldShowFWUpdatePopup } from "../updateFirmwarePopup";

/** Opens the search for devices, if the router's firmware has one. */
export function goToDeviceList(): void {
  if (!shouldShowFWUpdatePopup()) navigate("vantrel_monitoring/deviceList");
}
