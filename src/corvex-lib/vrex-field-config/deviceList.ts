import { text } from "../../runtime/text/translate";
import type { FieldConfig } from "./field";

/** `/devicelist/DeviceList` */
export const deviceListFields: FieldConfig = {
  deviceName: { label: text("Device name"), kind: "name" },
  ipAddress: { label: text("IP address"), placeholder: "0.0.0.0", maxlength: 15, kind: "address" },
};
