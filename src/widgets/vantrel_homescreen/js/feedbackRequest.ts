import * as v from "valibot";
import { backhaulDevicesModel } from "../../../extensions/models/routerAdminModel";
import { isAnyOpen } from "../../../extensions/ui/dialogs/layer";
import { globalEvent } from "../../../runtime/globalEvent";
import type { Sandbox } from "../../../runtime/sandbox";
import { local } from "../../../runtime/store";
import { t } from "../../../runtime/text/translate";
import { cloud } from "../../../vrex-js/cloud-rest";

const Field = v.object({ field: v.object({ name: v.string(), value: v.optional(v.unknown()) }) });
const Property = v.object({
  storedObjects: v.array(v.object({ storedObject: v.object({ fields: v.array(Field) }) })),
});

/** The maker switches the request on and off for all users. A failed read counts as off. */
export async function isSwitchedOn(): Promise<boolean> {
  const path = "/storage-service/rest/maps/global-property/entries?propertyName=showFeedbackPopup";
  const answer = await cloud.send(path, "GET", undefined, { schema: Property }).catch(() => undefined);
  const fields = answer?.storedObjects[0]?.storedObject.fields;
  return Boolean(fields?.find(({ field }) => field.name === "content")?.field.value);
}

const backhaulSummary = () =>
  backhaulDevicesModel
    .get("backhaulDevices")
    .map(({ deviceUUID, connectionType, speedMbps, wirelessConnectionInfo }) => {
      const fields = { deviceUUID, connectionType, speedMbps, RSSI: wirelessConnectionInfo?.stationRSSI };
      return Object.fromEntries(Object.entries(fields).filter(([, value]) => value && Number(value) !== 0));
    });

/** Asks what brought the user to the app. The answer goes to the usage reports. */
export function showFeedbackRequest({ dialog, mintReport }: Sandbox): void {
  // A user who is being asked something else is asked at the next start.
  if (isAnyOpen()) return;
  // A router without nodes has no backhaul to report.
  backhaulDevicesModel.fetch({ isQuiet: true }).catch(() => {});
  globalEvent.once("logout", () => local.remove("delayFeedbackCount"));
  const report = (userAction: string, fields = {}) =>
    mintReport.logEvent("Feedback Solicitation", {
      ...fields,
      userAction,
      backhaulDevices: backhaulSummary(),
    });

  const submit = (_: Event, feedback = "") => {
    local.set("providedHeraldFeedback", true);
    report("Feedback Submitted", { feedback });
    const buttonLabels = { confirm: t("OK") };
    void new dialog.Popup({
      title: t("Your feedback was sent."),
      message: "",
      message2: "",
      buttonLabels,
    }).open();
  };

  void new dialog.Popup({
    classes: { main: "feedbackPopup" },
    title: "",
    message: t("Got a minute to tell us what brought you to the app today?"),
    message2: "",
    buttonLabels: { confirm: t("Yes"), cancel: t("Not Now") },
    // The back key is no answer.
    onlyClose: true,
    cancelCallback() {
      local.set("rejectedHeraldFeedback", true);
      report("Feedback Solicitation Rejected");
    },
    confirmCallback() {
      report("Feedback Solicitation Accepted");
      const message = t("Tell us what brought you to the app today.");
      void new dialog.Feedback({ title: "feedback", message, confirmCallback: submit }).open();
    },
  }).open();
}
