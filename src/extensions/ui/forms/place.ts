import { AsyncDirective, directive } from "lit-html/async-directive.js";

/** A piece of a screen that redraws itself alone. */
export interface Resident {
  template(): unknown;
  /** Called when the piece comes on screen. What it returns is called when it leaves. */
  follow(redraw: () => void): () => void;
}

class Place extends AsyncDirective {
  #resident: Resident | undefined;
  #leave: (() => void) | undefined;

  render(resident: Resident): unknown {
    if (resident !== this.#resident) this.disconnected();
    this.#resident = resident;
    if (this.isConnected) this.#leave ??= resident.follow(this.#redraw);
    return resident.template();
  }

  override disconnected(): void {
    this.#leave?.();
    this.#leave = undefined;
  }

  override reconnected(): void {
    this.#leave ??= this.#resident?.follow(this.#redraw);
    this.#redraw();
  }

  readonly #redraw = (): void => this.setValue(this.#resident?.template());
}

/** The piece's place in the template around it. */
export const place = directive(Place);
