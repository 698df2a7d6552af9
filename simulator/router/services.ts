/** The services of a mesh router of today. Any of them can be switched off, and others on. */
export const usualServices = [
  "/core/Core",
  "/core/Core3",
  "/core/Core4",
  "/core/Core7",
  "/devicelist/DeviceList",
  "/diagnostics/ScheduledReboot",
  "/firewall/Firewall",
  "/firmwareupdate/FirmwareUpdate",
  "/guestnetwork/GuestNetwork",
  "/homekit/HomeKit",
  "/linkaggregation/LinkAggregation",
  "/locale/Locale",
  "/macfilter/MACFilter",
  "/networkconnections/NetworkConnections",
  "/nodes/ardentmesh/ArdentMesh",
  "/nodes/bluetooth/Bluetooth",
  "/nodes/bluetooth/Bluetooth2",
  "/nodes/diagnostics/Diagnostics",
  "/nodes/diagnostics/Diagnostics2",
  "/nodes/healthcheck/HealthCheckManager",
  "/nodes/networkconnections/NodesNetworkConnections",
  "/nodes/plyvo/Plyvo2",
  "/nodes/plyvo/Plyvo3",
  "/nodes/setup/SelectableWAN",
  "/nodes/setup/Setup",
  "/nodes/setup/Setup3",
  "/nodes/setup/Setup5",
  "/nodes/setup/Setup10",
  "/nodes/smartmode/SmartMode",
  "/ownednetwork/OwnedNetwork",
  "/ownednetwork/OwnedNetwork2",
  "/parentalcontrol/ParentalControl",
  "/powertable/PowerTable",
  "/qos/QoS",
  "/router/Router",
  "/router/Router5",
  "/router/Router8",
  "/router/Router9",
  "/router/Router10",
  "/routerleds/RouterLEDs3",
  "/wirelessap/WirelessAP",
  "/wirelessap/WirelessAP4",
  "/wirelessap/DynamicFrequencySelection",
];

