import appAndroid from "../../../../assets/setup/app-android.svg?no-inline";
import appIos from "../../../../assets/setup/app-ios.svg?no-inline";
import networksAndroid from "../../../../assets/setup/networks-android.svg?no-inline";
import networksIos from "../../../../assets/setup/networks-ios.svg?no-inline";
import settingsAndroid from "../../../../assets/setup/settings-android.svg?no-inline";
import settingsIos from "../../../../assets/setup/settings-ios.svg?no-inline";
import wifiEntryAndroid from "../../../../assets/setup/wifi-entry-android.svg?no-inline";
import wifiEntryIos from "../../../../assets/setup/wifi-entry-ios.svg?no-inline";
import { device } from "../../../../runtime/device";

/** The phone's own screens, as they look on this phone */
export const phonePictures = () =>
  device.os === "ios"
    ? { settings: settingsIos, wifiEntry: wifiEntryIos, networks: networksIos, app: appIos }
    : { settings: settingsAndroid, wifiEntry: wifiEntryAndroid, networks: networksAndroid, app: appAndroid };
