import type { CloudService } from "./service";

/** Two ways to see whether the cloud is there: any web server has a picture, its services say how they are. */
export const statusService: CloudService = {
  "GET /images/online.png": () => ({}),
  "GET /status-service/rest/status": () => ({ status: "OK" }),
};