/** What an action needs, by the beginning of its path. An action that is not named here every router has. */
const needs: [action: string, ...services: string[]][] = [
  ["/core/GetAdminPasswordHint", "/core/Core3"],
  ["/core/GetDataUploadUserConsent", "/core/Core4"],
  ["/core/SetDataUploadUserConsent", "/core/Core4"],
  ["/core/GetAdminPasswordAuthStatus", "/core/Core7"],
  ["/diagnostics/GetScheduledReboot", "/diagnostics/ScheduledReboot"],
  ["/diagnostics/SetScheduledReboot", "/diagnostics/ScheduledReboot"],
  ["/diagnostics/RequestSysinfoData", "/diagnostics/Diagnostics5"],
  ["/diagnostics/GetSysinfoRequestStatus", "/diagnostics/Diagnostics5"],
  ["/diagnostics/UploadSysinfoData", "/diagnostics/Diagnostics4", "/diagnostics/Diagnostics5"],
  ["/healthcheck/", "/nodes/healthcheck/HealthCheckManager", "/healthcheck/HealthCheckManager"],
  ["/homekit/", "/homekit/HomeKit"],
  ["/linkaggregation/", "/linkaggregation/LinkAggregation"],
  ["/lvvp/", "/lvvp/LVVP"],
  ["/motionsensing/GetMotionSensingSettings", "/motionsensing/MotionSensing"],
  ["/motionsensing/SetMotionSensingSettings", "/motionsensing/MotionSensing"],
  ["/motionsensing/", "/motionsensing/MotionSensing2"],
  ["/networksecurity/", "/networksecurity/NetworkSecurity"],
  ["/nodes/bluetooth/BTRequest", "/nodes/bluetooth/Bluetooth"],
  ["/nodes/bluetooth/BTGet", "/nodes/bluetooth/Bluetooth"],
  ["/nodes/btplyvo/", "/nodes/bluetooth/Bluetooth"],
  ["/nodes/plyvo/BT", "/nodes/bluetooth/Bluetooth"],
  ["/nodes/healthcheck/", "/nodes/healthcheck/HealthCheckManager", "/healthcheck/HealthCheckManager"],
  ["/nodes/networkconnections/", "/nodes/networkconnections/NodesNetworkConnections"],
  ["/nodes/setup/StartBlinking", "/nodes/setup/Setup9"],
  ["/nodes/setup/StopBlinking", "/nodes/setup/Setup9"],
  ["/nodes/smartmode/GetModeLimitation", "/nodes/setup/Setup10"],
  ["/nodes/smartmode/", "/nodes/smartmode/SmartMode"],
  ["/nodes/storage/GetSMB", "/nodes/storage/SMBServer"],
  ["/nodes/storage/SetSMB", "/nodes/storage/SMBServer"],
  ["/nodes/", "/nodes/"],
  ["/ownednetwork/IsOwnedNetwork", "/ownednetwork/OwnedNetwork2"],
  ["/powertable/", "/powertable/PowerTable"],
  ["/qos/", "/qos/QoS", "/gamingprioritization/GamingPrioritization"],
  ["/routerleds/GetLedNightModeSetting", "/routerleds/RouterLEDs3", "/routerleds/RouterLEDs4"],
  ["/routerleds/SetLedNightModeSetting2", "/routerleds/RouterLEDs4"],
  ["/routerleds/SetLedNightModeSetting", "/routerleds/RouterLEDs3"],
  ["/storage/GetFTP", "/storage/UPnPMediaServer"],
  ["/storage/GetUPnP", "/storage/UPnPMediaServer"],
  ["/wirelessap/GetDFSSettings", "/wirelessap/DynamicFrequencySelection"],
  ["/wirelessap/SetDFSSettings", "/wirelessap/DynamicFrequencySelection"],
  ["/wirelessap/GetMLOSettings", "/wirelessap/MultiLinkOperation"],
  ["/wirelessap/SetMLOSettings", "/wirelessap/MultiLinkOperation"],
  ["/wirelessscheduler/", "/wirelessscheduler/WirelessScheduler"],
];

/** What a router lists as its services, switchable one by one. They decide what it answers. */
export class Services extends Set<string> {
  /** As the app tests it: the path occurs somewhere in the list. */
  offers(service: string): boolean {
    // A part of a listed path is enough, so "/nodes/" is offered as long as any service below it
    // is listed, and "/core/Core" also by "/core/Core3" alone. Switching off one version therefore
    // does not end the offer while a later one that begins with the same path is still there. The
    // list is read anew at each question, so a switch counts from the next one on.
    return [...this].some((listed) => listed.includes(service));
  }

  /**
   * Router.knows asks this in addition to looking for the action's handler, so an action needs
   * both. This half looks at the path alone and says true for one that is missing from the table.
   */
  answers(action: string): boolean {
    // The first entry that fits decides and later ones are not tried, so a longer beginning must
    // stand before a shorter one that covers it. "/routerleds/SetLedNightModeSetting2" thus finds
    // RouterLEDs4, which the usual services lack, and is not answered. Were the entry without the
    // 2 placed first, it would find RouterLEDs3 and be answered. For the same reason "/nodes/"
    // comes after all the narrower node entries.
    const [, ...services] = needs.find(([start]) => action.startsWith(start)) ?? [];
    // Several services in an entry are alternatives, of which one is enough: "/qos/" is answered
    // with either QoS or GamingPrioritization. The test for an empty list has to come first, as
    // some() is false on one and would refuse the actions that need nothing.
    return services.length === 0 || services.some((service) => this.offers(service));
  }

  /**
   * Takes the exact path, unlike offers: a part of one removes nothing when switched off.
   * Repeating a switch changes nothing. Each router builds its own set from the usual list, so the
   * others keep theirs.
   */
  switch(service: string, on: boolean): void {
    if (on) this.add(service);
    else this.delete(service);
  }
}
