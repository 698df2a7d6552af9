import { html } from "lit-html";
import { repeat } from "lit-html/directives/repeat.js";
import type { DiscoveredRouter } from "../../../extensions/discoveredRouters/discoveredRouters";
import { PageBaseView } from "../../../extensions/views/pageBaseView";
import { row } from "../../../partials/row";
import { t } from "../../../runtime/text/translate";
import { routerIconOf } from "../../../shared/routerIcons";

/** Several routers answer on the phone's network: the user says which one. */
export class LocalSelectView extends PageBaseView {
  override viewName = "localSelect";
  override headerText = "Routers";
  override shouldReinitialize = "always" as const;

  override events = {
    "tap .router": (_: Event, element: HTMLElement) => this.#choose(element.dataset["id"] ?? ""),
  };

  override content() {
    return html`
      <ul class="card">
        ${repeat(
          this.sandbox.discoveredRouters.adminable,
          ({ service }) => service.ip,
          (router) => html`
            <li>
              ${row({
                class: "router",
                view: "vantrel_login/login2",
                id: router.service.ip,
                drawing: routerIconOf(router.info.modelNumber),
                title: html`<bdi>${nameOf(router)}</bdi>`,
              })}
            </li>
          `,
        )}
      </ul>
    `;
  }

  /** The user comes back to the list after the phone has left that network. */
  override afterTransition(): void {
    if (this.sandbox.discoveredRouters.adminable.length > 0) return;
    this.navigate("vantrel_login/checkLocalConnection", { replace: true });
  }

  #choose(address: string): void {
    const { discoveredRouters } = this.sandbox;
    discoveredRouters.setLocal(address);
    const router = discoveredRouters.getLocal();
    // It may have gone since the list was drawn. Its password is not for another router.
    if (router?.service.ip !== address) this.navigate("vantrel_login/checkLocalConnection");
    else if (needsRecoveryKey(router)) this.navigate("vantrel_login/enterNodePin");
    else this.navigate("vantrel_login/login2", { loginType: "local", router });
  }

  override backButtonCallback(): void {
    this.sandbox.history.back("vantrel_login/login2", { loginType: "cloud" });
  }
}

function nameOf({ service, info }: DiscoveredRouter): string {
  const { friendlyName, isNodes, modelNumber } = info;
  return friendlyName || `${isNodes ? t("Router") : modelNumber} (${service.ip})`;
}

/** A mesh that is set up but has no password of its own yet */
export const needsRecoveryKey = ({ info, service }: DiscoveredRouter): boolean =>
  service.isConfigured && info.isNodes === true && info.isAdminPasswordSetByUser === false;
