import { reportFailure } from "../../../runtime/failures";
import { whenIdle } from "../../../runtime/idle";
import type { WidgetLoader } from "../../../runtime/widgets";

/** Loaded ahead of their use after a sign-in, in this order. */
const widgetsToPreload = [
  "vantrel_connectivity",
  "vantrel_devicelist",
  "vantrel_wireless",
  "vantrel_mac_filtering",
  "vantrel_parental_controls",
  "vantrel_port_settings",
  "vantrel_prioritization",
  "vantrel_router_admin",
  "vantrel_monitoring",
  "vantrel_homescreen",
  "vantrel_external_storage",
];

/** One widget after the other, so that no tap waits for them. */
export function preloadInIdleTime(widgets: WidgetLoader, only?: string): void {
  const waiting = (only ? [only] : widgetsToPreload).filter((name) => widgets.has(name));
  const next = () => {
    const name = waiting.shift();
    if (name === undefined) return;
    whenIdle(() => {
      widgets
        .load(name)
        .catch((error) => reportFailure(`${name} did not load ahead of use`, error))
        .then(next);
    });
  };
  next();
}
