import type { Sandbox } from "../../../runtime/sandbox";

/** What forms need of the page or section that holds them, and the hook that it may supply. */
export interface FormView {
  readonly cid: string;
  readonly el: HTMLElement;
  readonly sandbox: Sandbox;
  $(selector: string): HTMLElement | null;
  addBackButtonCommand(key: string, callback?: () => void, isShown?: () => boolean): void;
  removeBackButtonCommand(key?: string): void;

  // Pages have these, sections of a page don't.
  showHeaderButtons?(isEditing: boolean): void;
  showConfirmationMsg?(message?: unknown, kind?: string): void;
  hideConfirmationMsg?(): void;
  showFailMsg?(message?: string): void;
  hideFailMsg?(): void;

  /** A tap on what stands beside a value. */
  optionalLinkCb?(event: Event, path: string, model: unknown): void;
}
