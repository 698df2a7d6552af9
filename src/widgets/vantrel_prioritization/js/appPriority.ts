/*
 * Stands in front of priority by device. With video calls it draws a row for each kind of priority
 * that the router has, and both rows follow their models. Without them the title, content and
 * footer come from PriorityByDevice, and this screen is that one.
 */
import { html, nothing } from "lit-html";
import { lvvpSettingsModel, qosSettingsModel } from "../../../extensions/models/qos";
import { row } from "../../../partials/row";
import { t } from "../../../runtime/text/translate";
import { PriorityByDevice } from "./priorityByDevice";
import { hasPriorityByDevice, hasVideoCalls } from "./support";

const stateOf = (isOn: boolean) => (isOn ? t("On") : t("Off"));

/** The first screen: the choice between the two kinds of priority, or priority by device where it is the only one. */
export class AppPriority extends PriorityByDevice {
  protected override waitsForRead = hasPriorityByDevice();

  override listen(): void {
    super.listen();
    this.listenTo(lvvpSettingsModel, "change", () => this.update());
  }

  protected override async read(): Promise<void> {
    // An unsupported feature puts false into the list, which Promise.all takes as already settled.
    // So the router is not asked for settings that it does not have.
    await Promise.all([hasPriorityByDevice() && super.read(), hasVideoCalls() && lvvpSettingsModel.fetch()]);
  }

  override setBackButton(): void {
    // Someone who came from the device list goes back to that device's screen; otherwise undefined
    // is passed on to the parent class.
    const toDevice = () => this.sandbox.history.back("vantrel_devicelist/detail");
    super.setBackButton(this.options.isComingFromDeviceList ? toDevice : undefined);
  }

  override title() {
    return hasVideoCalls() ? t("Priority") : super.title();
  }

  override content() {
    if (!hasVideoCalls()) return super.content();
    const videoCalls = stateOf(lvvpSettingsModel.get("isEnabled"));
    const byDevice = stateOf(qosSettingsModel.get("isQoSEnabled"));
    return html`
      <p class="explanation">${t("You can have 1 type of priority ON at a time.")}</p>
      <div class="card">
        ${row({ title: t("Video Calls"), value: videoCalls, view: "vantrel_prioritization/videoCalls" })}
        ${hasPriorityByDevice() ? row({ title: t("By device"), value: byDevice, view: "vantrel_prioritization/index" }) : nothing}
      </div>
    `;
  }

  override footer() {
    return hasVideoCalls() ? nothing : super.footer();
  }
}
