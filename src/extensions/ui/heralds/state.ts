import type { Sandbox } from "../../../runtime/sandbox";

/** The screen whose header the heralds stand below. */
export interface Dashboard {
  $(selector: string): HTMLElement | null;
}

/** What the heralds need to know when one is asked for. */
export const heraldState: { dashboard?: Dashboard; sandbox?: Sandbox } = {};
