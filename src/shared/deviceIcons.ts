/*
 * Gives each kind of device a drawing and a spoken label, and finds a drawing for any key. The
 * fixed table comes first in `deviceIcons`, followed by a general router and one entry for each
 * model in `products`. Those keys are built from the model in lower case, while the label is the
 * model as written: a model `AB12` would become `router-ab12`, labelled "AB12". `drawingOf` looks
 * a key up in the combined table and falls back to a general picture, so callers get something to
 * draw even for unknown keys. The tables and their labels are built once, when the module loads.
 */
import adfScanner from "icon:adf_scanner";
import airPurifier from "icon:air_purifier";
import alarm from "icon:alarm";
import android from "icon:android";
import aodWatch from "icon:aod_watch";
import assistantDevice from "icon:assistant_device";
import audioVideoReceiver from "icon:audio_video_receiver";
import bolt from "icon:bolt";
import brightnessMedium from "icon:brightness_medium";
import cable from "icon:cable";
import camera from "icon:camera";
import cameraIndoor from "icon:camera_indoor";
import cameraOutdoor from "icon:camera_outdoor";
import cast from "icon:cast";
import coffeeMaker from "icon:coffee_maker";
import computer from "icon:computer";
import deployedCode from "icon:deployed_code";
import deskphone from "icon:deskphone";
import desktopMac from "icon:desktop_mac";
import desktopWindows from "icon:desktop_windows";
import detectorSmoke from "icon:detector_smoke";
import deviceHub from "icon:device_hub";
import devicesOther from "icon:devices_other";
import directionsCar from "icon:directions_car";
import dns from "icon:dns";
import doorbell3p from "icon:doorbell_3p";
import doorbellChime from "icon:doorbell_chime";
import drone2 from "icon:drone_2";
import dvr from "icon:dvr";
import electricMeter from "icon:electric_meter";
import electricalServices from "icon:electrical_services";
import graphicEq from "icon:graphic_eq";
import handyman from "icon:handyman";
import hardDrive from "icon:hard_drive";
import hardDrive2 from "icon:hard_drive_2";
import headMountedDevice from "icon:head_mounted_device";
import homeIotDevice from "icon:home_iot_device";
import homeMaxDots from "icon:home_max_dots";
import homeMini from "icon:home_mini";
import homeSpeaker from "icon:home_speaker";
import host from "icon:host";
import kitchen from "icon:kitchen";
import lan from "icon:lan";
import laptopMac from "icon:laptop_mac";
import lightbulb from "icon:lightbulb";
import chain from "icon:link";
import padlock from "icon:lock";
import menuBook from "icon:menu_book";
import mobile from "icon:mobile";
import mobile2 from "icon:mobile_2";
import modeFan from "icon:mode_fan";
import modeFan2 from "icon:mode_fan_2";
import monitor from "icon:monitor";
import monitorWeight from "icon:monitor_weight";
import multicooker from "icon:multicooker";
import outlet from "icon:outlet";
import petSupplies from "icon:pet_supplies";
import photoCamera from "icon:photo_camera";
import photoFrame from "icon:photo_frame";
import photoPrints from "icon:photo_prints";
import playCircle from "icon:play_circle";
import plug from "icon:power";
import print from "icon:print";
import printConnect from "icon:print_connect";
import remoteGen from "icon:remote_gen";
import router from "icon:router";
import security from "icon:security";
import sensors from "icon:sensors";
import settingsInputHdmi from "icon:settings_input_hdmi";
import settingsRemote from "icon:settings_remote";
import settingsRemoteFill from "icon:settings_remote-fill";
import smartOutlet from "icon:smart_outlet";
import smartToy from "icon:smart_toy";
import soundbar from "icon:soundbar";
import spatialSpeaker from "icon:spatial_speaker";
import speaker from "icon:speaker";
import speaker2 from "icon:speaker_2";
import speaker3 from "icon:speaker_3";
import sportsEsports from "icon:sports_esports";
import sprinkler from "icon:sprinkler";
import lightSwitch from "icon:switch";
import tablet from "icon:tablet";
import tabletAndroid from "icon:tablet_android";
import tabletCamera from "icon:tablet_camera";
import tabletMac from "icon:tablet_mac";
import tabletMacFill from "icon:tablet_mac-fill";
import thermostat from "icon:thermostat";
import tv from "icon:tv";
import tvGen from "icon:tv_gen";
import tvWithAssistant from "icon:tv_with_assistant";
import usb from "icon:usb";
import vacuum2 from "icon:vacuum_2";
import valve from "icon:valve";
import videocam from "icon:videocam";
import viewInAr from "icon:view_in_ar";
import watch from "icon:watch";
import wifiAdd from "icon:wifi_add";
import { type SVGTemplateResult, svg } from "lit-html";
import { text } from "../runtime/text/translate";
import { products } from "./routerIcons";

