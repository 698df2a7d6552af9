import * as v from "valibot";
import { vrex } from "../../corvex-lib/corvex-vrex";
import { getAppLog } from "../../libs/log";
import { settings } from "../../runtime/settings";
import { cloud } from "../../vrex-js/cloud-rest";
import { failureOf } from "../../vrex-js/failure";
import { connectionTypeModel } from "../models/connectionTypeModel";
import { services } from "../services";
import { generateUUID } from "../utils/shared";
import { asFile } from "./asFile";
import { uploadSysinfo } from "./sysinfo";

export type ReportSubtype = "USER_INITIATED" | "APP_INITIATED" | "MANUALLY_REPORT";

/** What a report says of its router where nothing is known */
const unknownRouter = {
  serialNumber: "12345678901234",
  modelNumber: "RV0000",
  firmwareVersion: "none",
  hardwareVersion: "none",
  macAddress: "99:99:99:99:99:99",
};
type Router = typeof unknownRouter;
export type RouterInfo = { [Name in keyof Router]?: string | undefined };

const Registration = v.object({ clientDevice: v.object({ vantrelToken: v.string() }) });
const SerialNumberTooShort = v.object({ error: v.object({ message: v.literal("serialNumber too short.") }) });

/** The last report that came without router information found some in the cache. Only then is the router asked to upload. */
let hasDeviceInfo = false;

/** Prepares a report about the given router, or else the managed one. `addresses` also get the router's e-mail. */
export function initialize(
  subtype: ReportSubtype = "USER_INITIATED",
  router?: RouterInfo,
  addresses: readonly string[] = [],
): Report {
  if (!router) hasDeviceInfo = vrex.cache.deviceInfo !== undefined;
  return new Report(subtype, router, addresses);
}

/** Rejects when the router cannot be read. */
export async function readRouterInfo(): Promise<RouterInfo> {
  const [device, wan] = await Promise.all([
    vrex.send("/core/GetDeviceInfo"),
    vrex.send("/router/GetWANStatus"),
  ]);
  return { ...device.output, macAddress: wan.output.macAddress };
}

/** A support report: the masked app log and the router's system information, sent to the maker's cloud. */
class Report {
  readonly #subtype: ReportSubtype;
  readonly #mailList: string[];
  readonly #asksRouter = hasDeviceInfo;
  readonly #reading: Promise<void> | undefined;
  #router: Router;

  constructor(subtype: ReportSubtype, router: RouterInfo | undefined, addresses: readonly string[]) {
    this.#subtype = subtype;
    this.#mailList = [settings.routerLogAddress[window.DEBUG ? "debug" : "release"], ...addresses];
    if (addresses.length > 0) console.log("Report Mail List: ", this.#mailList);
    this.#router = filled(router ?? (hasDeviceInfo ? lastKnownRouter() : {}));
    if (!router && hasDeviceInfo) this.#reading = this.#readAgain();
  }

  metadata(userInput: string) {
    const { connectivity, discoveredRouters } = services();
    const { serialNumber, macAddress, firmwareVersion, modelNumber, hardwareVersion } = this.#router;
    return {
      timeStamp: new Date().toUTCString(),
      serialNo: serialNumber,
      macAddress,
      firmwareVersion,
      routerModel: `${modelNumber} (v${hardwareVersion})`,
      connectivity: discoveredRouters?.connectionType ?? "none",
      behindRouter: connectivity?.isBehindRouter ?? false,
      uploadType: "MOBILE_APP_LOG",
      uploadSubType: this.#subtype,
      userInput,
      emailTo: this.#mailList.join(","),
      loginType: connectivity?.getCredentials().loginType || undefined,
    };
  }

  /** Resolves once the cloud has accepted the upload. A report can be sent more than once, also at the same time. */
  async sendReport(userInput: string): Promise<void> {
    await this.#reading;
    const headers = await this.#requestToken();
    const reference = this.#asksRouter ? await uploadSysinfo() : { uploadId: generateUUID() };
    const metadata = { ...this.metadata(userInput), ...reference };
    const items = [asFile("meta", JSON.stringify(metadata)), asFile("log", await getAppLog({ ...metadata }))];
    const upload = cloud.send("/storage-service/rest/deviceuploads?uploadType=MOBILE_LOG", "POST", items, {
      contentType: "multipart/form-data",
      headers,
    });
    vrex.send("/diagnostics/SendSysinfoEmail", { addressList: this.#mailList }).catch(() => {});
    await upload;
  }

  /** A router that cannot be read is a good reason for a report: it then goes with the last known values. */
  async #readAgain(): Promise<void> {
    console.log("DeviceInfo already called");
    this.#router = await readRouterInfo().then(filled, () => this.#router);
  }

  async #requestToken(): Promise<Record<string, string>> {
    const { serialNumber, modelNumber, macAddress } = this.#router;
    try {
      const { clientDevice } = await cloud.send(
        "/device-service/rest/devices/registrations",
        "POST",
        { clientDevice: { serialNumber, modelNumber, macAddress } },
        { schema: Registration },
      );
      return { "X-Vantrel-Token": clientDevice.vantrelToken, "X-Vantrel-SN": serialNumber };
    } catch (error) {
      const { errors } = failureOf(error);
      // Routers from before the series have such numbers.
      if (v.is(SerialNumberTooShort, errors?.[0]))
        services().mintReport?.logEvent("Serial number too short", { errors });
      throw error;
    }
  }
}

export type { Report };

const lastKnownRouter = (): RouterInfo => ({
  ...vrex.cache.deviceInfo,
  macAddress: connectionTypeModel.get("macAddress"),
});

const filled = (info: RouterInfo): Router =>
  Object.fromEntries(
    Object.entries(unknownRouter).map(([name, unknown]) => [name, info[name as keyof Router] || unknown]),
  ) as Router;
