import "./css/landing.css";
import { reportFailure } from "../../runtime/failures";
import { whenIdle } from "../../runtime/idle";
import type { ViewListEntry } from "../../runtime/screens";
import type { WidgetDefinition } from "../../runtime/widgets";
import { NodesLoginView } from "./js/nodesLogin";

const landing: ViewListEntry = { View: NodesLoginView, viewType: "page", cutoutBackground: "none" };

/** The other screens come while the user still looks at the first one. */
const firstLook = 1000;
const laterViews = () => import("./js/viewList");
const loadAhead = () =>
  whenIdle(() => {
    laterViews().catch((error) => reportFailure("the sign-in screens did not load ahead of use", error));
  });

/** Every screen before somebody is signed in. The first one comes alone, so that it is there at once. */
const widget: WidgetDefinition = {
  viewList: { defaultView: "nodesLogin", views: { nodesLogin: landing, nativeSetup: landing } },
  laterViews,
  lazyViews: {
    addPhoneNumber: async () => ({
      View: (await import("./js/addPhoneNumber")).AddPhoneNumberView,
      viewType: "internalPage",
    }),
  },
  init: () => void setTimeout(loadAhead, firstLook),
};

export default widget;