/** A picture and what it shows, for those who cannot see it */
export type DeviceIcon = readonly [drawing: SVGTemplateResult, label: string];

/**
 * The order of the lines matters, because `deviceIcons` spreads this table first and object keys
 * keep the order in which they were added. Moving a line therefore moves the choice that people
 * see. A key made only of digits would break this, since JavaScript puts such keys before the
 * others. The type accepts any string as a key, so the compiler does not notice a misspelled one.
 * Renaming a key has a cost as well: a device stored under the old key no longer finds its entry,
 * and `drawingOf` shows the general picture instead. New entries should stay clear of the
 * `router-` prefix, because an equal key from `products` is spread later and would replace them.
 */
const devices: Readonly<Record<string, DeviceIcon>> = {
  "automation-hub": [homeIotDevice, text("Home hub")],
  "desktop-mac": [desktopMac, text("Desktop Mac")],
  "desktop-pc": [desktopWindows, text("Desktop PC")],
  "device-router": [router, text("Router")],
  "digital-camera": [photoCamera, text("Digital camera")],
  "digital-media-player": [playCircle, text("Media player")],
  dvr: [dvr, text("Video recorder")],
  "game-consoles": [sportsEsports, text("Game console")],
  gateway: [deviceHub, text("Gateway")],
  "generic-cellphone": [mobile2, text("Cell phone")],
  "generic-device-set": [devicesOther, text("Device")],
  "generic-display": [monitor, text("Display")],
  "generic-camera": [camera, text("Camera")],
  "generic-drone": [drone2, text("Drone")],
  "generic-remote": [remoteGen, text("Remote control")],
  "generic-robot": [smartToy, text("Robot")],
  "laptop-mac": [laptopMac, text("Mac laptop")],
  "laptop-pc": [computer, text("Laptop")],
  "media-adapter": [settingsInputHdmi, text("Media adapter")],
  "media-stick": [usb, text("Media stick")],
  "net-camera": [videocam, text("Network camera")],
  "net-drive": [hardDrive, text("Network drive")],
  "photo-frame": [photoFrame, text("Photo frame")],
  "print-server": [printConnect, text("Print server")],
  "printer-inkjet": [print, text("Inkjet printer")],
  "printer-laser": [adfScanner, text("Laser printer")],
  "printer-photo": [photoPrints, text("Photo printer")],
  "server-mac": [host, text("Mac server")],
  "server-pc": [dns, text("Server")],
  "set-top-box": [audioVideoReceiver, text("Set-top box")],
  smartphone: [mobile, text("Smartphone")],
  "android-white": [android, text("Android device")],
  "fan-small": [modeFan, text("Fan")],
  "fan-ceiling": [modeFan2, text("Ceiling fan")],
  "smart-car": [directionsCar, text("Car")],
  "smart-lock": [padlock, text("Smart lock")],
  "smart-scale": [monitorWeight, text("Smart scale")],
  "smart-smoke-detector": [detectorSmoke, text("Smoke detector")],
  "smart-speaker": [speaker, text("Smart speaker")],
  "smart-sprinkler": [sprinkler, text("Sprinkler")],
  "smart-thermostat": [thermostat, text("Thermostat")],
  "smart-valve": [valve, text("Smart valve")],
  "smart-watch": [watch, text("Smart watch")],
  "smart-vacuum": [vacuum2, text("Robot vacuum")],
  "sound-bar": [soundbar, text("Sound bar")],
  "harvo-elite": [settingsRemoteFill, text("Harvo Elite, black")],
  "harvo-elite-white": [settingsRemote, text("Harvo Elite, white")],
  "vr-headset": [headMountedDevice, text("VR headset")],
  "three-d-printer": [deployedCode, text("3D printer")],
  "air-purifier": [airPurifier, text("Air purifier")],
  "doorbell-cam": [doorbell3p, text("Doorbell camera")],
  "pet-feeder": [petSupplies, text("Pet feeder")],
  "power-strip": [plug, text("Power strip")],
  "security-system": [security, text("Security system")],
  "ipad-pro-black": [tabletMacFill, text("iPad Pro, black")],
  "ipad-pro-white": [tabletMac, text("iPad Pro, white")],
  "generic-tablet": [tabletAndroid, text("Tablet")],
  "generic-tablet-white": [tablet, text("White tablet")],
  "tablet-ereader": [menuBook, text("E-reader")],
  "tablet-pc": [tabletCamera, text("Tablet PC")],
  "tv-hdtv": [tv, text("TV")],
  "voip-phone": [deskphone, text("Internet phone")],
  "wired-bridge": [cable, text("Wired bridge")],
  "whirlpool-fridge": [kitchen, text("Refrigerator")],
  "vantrel-bridge": [lan, text("Vantrel bridge")],
  "vantrel-extender": [wifiAdd, text("Vantrel range extender")],
  "tessik-lightswitch": [lightSwitch, text("Tessik light switch")],
  "tessik-insight": [electricMeter, text("Tessik Insight")],
  "tessik-netcam": [cameraIndoor, text("Tessik camera")],
  "tessik-sensor": [sensors, text("Tessik sensor")],
  "tessik-socket": [outlet, text("Tessik socket")],
  "smart-slowcooker": [multicooker, text("Slow cooker")],
  "smart-coffeemaker": [coffeeMaker, text("Coffee maker")],
  "tessik-maker": [handyman, text("Tessik Maker")],
  "tessik-link": [chain, text("Tessik Link")],
  "tessik-ledbulb": [lightbulb, text("Tessik light bulb")],
  "tessik-mini": [smartOutlet, text("Tessik Mini")],
  "tessik-dimmer": [brightnessMedium, text("Tessik dimmer")],
  "tessik-outdoor-plug": [electricalServices, text("Tessik outdoor plug")],
  "tessik-device": [bolt, text("Tessik device")],
  "quenta-assistant": [assistantDevice, text("Quenta assistant")],
  "quenta-plus": [spatialSpeaker, text("Quenta Plus")],
  "amazon-echo": [speaker3, text("Amazon Echo")],
  "amazon-dot": [homeMini, text("Amazon Echo Dot")],
  "amazon-show": [tvWithAssistant, text("Amazon Echo Show")],
  "amazon-spot": [alarm, text("Amazon Echo Spot")],
  "amazon-tap": [speaker2, text("Amazon Tap")],
  "amazon-firetv-cube": [viewInAr, text("Amazon Fire TV Cube")],
  "apple-homepod": [graphicEq, text("Apple HomePod")],
  "apple-tv": [tvGen, text("Apple TV")],
  "apple-time-capsule": [hardDrive2, text("Apple Time Capsule")],
  "apple-watch": [aodWatch, text("Apple Watch")],
  "google-home": [homeSpeaker, text("Google Home")],
  "google-home-mini": [homeMaxDots, text("Google Home Mini")],
  chromecast: [cast, text("Chromecast")],
  "nest-cam": [cameraOutdoor, text("Nest Cam")],
  "nest-hello": [doorbellChime, text("Nest Hello")],
};

