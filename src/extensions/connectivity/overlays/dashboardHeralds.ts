/*
 * Keeps one dashboard banner per router in a map that the returned functions share. Showing a
 * banner adds it to the map and then places all of them below the dashboard's header, or waits for
 * the dashboard if it is not there. Closing one removes both the element and its entry, which lets
 * the same router be reported again.
 */
import close from "icon:close";
import { html, nothing, render } from "lit-html";
import { icon } from "../../../partials/icon";
import { globalEvent } from "../../../runtime/globalEvent";
import { delegate } from "../../../runtime/mvc/gestures";
import { t } from "../../../runtime/text/translate";
import { heraldState } from "../../ui/heralds/state";
import type { ConnectivityState } from "../state";

/** What a push message says of a router */
export interface OfflineRouter {
  networkDevice: Partial<Record<"networkId" | "friendlyName" | "model" | "serialNumber", string | undefined>>;
}

/** The key of the signed-in router's herald; the others go by serial number. */
const own = Symbol("the signed-in router");
type Key = string | typeof own;

/** Banners on the dashboard for routers that have lost the internet: one for each router, until it is closed. */
export function createDashboardHeralds(state: ConnectivityState) {
  const { connectivity } = state.sandbox;
  const heralds = new Map<Key, HTMLElement>();

  // Tells whether there was a banner, so that `clear` announces a dismissal only when one has
  // really gone.
  function remove(key: Key): boolean {
    heralds.get(key)?.remove();
    return heralds.delete(key);
  }

  function clear(key: Key): void {
    if (remove(key)) globalEvent.emit("dismissherald");
  }

  function place(): void {
    const header = heraldState.dashboard?.$("header");
    // `after` moves elements that are already in the page, so placing again makes no duplicates
    // and keeps the order of the map.
    if (header) header.after(...heralds.values());
    else globalEvent.once("navigate:dashboard", place);
  }

  function show(key: Key, isOnline: boolean, routerName = nameOfOwnRouter(state)): void {
    // A repeated report leaves the existing banner as it is.
    if (state.isInterrupted || heralds.has(key)) return;
    const element = document.createElement("div");
    element.className = "herald dashboardHerald noWanConnection";
    element.setAttribute("role", "status");
    render(template(routerName, isOnline), element);
    delegate(element, {
      "tap .close": () => clear(key),
      "tap .link": () => connectivity.openTroubleshooting(),
    });
    heralds.set(key, element);
    place();
  }

  // A serial number "A1" wins over a network id "7"; a message with neither shares the banner of
  // the signed-in router.
  const keyOf = ({ networkDevice }: OfflineRouter) =>
    networkDevice.serialNumber ?? networkDevice.networkId ?? own;

  return {
    /** Shows that the signed-in router has lost the internet. */
    manageDashboardView: () => show(own, false),
    clearOwn: () => clear(own),
    failRouterOffline: (push: OfflineRouter) => show(keyOf(push), false, push.networkDevice.friendlyName),
    successRouterOnline(push: OfflineRouter) {
      // Has to come before `show`, which ignores a key that still has a banner and would leave the
      // offline text standing.
      remove(keyOf(push));
      show(keyOf(push), true, push.networkDevice.friendlyName);
    },
  };
}

function nameOfOwnRouter({ sandbox: { connectivity }, lastGood }: ConnectivityState): string {
  // For a router without nodes this is `false`, and the `||` chain below moves on to the router's
  // names.
  const ssid = connectivity.isNodesRouter && (connectivity.getCurrentRadio()?.settings.ssid || lastGood.ssid);
  return ssid || lastGood.authorityName || lastGood.routerName || "";
}

/**
 * The online form has no troubleshooting button, so the tap handler for `.link` finds nothing
 * there.
 */
const template = (routerName: string, isOnline: boolean) => html`
  <div class="text">
    <h2>
      ${
        isOnline
          ? t("{routerName} lost connection to the internet but is back online.", { routerName })
          : t("{routerName} has lost connection to the internet.", { routerName })
      }
    </h2>
    ${isOnline ? nothing : html`<button class="link">${t("Troubleshoot connectivity issues")}</button>`}
  </div>
  <button class="iconButton close" aria-label=${t("Close")}>${icon(close)}</button>
`;
