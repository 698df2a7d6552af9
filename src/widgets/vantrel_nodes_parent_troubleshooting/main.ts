/*
 * Registers the two screens of the wizard for an offline parent: the page it opens with, and the
 * internal page for contacting the provider. Both share one look.
 */
import type { WidgetDefinition } from "../../runtime/widgets";
import { ContactISP } from "./js/contactISP";
import { ParentOffline } from "./js/index";

const look = { colorStyle: "dark", screenId: "PNO_000", holds: "alerts" } as const;

/** Brings back a parent node that the cloud cannot reach. */
const widget: WidgetDefinition = {
  viewList: {
    defaultView: "index",
    views: {
      index: { View: ParentOffline, viewType: "page", ...look },
      contactISP: { View: ContactISP, viewType: "internalPage", ...look },
    },
  },
};

export default widget;