/** What people can choose for a device, in the order in which it is offered. The router keeps the key. */
export const deviceIcons: Readonly<Record<string, DeviceIcon>> = {
  ...devices,
  "router-default": [router, text("Router")],
  ...Object.fromEntries(
    [...products].map(([model, drawing]) => [`router-${model.toLowerCase()}`, [drawing, model] as const]),
  ),
};

/** The picture of any device, also of one whose key this app has never heard of */
export function drawingOf(key: string): SVGTemplateResult {
  // Only the table's own keys count. A plain lookup of a key such as `constructor` would find what
  // every object inherits, a function, whose element 0 is undefined, and the caller would get no
  // drawing at all. With the check, that key is treated like any other unknown one. Upper and
  // lower case matter here: the model keys are in lower case, so `router-AB12` misses an entry
  // `router-ab12` and ends at the last line of this function.
  const icon = Object.hasOwn(deviceIcons, key) ? deviceIcons[key] : undefined;
  // An entry is a pair with the drawing first. The label stays behind, so a caller that needs it
  // has to read `deviceIcons` itself.
  if (icon) return icon[0];
  // `blank` has no entry in the table and is therefore not among the choices offered. It yields an
  // empty drawing and not undefined, so that callers can render the result without a check. The
  // line has to stand before the fallback, which would otherwise show the general device.
  if (key === "blank") return svg``;
  // A router model without an entry still looks like a router. The text may stand anywhere in the
  // key, but the hyphen is required: `router-xy9` gives the router, while a bare `router` gives
  // the general device. `device-router` lacks the hyphen at the end too, and gets its router from
  // the table above.
  return key.includes("router-") ? router : devicesOther;
}
