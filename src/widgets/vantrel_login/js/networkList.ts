/*
 * Turns the networks of an account into the rows and sections of the list of routers, and keeps no
 * state. `detailsOf` flattens a network into what is needed, the row functions draw it, and
 * `section` frames the rows that its caller's `row` returns. Rows that can be tapped or marked
 * carry a class and a `data-id`, by which the screen's event table finds the network again.
 */
import build from "icon:build";
import check from "icon:check";
import { html, nothing } from "lit-html";
import { repeat } from "lit-html/directives/repeat.js";
import { treatAsModel } from "../../../corvex-lib/corvex-util/nodes";
import type { associatedNetworks } from "../../../extensions/models/account";
import { getModelTypeByModelNumber } from "../../../extensions/productConfig/families";
import { routerName } from "../../../extensions/ui/menu/routerName";
import { icon } from "../../../partials/icon";
import { t } from "../../../runtime/text/translate";
import { routerIconOf } from "../../../shared/routerIcons";

export type Network = (typeof associatedNetworks.models)[number];

/** What the list shows of a network, and what the sign-in needs of it */
export function detailsOf(network: Network) {
  const { networkId, friendlyName, routerSerialNumber, routerModelNumber } = network.get(
    "networkAccountAssociation.network",
  );
  // A network without a name is listed as "Your Router", and one without a model number is looked
  // up as "router".
  return {
    id: networkId,
    name: friendlyName || t("Your Router"),
    serialNumber: routerSerialNumber,
    isNode: treatAsModel(routerModelNumber) !== undefined,
    isMesh: getModelTypeByModelNumber(routerModelNumber ?? "router") !== "router",
    modelNumber: routerModelNumber,
  };
}

interface ListOptions {
  title: string;
  networks: readonly Network[];
  row(network: Network): unknown;
}

/** A section with its count; nothing for an empty one */
export const section = ({ title, networks, row }: ListOptions) =>
  networks.length === 0
    ? nothing
    : html`
        <section class="networks">
          <h2 class="sectionTitle">${title} (${networks.length})</h2>
          <ul class="card">
            ${repeat(
              networks,
              (network) => network.id,
              (network) => html`<li>${row(network)}</li>`,
            )}
          </ul>
        </section>
      `;

/**
 * `bdi` keeps a name written in the other direction from disturbing the text around it. Whatever
 * is passed as `end` follows the name.
 */
const inside = (network: Network, name: string, end: unknown = nothing) => html`
  ${icon(routerIconOf(detailsOf(network).modelNumber))}
  <span class="text"><span class="title"><bdi>${name}</bdi></span></span>
  ${end}
`;

export function connectedRow(network: Network, { isCurrent = false, isLocked = false }) {
  const { id, name: listed } = detailsOf(network);
  // The network in use has the name that the dashboard shows.
  const name = (isCurrent && routerName()) || listed;
  // `nothing` leaves `aria-current` out altogether for the other rows.
  return html`
    <button type="button" class="row connected" data-id=${id} ?disabled=${isLocked} aria-current=${isCurrent ? "true" : nothing}>
      ${inside(network, name, isCurrent ? icon(check) : nothing)}
    </button>
  `;
}

/** Offline routers can be marked for deletion, and those of a mesh can be mended. */
export function offlineRow(network: Network, { isEditing = false, isMarked = false, canBeFixed = false }) {
  const { id, name, isMesh } = detailsOf(network);
  // Editing comes first: a mesh that could be mended gets a checkbox too, and no repair button
  // until editing ends.
  if (isEditing) {
    // `checked` is set as a property, because the attribute would only give the box its initial
    // state.
    return html`
      <label class="row">
        <input type="checkbox" class="mark" data-id=${id} .checked=${isMarked} /> ${inside(network, name)}
      </label>
    `;
  }
  if (!isMesh || !canBeFixed) return html`<div class="row">${inside(network, name)}</div>`;
  return html`
    <button type="button" class="row fixOfflineNode" data-id=${id}>
      ${inside(network, name, icon(build, { label: t("Troubleshoot connection issues") }))}
    </button>
  `;
}
