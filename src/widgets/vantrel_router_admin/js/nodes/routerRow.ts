/*
 * Builds the shared row for a router or node, and the round picture that can also stand alone. The
 * caller supplies the status text and the action, so the same row serves listed nodes and those
 * still joining.
 */
import chevronRight from "icon:chevron_right";
import { html, nothing } from "lit-html";
import type { NodeAttributes } from "../../../../extensions/models/devicelist/nodes";
import { icon } from "../../../../partials/icon";
import { connectionIcon, type Rules, ruleMarks } from "../../../../shared/listDevice";
import { routerIconOf } from "../../../../shared/routerIcons";

/**
 * The connection fields are optional because a node that was just set up has only a name and
 * perhaps a model. Without isOnline its row shows no signal icon.
 */
export interface RowNode extends Rules, Partial<Pick<NodeAttributes, "isOnline" | "preferredConnection">> {
  deviceName: string;
  model?: { modelNumber?: string | undefined } | undefined;
}

interface RowOptions {
  /** The second line */
  status?: string | undefined;
  /** Without it the row has no arrow, and cannot be tapped. */
  open?: (() => void) | undefined;
}

export const routerMark = ({ model }: RowNode, size = "") =>
  html`<span class="disc ${size}">${icon(routerIconOf(model?.modelNumber))}</span>`;

/** A router or a node: its picture, its name, and how it is connected. */
export function routerRow(node: RowNode, { status, open }: RowOptions) {
  const inside = html`
    ${routerMark(node)}
    <span class="text">
      <span class="title"><bdi>${node.deviceName}</bdi></span>
      ${status ? html`<span class="subtitle">${status}</span>` : nothing}
    </span>
    ${ruleMarks(node)}
    ${node.isOnline ? html`<span class="signal">${connectionIcon(node)}</span>` : nothing}
  `;
  // A real button is drawn only when there is something to open, so a row without an action does
  // not present itself as one.
  return open
    ? html`<button class="row routerRow" @click=${open}>${inside} ${icon(chevronRight, { directed: true })}</button>`
    : html`<div class="row routerRow">${inside}</div>`;
}
