/*
 * Defines the views of the port settings widget: a start page, a list and an editor for each of
 * three kinds of rule, and pickers for a protocol and a device. listOf and editorOf build their
 * classes from the same kind objects, so a list and its editor agree. The view names are the
 * second part of the paths in screens.ts and must change together with them.
 */
import "./css/portSettings.css";
import type { WidgetDefinition } from "../../runtime/widgets";
import { DevicePicker } from "./js/devicePicker";
import { PortSettings } from "./js/index";
import { rangeForwarding, rangeTriggering, singleForwarding } from "./js/kinds";
import { ProtocolPicker } from "./js/protocolPicker";
import { editorOf } from "./js/ruleEditor";
import { listOf } from "./js/ruleList";

const viewType = "internalPage";

/** Ports that are opened from the internet to a device of the home. */
const widget: WidgetDefinition = {
  viewList: {
    defaultView: "index",
    views: {
      index: { View: PortSettings, viewType: "page" },
      singlePortForwardingView: { View: listOf(singleForwarding), viewType },
      portRangeForwardingView: { View: listOf(rangeForwarding), viewType },
      portRangeTriggeringView: { View: listOf(rangeTriggering), viewType },
      singlePortForwardingRuleView: { View: editorOf(singleForwarding), viewType },
      portRangeForwardingRuleView: { View: editorOf(rangeForwarding), viewType },
      portRangeTriggeringRuleView: { View: editorOf(rangeTriggering), viewType },
      protocolView: { View: ProtocolPicker, viewType },
      deviceListView: { View: DevicePicker, viewType },
    },
  },
};

export default widget;
