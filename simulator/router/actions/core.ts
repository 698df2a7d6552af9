import type { Family } from "../router";

export const core: Family = {
  "/core/GetDeviceInfo": () => ({
    manufacturer: "Vantrel",
    modelNumber: "QX300",
    hardwareVersion: "1",
    description: "Mesh Wi-Fi router",
    serialNumber: "47A1C0003001",
    firmwareVersion: "2.4.11.210387",
    firmwareDate: "2026-09-14T09:30:00Z",
    services: [],
  }),
};
