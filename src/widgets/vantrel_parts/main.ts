import type { WidgetDefinition } from "../../runtime/widgets";
import { FormPage, OpenFormPage } from "./js/formPages";
import { PartsPage } from "./js/index";
import { LongFormPage } from "./js/longForm";

/** For developers: every part of a screen in every state, with texts that are hard to lay out. */
const widget: WidgetDefinition = {
  viewList: {
    defaultView: "index",
    views: {
      index: { View: PartsPage, viewType: "page" },
      form: { View: FormPage, viewType: "internalPage" },
      openForm: { View: OpenFormPage, viewType: "internalPage" },
      longForm: { View: LongFormPage, viewType: "internalPage" },
    },
  },
};

export default widget;
