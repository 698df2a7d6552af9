import { vrex } from "../../../corvex-lib/corvex-vrex";
import { networkManager } from "../../../plugins/network-manager";

export interface HomeDevice {
  deviceID: string;
  name: string;
  isOnline: boolean;
  ipAddress: string;
}

/** What the router knows, without the device library's conversions. */
export async function readDevices(): Promise<HomeDevice[]> {
  if (!vrex.getOptions().route) await reachRouter();
  const { output } = await vrex.send("/devicelist/GetDevices");
  return output.devices.map(({ deviceID, friendlyName, connections, properties }) => ({
    deviceID,
    name: properties.find(({ name }) => name === "userDeviceName")?.value ?? friendlyName ?? deviceID,
    isOnline: connections.length > 0,
    ipAddress: connections[0]?.ipAddress ?? "",
  }));
}

/** Before anyone has signed in: the phone's gateway, with the password of the simulated home. */
async function reachRouter(): Promise<void> {
  const address = await networkManager.refreshGatewayIPAddress();
  if (typeof address === "string") vrex.setOptions({ route: { address } });
  vrex.setAuth(import.meta.env.VITE_HOME_PASSWORD);
}
